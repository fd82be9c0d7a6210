/*
 * Carries out rows of SkillList.csv for one side of a battle and takes them back. DoSkillList and
 * RemoveSkillList find the side and hand the row to a short-lived CardEffect, whose Apply and Undo
 * branch on the first element of SkillEffectType. The results land in the side's PlayerEntity, the
 * attributes of its entities, the manager's event cards and the column changes in its Rows.
 * ApplyTakenCards gives an entity the attribute cards its side already holds, and AotuSelect picks
 * cards by quality and weight.
 */
#include "battle/board/SkillListTool.h"

#include "battle/board/SkillSelectionManager.h"
#include "battle/board/XBackpackManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/entity/EntityList.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "data/DataManager.h"
#include "data/hero/HeroTool.h"
#include "engine/core/Log.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/SkillListCfg.h"

#include <algorithm>

namespace game::battle {

using engine::Log;
using engine::LogLevel;

namespace {

// The second element of a ChangePrice or RoundFreeOperation effect.
enum PriceKind { Summon = 1, Replace, CaptainLevel, NextCaptainLevel };

const SkillListCfg* FindCard(int id) { return FindRow<SkillListCfg>(id); }

// Each row is an attribute type, a flag and an amount. The amount is multiplied by `times`, so 3
// applies three copies of a card at once and -1 takes one copy back.
void AddAttributes(CombatEntity& target, const SkillListCfg& card, int times, bool skipsLife = false) {
    for (const CfgArray<int>& row : card.AttributePara) {
        const auto type = AttrType(row[0]);
        if (skipsLife && (type == AttrType::HP || type == AttrType::MaxHP)) continue;
        target.AttrComponent->AddValue(type, AttrParamFlag(row[1]), float(row[2]) * float(times));
    }
}

// Needs at least two elements in `effect`. The third is read only for TargetPirate, as an id, and
// for Race, as a race; without a hero row an entity belongs to no race.
bool IsTarget(CfgArray<int> effect, const CombatEntity& entity, const HeroCfg* hero) {
    switch (ESkillTarget(effect[1])) {
        case ESkillTarget::Pirate:
            return !entity.IsMonster();
        case ESkillTarget::SeaMonster:
            return entity.IsMonster();
        case ESkillTarget::TargetPirate:
            return entity.ID == effect[2];
        case ESkillTarget::Race:
            return hero && hero->HeroRace == effect[2];
    }
    return false;
}

// Returns the side's heroes, then its monsters. A monster still waiting for its birth gets the cards for all monsters
// when it is born, and must not get them twice.
EntityList GetTargets(const EntityManager& entities, int playerInsID, CfgArray<int> effect) {
    EntityList targets;
    for (const auto& [id, hero] : entities.GetHeros(playerInsID))
        if (IsTarget(effect, *hero, hero->Config)) targets.push_back(hero);
    for (const auto& [id, monster] : entities.Monsters) {
        if (monster->OwnerInsID != playerInsID || monster->IsDead()) continue;
        if (!monster->IsBorn && ESkillTarget(effect[1]) == ESkillTarget::SeaMonster) continue;
        // A monster is judged by the hero row that goes with it, so a Race card can reach monsters
        // as well as heroes.
        if (IsTarget(effect, *monster, HeroTool::GetHeroCfgByMonsterCfg(*monster->Config))) targets.push_back(monster);
    }
    return targets;
}

// One row's effect on one side.
class CardEffect {
public:
    // Keeps references to the row and the side, so the object must not outlive the call that made
    // it. The row needs an effect type, because Apply and Undo read the first element at once.
    CardEffect(SkillSelectionManager& cards, const SkillListCfg& card, PlayerEntity& side)
        : _cards(cards), _card(card), _effect(card.SkillEffectType), _side(side), _insID(side.Combatant->InsID) {}

