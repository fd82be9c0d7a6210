#include "battle/entity/drop/CollectShow.h"

#include "engine/core/Clock.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/Node.h"
#include "ui_common/tools/Sprites.h"

namespace game::battle {

void CollectShow::SetContent(std::string_view sprite, std::string_view text) {
    if (const auto icons = Object().AllBelow<engine::SpriteRenderer>(); !icons.empty())
        CommonTools::SetSpriteByUI(*icons.front(), "Common", sprite, {0.5f, 0.5f});
    if (const auto labels = Object().AllBelow<engine::TextMesh>(); !labels.empty()) labels.front()->Text = text;
}

void CollectShow::SetPos(engine::Vector3 startPos) { Object().SetPosition(startPos); }

void CollectShow::OnGetPool() {
    _time = FLY_TIME;
    Object().SetShown(true);
}

void CollectShow::OnReleasePool() { Object().SetShown(false); }

void CollectShow::OnFrame() {
    if (_time <= 0) return;
    _time -= engine::Clock::Dt();
    SetPos(Object().Position() + engine::Vector3{0, UP_SPEED * engine::Clock::Dt(), 0});
    if (_time > 0) return;
    OnReleasePool();
    if (OnFinished) OnFinished(*this);
}

}   // namespace game::battle
