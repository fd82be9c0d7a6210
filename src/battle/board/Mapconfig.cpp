/*
 * Gives the battle a map's fixed places and moves the opponent's half between turns. OnCreated
 * fills in the nodes left unset, after which PlayChangeRound can play the matching feedback and
 * slide the half, and OnAnimEnd hands control to the battle context.
 */
#include "battle/board/Mapconfig.h"

#include "battle/core/BattleContext.h"
#include "engine/anim/Animator.h"
#include "engine/anim/FeedbackPlayer.h"
#include "engine/core/Log.h"
#include "engine/tween/NodeTweens.h"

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
    // Index 0 is for the opponent and 1 for the player. With any other count the error is logged
    // and the origin returned.
    if (DiePoints.size() == 2) return DiePoints[camp == ECamp::Player ? 1 : 0]->Position().Plane();
    engine::Log(engine::LogLevel::Error, "die point count error");
    return {};
}

void Mapconfig::PlayChangeRound(int type) const {
    constexpr float offScreenX = -19, leavingSeconds = 1.4f, arrivingSeconds = 1.2f;
    const engine::Node* feedback = GetFeedbackChangeRound(type);
    if (auto* player = feedback ? feedback->Get<engine::FeedbackPlayer>() : nullptr) player->Play();

    // The entry animation would hold the half in its place.
    if (auto* entry = Object().Get<engine::Animator>()) entry->SetEnabled(false);
    engine::Node& half = *Object().Child("GroupEnemy");
    if (type == EnemyLeaves) {
        TweenLocalPosition(half, engine::Axis::X, offScreenX, leavingSeconds).Ease(engine::EaseType::QuadIn);
        return;
    }
    // The half leaves to x = -19 and arrives from x = 19, so it travels leftwards both times. It
    // jumps to the start first, wherever the last tween left it.
    half.SetLocalPosition({-offScreenX, 0, 0});
    TweenLocalPosition(half, engine::Axis::X, 0, arrivingSeconds).Ease(engine::EaseType::CubicOut);
}

void Mapconfig::OnAnimEnd() {
    if (BattleContext* context = BattleContext::Current()) context->StartGame();
}

}   // namespace game::battle
