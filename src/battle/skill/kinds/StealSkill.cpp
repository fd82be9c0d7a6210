/*
 * Sends a flying effect to the other camp's captain and robs him when it arrives. Execute only
 * launches the flight; its callback starts Rob, which plays a second effect, waits for it to end
 * and then moves the silver and the card. The two thefts are independent, so a bad configuration
 * value for one doesn't stop the other. Owner and victim are checked again after the wait.
 */
#include "battle/skill/kinds/StealSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillCards.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Node.h"
#include "engine/text/Parse.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/SkillListCfg.h"

#include <numbers>

namespace game::battle {

namespace {

constexpr int flightEffect = 194, robberyEffect = 195;
constexpr float coinUnitsPerSecond = 5;

// The upper bound of Range is excluded, so 2500 passes for draws 0 to 2499, one in four. 0 never
// passes and 10000 always does.
bool Chance(int per10000) { return engine::SharedRandom().Range(0, 10000) < per10000; }

}   // namespace

engine::Task<> StealSkill::Execute() {
    const EntityRef victim = Battle().GetCaptainEntity(OtherCamp(Owner->Camp));
    // The animation plays even if the other camp has no captain to rob.
    PlayHeroAnimation();
    if (!victim) return {};

    const engine::Vector3 way = victim->HitPoint() - Owner->AtkPoint();
    // The captured shared pointer keeps the skill alive during the flight. The callback can't
    // wait, so Rob is detached to run on its own.
    const auto arrive = [this, held = shared_from_this(), victim] { Detach(Rob(victim)); };
    const EffectRef thief = EffectManager::Ins()->ShowEffect(
        flightEffect,
        EffectFlight{Owner->AtkPoint(), *victim, way.Length() / coinUnitsPerSecond, engine::RecycledCapture(arrive)});
    // A way of length zero has no direction, so the effect then keeps the rotation it has.
    if (thief && thief->Eobj() && way != engine::Vector3()) {
        // In degrees: a way of (1, 1) gives 45 and one of (-1, 0) gives 180.
        const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
        // The thief points along his flight. The player's is also turned upside down.
        const auto flip = engine::Rotation::FromAngles({Owner->Camp == ECamp::Player ? 180.f : 0.f, 0, 0});
        thief->Eobj()->SetWorldRotation(engine::Rotation::FromAngles({0, 0, angle}) * flip);
    }
    return {};
}

engine::Task<> StealSkill::Rob(EntityRef targetCaptain) {
    if (!targetCaptain) co_return;
    const EffectRef effect = EffectManager::Ins()->ShowEffect(robberyEffect, targetCaptain->HitPoint());
    // Without an effect the wait is 0 ms and the robbery still goes on.
    const int durationMs = effect ? effect->Duration : 0;
    co_await engine::Delay(durationMs, TokenOf(CancelTokenType::Skill));
    if (!IsOwnerPresent() || !targetCaptain) co_return;
    StealSliver(targetCaptain->OwnerInsID);
    StealSkillList(targetCaptain->OwnerInsID);
}

// The thief gets the full amount, even if the victim has less.
void StealSkill::StealSliver(int targetInsID) {
    if (Config().TypeParams.empty())
        return engine::Log(engine::LogLevel::Error, "StealSliver Config.TypeParams error: ", ID);
    // The override in this class returns an empty table, because the buff columns hold the silver
    // bonus here. The base version has to be named to read them.
    const BuffTable bonus = BaseSkill::GetBuffCfg();
    if (bonus.Count == 0) return engine::Log(engine::LogLevel::Error, "StealSkill GetBuffCfg error: ", ID);

    // With a share of 5000 and an attack of 300 this is 150. A bonus of 50 then makes it 200.
    float amount = Config().TypeParams[0] / 10000.f * float(Owner->GetAttValue(AttrType::BasicAtk));
    if (Chance(bonus[0].conds[0])) amount += float(bonus[0].buffID);

    EntityManager& entities = Battle().Entities();
    PlayerEntity* victim = entities.GetPlayerEntityByInsID(targetInsID);
    PlayerEntity* thief = entities.GetPlayerEntityByInsID(Owner->OwnerInsID);
    if (!victim || !thief) return;
    const int silver = engine::ToInt(amount), before = victim->SilverCoin;
    // If 200 is stolen from a captain who has 120, he loses 120 and ends at 0.
    victim->AddSilverCoin(-std::min(silver, before));
    thief->AddSilverCoin(silver);
    entities.ShowEarnFloating("Skill_CoinNum", fmt::format("+{}", silver),
                              Owner->Position() + engine::Vector3{0, 1.5f, 0});
    engine::Log(engine::LogLevel::Log, " StealSkillList: ", Owner->Camp, " 偷取银币：", amount, "， 目标初始银币：",
                before, "， 目标剩余银币：", victim->SilverCoin);
}

void StealSkill::StealSkillList(int targetInsID) {
    // The column is text, so a value that isn't a number is logged and no card is taken.
    const std::optional<int> chance = engine::ParseInt(GetBulletCfg());
    if (!chance) return engine::Log(engine::LogLevel::Error, "StealSkill bulletCfg error: ", ID);
    SkillCards& cards = Battle().Cards();
    const std::vector<int> taken = cards.GetSelectSkillList(targetInsID).Keys();
    if (taken.empty()) return engine::Log(engine::LogLevel::Log, "StealSkill no skill selected: ", Owner->Camp);

    // The card is drawn before the chance is tested, and each one held is equally likely. The
    // chance then decides whether the drawn card changes hands.
    const int card = taken[size_t(engine::SharedRandom().Range(0, int(taken.size())))];
    if (!Chance(*chance)) return;
    cards.RemoveSkillList(card, targetInsID);
    cards.SelectSkillList(card, Owner->OwnerInsID);
    if (const auto* row = FindRow<SkillListCfg>(card))
        Battle().Entities().ShowEarnFloating(row->SkillIcon, "+1", Owner->Position() + engine::Vector3{0, 2, 0});
    engine::Log(engine::LogLevel::Log, "StealSkill: ", Owner->Camp, " 偷取技能：", card);
}

}   // namespace game::battle
