#include "battle/board/Mapconfig.h"

#include "battle/core/BattleContext.h"
#include "engine/core/Log.h"

namespace game::battle {

void Mapconfig::OnCreated() {
    const auto find = [&](engine::Ref<engine::Node>& field, std::string_view path) {
        if (!field) field = Object().Child(path);
    };
    find(PlayerTreasure, "GroupPlayer/Treasure");
    find(EnemyTreasure, "GroupEnemy/Treasure");
    find(FeedbackEnemy_Leave, "FeedbackChangeRound/FeedbackEnemy_Leave");
    find(FeedbackEnemy_Back, "FeedbackChangeRound/FeedbackEnemy_Back");
}

engine::Vector2 Mapconfig::GetDiePoint(ECamp camp) const {
    if (DiePoints.size() == 2) return DiePoints[camp == ECamp::Player ? 1 : 0]->Position().Plane();
    engine::Log(engine::LogLevel::Error, "die point count error");
    return {};
}

void Mapconfig::OnAnimEnd() {
    if (BattleContext* context = BattleContext::Current()) context->StartGame();
}

}   // namespace game::battle
