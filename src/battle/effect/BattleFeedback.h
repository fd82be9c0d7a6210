#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

namespace game::battle {

// One step of a `FeedbackPlayer`. It does everything for which it has a value.
struct Feedback {
    bool Active = true;
    float Delay = 0;                      // seconds
    float Shake = 0, ShakeTime = 0.35f;   // how far the camera shakes, in units, and for how many seconds
    std::string Sound;
    int Effect = 0;   // played at the player's object
};
AUTHORED(Feedback, Active, Delay, Shake, ShakeTime, Sound, Effect)

// Plays a list of camera shakes, sounds and effects.
class FeedbackPlayer : public engine::Component {
public:
    std::vector<Feedback> Feedbacks;

    void Play();

private:
    engine::Task<> PlayStep(Feedback feedback);
};
AUTHORED(FeedbackPlayer, Feedbacks)

// Shakes the main camera by up to `strength` units, fading out. It replaces a weaker shake that is running.
void ShakeCamera(float strength, float seconds);

// The battle's feedback on the whole screen: each camp's birth, and the blood when the player is hurt.
class BattleEffectComponent : public engine::Component {
public:
    engine::Ref<FeedbackPlayer> FShake, FOnBornPlayer, FOnBornOpponent;

    void Born(ECamp camp);
    void PlayHurt(int hurt, int maxHP);
    void Shake();
};
AUTHORED(BattleEffectComponent, FShake, FOnBornPlayer, FOnBornOpponent)

// The feedback of an arena boss, called by the events of its animation.
class ArenaBossEffectComponent : public engine::Component {
public:
    engine::Ref<FeedbackPlayer> FBShake, FBOnSkill2, FBOnBorn, FBOnSkill;

    void Born();
    void OnSkill();
    void OnSkill2();
    void Shake();
};
AUTHORED(ArenaBossEffectComponent, FBShake, FBOnSkill2, FBOnBorn, FBOnSkill)

}   // namespace game::battle
