#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/anim/FeedbackPlayer.h"

namespace game::battle {

// The battle's feedback on the whole screen: each camp's birth, and the blood when the player is hurt.
class BattleEffectComponent : public engine::Component {
public:
    engine::Ref<engine::FeedbackPlayer> FShake, FOnBornPlayer, FOnBornOpponent;

    void Born(ECamp camp);
    void PlayHurt(int hurt, int maxHP);

    // Nothing in the game calls this yet.
    void Shake();
};
AUTHORED(BattleEffectComponent, FShake, FOnBornPlayer, FOnBornOpponent)

// The feedback of an arena boss, called by the events of its animation.
class ArenaBossEffectComponent : public engine::Component {
public:
    engine::Ref<engine::FeedbackPlayer> FBShake, FBOnSkill2, FBOnBorn, FBOnSkill;

    void Born();
    void OnSkill();
    void OnSkill2();
    void Shake();
};
AUTHORED(ArenaBossEffectComponent, FBShake, FBOnSkill2, FBOnBorn, FBOnSkill)

}   // namespace game::battle
