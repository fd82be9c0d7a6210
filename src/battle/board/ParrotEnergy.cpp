/*
 * Turns a side's merges into energy and shows that energy on its parrots. Both entry points read
 * the global rows anew on each call and keep nothing between calls; the running total lives in the
 * side's PlayerEntity. A merge must find the total below the last threshold, the parrot in the
 * line-up and a rule that succeeds before ParrotEnergyEvent adds the gain, runs the row of a stage
 * just reached and refreshes the parrots. Creating a parrot only reads the total.
 */
#include "battle/board/ParrotEnergy.h"

#include "battle/board/SkillListTool.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/display/UIComponent.h"
#include "data/DataManager.h"
#include "data/hero/HeroData.h"
#include "engine/core/Log.h"
#include "tables/HeroCfg.h"

namespace game::battle {

namespace {

// The first three cells of a ParrotEnergyEffect row, in column order. The rows must stand in
// rising order of threshold, because StageAt searches from the back and the last row counts as
// full energy.
struct Stage {
    int Threshold, EffectId, SkillListId;
};

int ParrotId() { return DataManager::GlobalInt("ParrotEnergyRule", 0); }

// A key that is not in the table gives no rows, so callers see an empty list rather than a null.
std::vector<std::vector<int>> GlobalRows(std::string_view key) {
    const GlobalCfg* setting = DataManager::GlobalCfgs().Get(key);
    std::vector<std::vector<int>> rows;
    for (size_t group = 0; setting && group < setting->Num.size(); ++group)
        rows.push_back(DataManager::GlobalInts(key, group));
    return rows;
}

std::vector<Stage> Stages() {
    std::vector<Stage> stages;
    for (const std::vector<int>& row : GlobalRows("ParrotEnergyEffect"))
        if (row.size() >= 3) stages.push_back({row[0], row[1], row[2]});
    return stages;
}

// Returns the last stage that the energy has reached, or `otherwise`.
const Stage& StageAt(const std::vector<Stage>& stages, int energy, const Stage& otherwise) {
    // With thresholds 10, 20 and 30 and an energy of 25, the search passes 30 and returns 20. The
    // result refers into `stages` or to `otherwise`, so both must outlive it.
    for (auto stage = stages.rbegin(); stage != stages.rend(); ++stage)
        if (stage->Threshold <= energy) return *stage;
    return otherwise;
}

// Needs at least one stage. An energy of 15 with a last threshold of 30 gives 0.5, and a last
// threshold of 0 gives 1 instead of a division by zero.
float Progress(const std::vector<Stage>& stages, int energy) {
    return stages.back().Threshold > 0 ? float(energy) / float(stages.back().Threshold) : 1;
}

// Each rule that applies is one more chance.
bool ParrotEnergyRule(BattleContext& context, const HeroEntity& merged) {
    for (const std::vector<int>& rule : GlobalRows("ParrotEnergyAdd")) {
        if (rule.size() < 4) {
            engine::Log(engine::LogLevel::Error, "鹦鹉能量规则参数错误");
            continue;
        }
        // A leader id of 0 skips this test. Otherwise that hero must be in the side's line-up with
        // his leader skill active.
        if (rule[0] != 0) {
            const auto leader = context.GetHeroDataByCid(merged.OwnerInsID, rule[0]);
            if (!leader || !leader->LeaderSkillActive) continue;
        }
        if ((rule[1] == 1 && merged.ID != rule[2]) || (rule[1] == 2 && merged.Config->HeroRace != rule[2])) continue;
        // A chance of 2500 succeeds about one time in four. The first success ends the search, so
        // one merge never brings more than one gain.
        if (engine::SharedRandom().Range(0.f, 10000.f) < float(rule[3])) return true;
    }
    return false;
}

// An effect id of 0 keeps the glow that he has.
void UpdateParrotEffect(HeroEntity& parrot, int effectId, float progress) {
    // The old glow is released before the new one takes its place in ParrotEffectNode, which holds
    // just one.
    if (EffectManager* effects = EffectManager::Ins(); effects && effectId != 0) {
        effects->ReleaseEffect(parrot.ParrotEffectNode);
        parrot.ParrotEffectNode = effects->ShowEffect(effectId, parrot.EntityObj);
    }
    if (parrot.UIComponent) parrot.UIComponent->UpdateParrotEnergy(progress);
}

void ParrotEnergyEvent(SkillSelectionManager& cards, PlayerEntity& side, const std::vector<Stage>& stages) {
    const int owner = side.Combatant->InsID, before = side.ParrotEnergy;
    const int gain = DataManager::GlobalInt("ParrotEnergyRule", 1);
    std::vector<engine::Ref<HeroEntity>> parrots;
    // The stage's row can change the side's heroes, so the parrots are gathered beforehand as Refs
    // and each is tested again before use.
    for (const auto& entry : cards.Context.Entities().GetHeros(owner))
        if (entry.Value->ID == ParrotId()) parrots.push_back(entry.Value);

    side.ParrotEnergy += gain;
    SkillConditionLogic::Ins().OnParrotEnergyAdd(owner);
    // The energy has been added and reported by now; without a parrot on the board no stage row
    // runs and nothing is drawn.
    if (parrots.empty()) return;

    const Stage& stage = StageAt(stages, side.ParrotEnergy, stages.front());
    // Comparing addresses works because both calls return elements of the same `stages`.
    const bool isNewStage = &stage != &StageAt(stages, before, stages.front());
    // The row runs only on the gain that crosses its threshold. If one gain leads from 9 to 21
    // over thresholds 10 and 20, StageAt gives the stage of 20 and only that row runs.
    if (before < stage.Threshold && stage.Threshold <= side.ParrotEnergy && stage.SkillListId != 0)
        SkillListTool::DoSkillList(cards, stage.SkillListId, owner);
    for (const engine::Ref<HeroEntity>& parrot : parrots) {
        if (!parrot) continue;
        UpdateParrotEffect(*parrot, isNewStage ? stage.EffectId : 0, Progress(stages, side.ParrotEnergy));
        if (EffectManager::Ins() && parrot->Battle->IsDisplayer())
            EffectManager::Ins()->ShowParrotEnergy(parrot.Get(), gain);
    }
}

}   // namespace

void ParrotEnergy::OnHeroCombine(SkillSelectionManager& cards, const HeroEntity& merged) {
    PlayerEntity* side = cards.Context.GetPlayerEntityByInsID(merged.OwnerInsID);
    const std::vector<Stage> stages = Stages();
    // The test for an empty list must come before back(). A full side stops here, so the total can
    // pass the last threshold by less than one gain.
    if (!side || stages.empty() || side->ParrotEnergy >= stages.back().Threshold) return;
    // The line-up is tested first, so a side without the parrot makes no roll.
    if (cards.Context.GetHeroDataByCid(merged.OwnerInsID, ParrotId()) && ParrotEnergyRule(cards.Context, merged))
        ParrotEnergyEvent(cards, *side, stages);
}

void ParrotEnergy::OnParrotCreate(HeroEntity& hero) {
    if (hero.ID != ParrotId()) return;
    const PlayerEntity* side = hero.Battle->Context.GetPlayerEntityByInsID(hero.OwnerInsID);
    const std::vector<Stage> stages = Stages();
    if (!side || stages.empty()) return;
    const Stage& stage = StageAt(stages, side->ParrotEnergy, stages.back());
    UpdateParrotEffect(hero, stage.EffectId, Progress(stages, side->ParrotEnergy));
}

}   // namespace game::battle