    void Apply() {
        using enum ESkillEffctType;
        switch (ESkillEffctType(_effect[0])) {
            case ChangeAttr:
                return ChangeAttributes(1);
            case ChangePrice:
                // The amount is a reduction, so it is negated: 5 changes the correction by -5, and
                // Undo adds the 5 again.
                return Check(2, "ChangePrice") ? CorrectPrice(-Amount()) : void();
            case Attack:
            case Defense:
                // Nothing happens to the board yet; the row is handed to the manager's event
                // cards, from which Undo removes it.
                return _cards.AddEventSkillList(_insID, _card);
            case UpgradePirate:
                return Promote();
            case RoundFreeOperation:
                return Check(2, "RoundFreeOperation") ? AddFreeTimes(Amount()) : void();
            case MoreSelect:
                // Set, not added, so a second card does not stack. ImmuneTimes below does add up.
                if (Check(1, "MoreSelect")) _side.MoreSelect = Amount();
                return;
            case ImmuneAttack:
                if (Check(1, "ImmuneAttack")) _side.ImmuneTimes += Amount();
                return;
            case RandomHero:
                return DropHeroes();
            case ExchangeHero:
                return XBackpackManager::ExchangeHero(_insID);
            case AddSliver:
                return PaySilver();
            case ChangeSkillField:
                return ChangeColumns(ETableType::Skill, "ChangeSkillField");
            case ChangeBuffField:
                return ChangeColumns(ETableType::Buff, "ChangeBuffField");
        }
    }

    // Takes back one application. Promotions, dropped or exchanged heroes, paid silver and changed
    // columns fall to the default and stay as they are.
    void Undo() {
        using enum ESkillEffctType;
        switch (ESkillEffctType(_effect[0])) {
            case ChangeAttr:
                return ChangeAttributes(-1);
            case ChangePrice:
                // Adding the amount after the reduction has been used up would leave a correction
                // above 0 and make a later level dearer.
                return IsPriceChangeSpent() ? void() : CorrectPrice(Amount());
            case Attack:
            case Defense:
                return _cards.RemoveEventSkillList(_insID, _card);
            case RoundFreeOperation:
                return AddFreeTimes(-Amount());
            case MoreSelect:
                _side.MoreSelect = std::max(_side.MoreSelect - Amount(), 0);
                return;
            case ImmuneAttack:
                // The count may be lower by now than what the card gave: with 3 given and 1 left,
                // the result is 0 and not -2.
                _side.ImmuneTimes = std::max(_side.ImmuneTimes - Amount(), 0);
                return;
            default:
                return;
        }
    }

private:
    // ChangeAttr rows must not use this, since their first cell is an attribute type and not an
    // amount.
    int Amount() const { return _card.AttributePara[0][0]; }
    BaseBattle* Battle() const { return _cards.Context.GetBattle(_insID); }
    // Needs a battle. Promote and DropHeroes test Battle() before they call this.
    ECamp Camp() const { return Battle()->TopPlayerDataInsID == _insID ? ECamp::Opponent : ECamp::Player; }

    // `effectSize` counts the effect type itself, so 2 makes _effect[1] readable. That
    // AttributePara has a first row is ensured by DoSkillList, not here.
    bool Check(size_t effectSize, const char* name) const {
        const bool isValid = _effect.size() >= effectSize && !_card.AttributePara[0].empty();
        if (!isValid) Log(LogLevel::Error, name, " 参数错误");
        return isValid;
    }

    void ChangeAttributes(int times) {
        if (_effect.size() < 2) return;
        for (const EntityRef& target : GetTargets(_cards.Context.Entities(), _insID, _effect)) {
            if (!target) continue;
            AddAttributes(*target, _card, times);
            // The attributes just changed may include life, so the camp's listener is told to
            // bring the monsters' HP up to date.
            if (target->IsMonster()) target->Battle->Listener().UpdateMonsterHP(target->Camp);
        }
    }

    // A change for the next captain level only is over once that level has been bought.
    bool IsPriceChangeSpent() const {
        return _effect[1] == NextCaptainLevel &&
               _side.GetPriceCorrection(EBattleOperation::UpgradeCaptain).OnceCorrection == 0;
    }

    // Only NextCaptainLevel goes to OnceCorrection, the field that IsPriceChangeSpent reads; the
    // other kinds change EachCorretion. An unknown kind changes nothing.
    void CorrectPrice(int change) {
        using enum EBattleOperation;
        switch (_effect[1]) {
            case Summon:
                _side.GetPriceCorrection(SummonHero).EachCorretion += change;
                break;
            case Replace:
                _side.GetPriceCorrection(ReplaceHero).EachCorretion += change;
                break;
            case CaptainLevel:
                _side.GetPriceCorrection(UpgradeCaptain).EachCorretion += change;
                break;
            case NextCaptainLevel:
                _side.GetPriceCorrection(UpgradeCaptain).OnceCorrection += change;
                break;
        }
    }

