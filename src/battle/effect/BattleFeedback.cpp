/*
 * Starts the authored feedbacks of a battle and drives the blood overlay. An unset reference plays
 * nothing, because each feedback goes through the null check in PlayIfAny.
 */
#include "battle/effect/BattleFeedback.h"

#include "data/player/SettingManager.h"
#include "engine/render/BleedOverlay.h"

#include <algorithm>

namespace game::battle {
namespace {

using engine::FeedbackPlayer;

void PlayIfAny(const engine::Ref<FeedbackPlayer>& player) {
    if (player) player->Play();
}

// The second feedback of a boss is its sound.
void PlayBossFeedback(const engine::Ref<FeedbackPlayer>& player) {
    // The setting is read at each play, so a change takes effect from the next one. A player with
    // fewer than two feedbacks is played as authored.
    if (player && player->Feedbacks.size() >= 2) player->Feedbacks[1].Active = SettingManager::Ins().GetEftActive();
    PlayIfAny(player);
}

}   // namespace


void BattleEffectComponent::Born(ECamp camp) { PlayIfAny(camp == ECamp::Player ? FOnBornPlayer : FOnBornOpponent); }

void BattleEffectComponent::PlayHurt(int hurt, int maxHP) {
    using engine::BleedOverlay;
    constexpr float maxBloodIndication = 0.4f;
    if (maxHP <= 0) return;
    // Hits add up on the overlay: 25 lost of 100 adds 0.25. The clamp keeps one hit's share from 0
    // to 1.
    BleedOverlay::SetAmount(BleedOverlay::Amount() + std::clamp(float(hurt) / float(maxHP), 0.f, 1.f));
    BleedOverlay::SetMinimum(maxBloodIndication * float(maxHP - hurt) / float(maxHP));
}

void BattleEffectComponent::Shake() { PlayIfAny(FShake); }

void ArenaBossEffectComponent::Born() { PlayBossFeedback(FBOnBorn); }
void ArenaBossEffectComponent::OnSkill() { PlayBossFeedback(FBOnSkill); }
void ArenaBossEffectComponent::OnSkill2() { PlayBossFeedback(FBOnSkill2); }
void ArenaBossEffectComponent::Shake() { PlayIfAny(FBShake); }

}   // namespace game::battle
