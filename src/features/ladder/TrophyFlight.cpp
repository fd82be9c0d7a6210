#include "features/ladder/TrophyFlight.h"

#include "engine/core/Callback.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Random.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/sound/SoundManager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {

using engine::Ref;
using engine::Task;
using engine::UiComponent;
using engine::Vector2;

namespace {

constexpr double burstMs = 350, flightGapMs = 50;
constexpr float burstScale = 1.6f;

Vector2 GetRadiusPos(Vector2 centre, int index, int count) {
    const float distance = (1 - engine::SharedRandom().Range(0.f, 0.5f)) * 200;
    const float angle = 2 * std::numbers::pi_v<float> * float(index) / float(count);
    return centre + Vector2{std::cos(angle), std::sin(angle)} * distance;
}

}   // namespace

Task<> TrophyFlight::PlayExplodeFlyAnim(Ref<UiComponent> stage, Vector2 centre, Vector2 target, int count,
                                        engine::Callback<void(int)> onLanded) {
    Clear();
    co_await ShowExplode(stage, centre, count);
    co_await engine::Delay(burstMs);
    std::vector<float> times;
    for (int i = 0; i < count; ++i) times.push_back(engine::SharedRandom().Range(0.2f, 0.5f));
    std::iter_swap(std::ranges::max_element(times), times.end() - 1);   // the last one lands last
    for (size_t i = 0; i < _icons.size(); ++i) {
        const float seconds = times[i];
        engine::UiObject* icon = _icons[i].Get();
        TweenScale(*icon, 1, seconds).Ease(engine::EaseType::QuartIn);
        TweenPosition(*icon, target, seconds).Ease(engine::EaseType::QuadIn).OnDone([this, icon, onLanded] {
            icon->SetVisible(false);
            SoundManager::Ins().Play("TrophyGain");
            if (onLanded) onLanded(_landed);
            ++_landed;
        });
        co_await engine::Delay(flightGapMs);
    }
    co_await engine::Until([this, count] { return _landed == count; });
}

void TrophyFlight::Clear() {
    _landed = 0;
    for (const auto& icon : std::exchange(_icons, {}))
        if (icon) icon->Dispose();
}

// Apart from each other in two hops, one frame after the other.
Task<> TrophyFlight::ShowExplode(Ref<UiComponent> stage, Vector2 centre, int count) {
    for (int i = 0; i < count; ++i) {
        auto& icon = stage->AddAt(engine::UiPackage::Make("Common/FlyingTrophy"), 0);
        _icons.push_back(&icon);
        icon.SetPivot(0.5f, 0.5f, true);
        icon.SetPosition(centre);
        icon.SetScale(burstScale);
        const Vector2 target = GetRadiusPos(centre, i, count), way = target - centre;
        const Vector2 hop = {centre.x + way.x / 3, target.y + way.y / 3};
        engine::TweenSequence(
            {TweenPosition(icon, hop, 0.1f).Unscaled(), TweenPosition(icon, target, 0.2f).Unscaled()});
        co_await engine::NextFrame();
    }
}

}   // namespace game