    // Only summoning and replacing have free times, and other kinds are ignored. The floor of 0
    // matters for Undo, when some of them have already been used: 1 left and a change of -2 gives
    // 0.
    void AddFreeTimes(int change) {
        if (_effect[1] != Summon && _effect[1] != Replace) return;
        const auto operation = _effect[1] == Summon ? EBattleOperation::SummonHero : EBattleOperation::ReplaceHero;
        int& times = _side.GetPriceCorrection(operation).RoundFreeTimes;
        times = std::max(times + change, 0);
    }

    void Promote() {
        if (!Check(5, "UpgradePirate") || !Battle()) return;
        const Promotion promotion{_effect[1], _effect[2], _effect[3], _effect[4], Amount()};
        Battle()->GetHeroOperateSystem()->PromoteHeroQualityLv(Camp(), promotion);
    }

    void DropHeroes() {
        if (Check(4, "RandomHero") && Battle())
            Battle()->GetHeroOperateSystem()->RandomHero(Camp(), _effect[1], _effect[2], _effect[3]);
    }

    void PaySilver() {
        if (!Check(2, "AddSliver")) return;
        switch (ESliverType(_effect[1])) {
            case ESliverType::Value:
                return _side.AddSilverCoin(Amount());
            case ESliverType::Hurt:
                // Pays for each heart lost, counted from the global value. With an amount of 10, a
                // global value of 5 and an HP of 3, it pays 20.
                return _side.AddSilverCoin(Amount() * (DataManager::GlobalInt("R7DefeateNumb") - _side.Combatant->HP));
            case ESliverType::Round:
                // An amount of 10 in turn 4 pays 40.
                return _side.AddSilverCoin(Amount() * _cards.Context.Battle()->GetCurrTurnNum());
        }
        // Each known kind has returned by now, so only a number outside the enum gets here.
        Log(LogLevel::Error, "未知的ESliverType类型: ", _effect[1]);
    }

    void ChangeColumns(ETableType table, const char* name) {
        // The order of the tests matters: the row id and the field list must exist before
        // OverrideColumns reads them. Its own refusal ends in the same error log.
        const bool isValid = _effect.size() >= 2 && !_card.SkillEffectPara.empty() &&
                             SkillListTool::OverrideColumns(_cards.Rows, _insID, table, _effect[1],
                                                            _card.SkillEffectPara[0], _card.SkillEffectPara2);
        if (!isValid) Log(LogLevel::Error, name, " 参数错误");
    }

    SkillSelectionManager& _cards;
    const SkillListCfg& _card;
    const CfgArray<int> _effect;
    PlayerEntity& _side;
    const int _insID;
};

}   // namespace

void SkillListTool::DoSkillList(SkillSelectionManager& cards, const SkillListCfg& card, int playerInsID) {
    // Apply reads the first parameter row, so a card without one is turned away here with a log. A
    // missing side or effect type is passed over silently.
    if (card.AttributePara.empty()) return Log(LogLevel::Error, "SkillListCfg AttributePara 参数错误");
    PlayerEntity* side = cards.Context.GetPlayerEntityByInsID(playerInsID);
    if (side && !card.SkillEffectType.empty()) CardEffect(cards, card, *side).Apply();
}

void SkillListTool::DoSkillList(SkillSelectionManager& cards, int id, int playerInsID) {
    if (const SkillListCfg* card = FindCard(id)) return DoSkillList(cards, *card, playerInsID);
    Log(LogLevel::Error, "未找到 SkillList ID:", id);
}

// One call takes back one copy, so a card applied twice needs two calls.
void SkillListTool::RemoveSkillList(SkillSelectionManager& cards, const SkillListCfg& card, int playerInsID) {
    PlayerEntity* side = cards.Context.GetPlayerEntityByInsID(playerInsID);
    if (side && !card.SkillEffectType.empty()) CardEffect(cards, card, *side).Undo();
}

bool SkillListTool::IsUseless(const SkillListCfg& card, bool isHeld, bool hasNextLevel) {
    const CfgArray<int> effect = card.SkillEffectType;
    using enum ESkillEffctType;
    // A row without an effect becomes 0, which is no effect type, and so counts as useful.
    switch (ESkillEffctType(effect.empty() ? 0 : effect[0])) {
        case ChangePrice:
            // The comparison covers CaptainLevel and NextCaptainLevel, the last two kinds, which
            // have nothing to act on once no level is left.
            return !hasNextLevel && effect.size() >= 2 && effect[1] >= CaptainLevel;
        case MoreSelect:
            // A held card makes another one pointless because Apply sets MoreSelect and does not
            // add to it.
            return !hasNextLevel || isHeld;
        case ChangeSkillField:
        case ChangeBuffField:
            return isHeld;
        default:
            return false;
    }
}

// Only the kind is compared, not the id or race in the third element, so the caller must pass a
// kind that fits the entity.
void SkillListTool::ApplyTakenCards(const SkillSelectionManager& cards, CombatEntity& entity, ESkillTarget kind) {
    const MonsterEntity* monster = AsMonster(&entity);
    // A monster with inherited life keeps its HP and MaxHP as they are and gets only the other
    // attributes.
    const bool skipsLife = monster && monster->HasInheritedLife;
    for (const auto& [id, count] : cards.GetSelectSkillList(entity.OwnerInsID)) {
        const SkillListCfg& card = *FindCard(id);
        const CfgArray<int> effect = card.SkillEffectType;
        if (effect.size() >= 2 && effect[0] == int(ESkillEffctType::ChangeAttr) && effect[1] == int(kind))
            AddAttributes(entity, card, count, skipsLife);
    }
}

bool SkillListTool::OverrideColumns(SideRows& rows, int playerInsID, ETableType table, int rowId,
                                    CfgArray<std::string_view> fields, std::string_view values) {
    std::vector<std::string_view> cells;
    // Splits at '#' and drops empty cells, so "10##20" gives 10 and 20. The last min keeps
    // remove_prefix within the text when no '#' follows.
    while (!values.empty()) {
        const size_t end = std::min(values.find('#'), values.size());
        if (end > 0) cells.push_back(values.substr(0, end));
        values.remove_prefix(std::min(end + 1, values.size()));
    }
    // Each field needs its own cell. Testing this before the first change means that a row is
    // applied whole or not at all.
    if (fields.empty() || cells.size() != fields.size()) return false;

    for (size_t index = 0; index < cells.size(); ++index) {
        const SkillModify change{.Name = fields[index], .Value = cells[index]};
        if (table == ETableType::Skill)
            rows.ModifySkill(playerInsID, rowId, change);
        else
            rows.ModifyBuff(playerInsID, rowId, change);
    }
    return true;
}

// Returns `chosen` with up to `times` more positions in `selectableSkills`, not card ids. Each
// round draws one of the cards that share the best rank, and it stops early when none is left.
std::vector<int> SkillListTool::AotuSelect(const std::vector<SelectableSkill>& selectableSkills,
                                           std::vector<int> chosen, int times) {
    for (; times > 0; --times) {
        std::vector<int> best;
        std::pair bestRank(0, 0);
        for (int index = 0; index < int(selectableSkills.size()); ++index) {
            const SkillListCfg* card = FindCard(selectableSkills[size_t(index)].Id);
            if (!card || std::ranges::count(chosen, index) > 0) continue;
            // Pairs compare by quality first, and the weight decides only between equal qualities.
            const std::pair rank(card->SkillQuality, card->AiWeight);
            if (rank > bestRank) best.clear();
            // The first candidate always sets the rank, so even a card of rank (0, 0) can be
            // picked. With (2, 5), (3, 1) and (3, 1), the second card clears the list, the third
            // joins it, and one of those two is drawn.
            if (best.empty()) bestRank = rank;
            if (rank == bestRank) best.push_back(index);
        }
        if (best.empty()) break;
        chosen.push_back(best[size_t(engine::SharedRandom().Range(0, int(best.size())))]);
    }
    return chosen;
}

}   // namespace game::battle
