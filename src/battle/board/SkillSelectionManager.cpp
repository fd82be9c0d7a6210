/*
 * Keeps the hand of cards for each side of a battle and turns it into offers. OnPlayerCreated must
 * run first for a side, since the other methods look its hand up by owner id and do little or
 * nothing without one. An offer starts as the side's pool, is filtered by GetCandidates and is
 * then drawn by DrawCard. Taking a card raises its count in the pool and hands the row to
 * SkillListTool, which applies the effect. The counts of all hands together use up a card's
 * NumLimit, so one side's pick can shrink the next offer of another.
 */
#include "battle/board/SkillSelectionManager.h"

#include "battle/board/ParrotEnergy.h"
#include "battle/board/SkillListTool.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "data/DataManager.h"
#include "data/player/PlayerManager.h"
#include "engine/core/Log.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/CaptainLevelCfg.h"
#include "tables/SkillListCfg.h"

#include <algorithm>

namespace game::battle {

using engine::Log;
using engine::LogLevel;

namespace {

using Cards = std::vector<const SkillListCfg*>;

const SkillListCfg* CardRow(int id) {
    const SkillListCfg* card = FindRow<SkillListCfg>(id);
    if (!card) Log(LogLevel::Error, "技能配置表错误 SkillList ID : ", id);
    return card;
}

// If no weight is above 0, every index is equally likely.
size_t DrawIndex(const std::vector<int>& weights) {
    // The list must not be empty, because std::ranges::max has no defined result for an empty
    // range.
    engine::Rng& random = engine::SharedRandom();
    return size_t(std::ranges::max(weights) > 0 ? random.Weighted(weights) : random.Range(0, int(weights.size())));
}

// Draws a quality that some candidate has, then a card of that quality.
const SkillListCfg* DrawCard(Cards candidates, CfgArray<int> qualityWeights) {
    // Quality q has its weight at index q - 1. A quality that no candidate has keeps weight 0:
    // with weights 50, 30, 20 and candidates of qualities 1 and 3, the draw uses 50, 0, 20. A
    // quality of 0 or below wraps to a huge index and fails the bounds test, as does one beyond
    // the table.
    std::vector<int> weights(qualityWeights.size());
    for (const SkillListCfg* card : candidates)
        if (const auto index = size_t(card->SkillQuality - 1); index < weights.size())
            weights[index] = qualityWeights[index];
    // This also covers an empty weight table, which CalSeletableSkills passes for a side without a
    // level row. The list of zeros makes DrawIndex pick evenly among the candidates.
    if (std::ranges::none_of(weights, [](int weight) { return weight > 0; }))
        return candidates[DrawIndex(std::vector<int>(candidates.size()))];

    // Turns the index back into a quality. Some candidate has it as long as the weighted draw
    // skips zero weights, so the list below is not left empty.
    const int quality = int(DrawIndex(weights)) + 1;
    std::erase_if(candidates, [&](const SkillListCfg* card) { return card->SkillQuality != quality; });
    weights.clear();
    for (const SkillListCfg* card : candidates) weights.push_back(card->SkillWeigh);
    return candidates[DrawIndex(weights)];
}

}   // namespace

SkillSelectionManager* SkillSelectionManager::Current() {
    // The cast is unchecked, so the battle context must hold its cards as a SkillSelectionManager.
    return BattleContext::Current() ? static_cast<SkillSelectionManager*>(&BattleContext::Current()->Cards()) : nullptr;
}

SkillSelectionManager::SkillSelectionManager(BattleContext& context)
    : Context(context),
      ResidueRefreshTimes(DataManager::GlobalInt("XSelectSkillTimes", 0)),
      ResidueGetAllTimes(DataManager::GlobalInt("XSelectSkillTimes", 1)) {}

void SkillSelectionManager::OnPlayerCreated(int playerInsID) {
    // A second call for the same side keeps its hand and counts.
    if (_hands.Find(playerInsID)) return;
    Hand& hand = _hands[playerInsID];
    // Cards of other types get no entry in the pool, so FindInPool refuses them and they can't be
    // offered from it.
    for (const SkillListCfg& row : AllRows<SkillListCfg>())
        if (row.SkillType == int(ESkillListType::BattleCaptain)) hand.Pool.Set(row.ID, 0);
}

void SkillSelectionManager::PlayerFail(int playerInsID) {
    // The counts go to 0 but the ids stay, because FindInPool needs the entries.
    // GetLeftTargetSkill then finds these copies free again.
    if (Hand* hand = _hands.Find(playerInsID))
        for (auto& entry : hand->Pool) entry.Value = 0;
}

void SkillSelectionManager::Upgrade(int upgradeLv) {
    if (Context.IsFinished()) return;
    // While the system guide check holds, the window stays closed until Guide130 is complete.
    if (BattleHooks::Ins().CheckSystemGuide() && !PlayerManager::Ins().CheckGuideComplete(GameConfig::Guide::Guide130))
        return;
    ZaveDedi::UIMgr().ShowWindowWithName("SkillSelection", {upgradeLv});
}

std::vector<SelectableSkill> SkillSelectionManager::CalSeletableSkills(int playerInsID) const {
    Cards candidates = GetCandidates(playerInsID);
    // This check also guarantees that DrawCard below gets at least one candidate on each pass.
    if (int(candidates.size()) < OfferSize) {
        Log(LogLevel::Error, "可选技能不足", OfferSize, "个");
        return {};
    }
    const CaptainLevelCfg* level = Context.GetPlayerEntityByInsID(playerInsID)->GetCurrCaptainLevelCfg();
    std::vector<SelectableSkill> offer;
    while (int(offer.size()) < OfferSize) {
        const SkillListCfg* card = DrawCard(candidates, level ? level->SkillQualityWeigh : CfgArray<int>());
        offer.push_back(MakeCard(*card));
        // Removing the drawn card keeps the offer free of duplicates. DrawCard filters its own
        // copy of the list, so the other qualities are still here for the next draw.
        std::erase(candidates, card);
    }
    return offer;
}

std::vector<SelectableSkill> SkillSelectionManager::GetGuideSkills() const {
    std::vector<SelectableSkill> offer;
    // These cards bypass the pool and the filters of GetCandidates. An id without a row is logged
    // and skipped, so the offer can be shorter than the configured list.
    for (int id : DataManager::GlobalInts("R7GuideSkillList"))
        if (const SkillListCfg* card = CardRow(id)) offer.push_back(MakeCard(*card));
    return offer;
}

void SkillSelectionManager::AISelect(int playerInsID) {
    // The offer is drawn once, so a card whose prerequisite is met by the first pick can't join
    // the later picks of this call.
    const std::vector<SelectableSkill> offer = CalSeletableSkills(playerInsID);
    if (offer.empty()) return;
    // MoreSelect counts the picks beyond the normal one: 0 gives one card, 2 gives three.
    const int picks = Context.GetPlayerEntityByInsID(playerInsID)->MoreSelect + 1;
    for (int index : SkillListTool::AotuSelect(offer, {}, picks)) {
        const SelectableSkill& card = offer[size_t(index)];
        SelectSkillList(card.Id, playerInsID);
        Log(LogLevel::Log, "AI技能选择 : ", card.Id, " ", card.Name);
    }
}

void SkillSelectionManager::SelectSkillList(int skillId, int playerInsID) {
    // This tests membership in the pool, not the limit or the prerequisite. Those are checked in
    // GetCandidates when the offer is made.
    const SkillListCfg* card = FindInPool(skillId, playerInsID);
    if (!card) return;
    // The count rises before the effects are applied, so code that reads the hand during
    // DoSkillList finds the card already held.
    ++_hands[playerInsID].Pool[skillId];
    SkillListTool::DoSkillList(*this, *card, playerInsID);
}

void SkillSelectionManager::RemoveSkillList(int skillId, int playerInsID) {
    const SkillListCfg* card = FindInPool(skillId, playerInsID);
    if (!card) return;
    int& count = _hands[playerInsID].Pool[skillId];
    if (count < 1)
        Log(LogLevel::Error, "移除技能池技能失败，数量为0 : ", skillId);
    else
        --count;
    SkillListTool::RemoveSkillList(*this, *card, playerInsID);
}

engine::OrderedMap<int, int> SkillSelectionManager::GetSelectSkillList(int playerInsID) const {
    engine::OrderedMap<int, int> taken;
    if (const Hand* hand = _hands.Find(playerInsID))
        for (const auto& [id, count] : hand->Pool)
            if (count > 0) taken.Set(id, count);
    return taken;
}

std::vector<int> SkillSelectionManager::GetSelectedSkillList(int playerInsID) const {
    return GetSelectSkillList(playerInsID).Keys();
}

int SkillSelectionManager::GetLeftTargetSkill(const SkillListCfg& card) const {
    // With a limit of 5, and 2 and 1 copies taken by two sides, 2 are left.
    int left = card.NumLimit;
    for (const auto& hand : _hands) left -= hand.Value.Pool.Get(card.ID);
    return left;
}

int SkillSelectionManager::GetLeftTotalSkill() const {
    // For two sides the sum divided by 2 is the limits minus the copies taken. One card with limit
    // 5, taken 2 and 1 times, gives (5 - 4) + (5 - 2) = 4, and 4 / 2 = 2. Without hands the result
    // is 0, which avoids a division by zero.
    int total = 0;
    for (const auto& hand : _hands)
        for (const auto& [id, count] : hand.Value.Pool)
            if (const SkillListCfg* card = CardRow(id)) total += card->NumLimit - 2 * count;
    return _hands.empty() ? 0 : total / int(_hands.size());
}

void SkillSelectionManager::EventCheck(EBattleEvent eventType, int playerInsID, bool succeeded) {
    const Hand* hand = _hands.Find(playerInsID);
    if (!hand) return;
    // Each reward is paid as its own AddSilverCoin call, not as one sum. The hand is read through
    // a const pointer here, and EndTurn is left to EventsRoundCheck.
    for (int amount : hand->Events.GetCoinRewards(eventType, succeeded))
        Context.GetPlayerEntityByInsID(playerInsID)->AddSilverCoin(amount);
}

void SkillSelectionManager::EventsRoundCheck() {
    for (auto& hand : _hands) hand.Value.Events.EndTurn();
}

int SkillSelectionManager::GetDamageAddition(int playerInsID) const {
    const Hand* hand = _hands.Find(playerInsID);
    return hand ? hand->Events.GetDamageAddition() : 0;
}

void SkillSelectionManager::AddEventSkillList(int playerInsID, const SkillListCfg& card) {
    if (Hand* hand = _hands.Find(playerInsID)) hand->Events.Add(card);
}

void SkillSelectionManager::RemoveEventSkillList(int playerInsID, const SkillListCfg& card) {
    if (Hand* hand = _hands.Find(playerInsID)) hand->Events.Remove(card);
}

void SkillSelectionManager::HerosCreated(HeroEntity& hero) {
    ParrotEnergy::OnParrotCreate(hero);
    SkillListTool::ApplyTakenCards(*this, hero, ESkillTarget::Pirate);
}

void SkillSelectionManager::MonsterBorned(CombatEntity& monster) {
    SkillListTool::ApplyTakenCards(*this, monster, ESkillTarget::SeaMonster);
}

void SkillSelectionManager::OnHeroCombine(CombatEntity* fromEntity, CombatEntity* toEntity) {
    // The second entity is looked at only if the first is null. A first entity that is not a hero
    // ends the matter.
    if (const HeroEntity* hero = AsHero(fromEntity ? fromEntity : toEntity)) ParrotEnergy::OnHeroCombine(*this, *hero);
}

void SkillSelectionManager::SetSkillAttrbute(int insID, CfgArray<int> tableID, CfgArray<std::string_view> fields,
                                             std::string_view values) {
    // A tableID with fewer than two cells becomes table 0. That value must be neither Skill nor
    // Buff, because the failed comparison is what stops tableID[1] from being read.
    const auto table = ETableType(tableID.size() >= 2 ? tableID[0] : 0);
    const bool isValid = (table == ETableType::Skill || table == ETableType::Buff) &&
                         SkillListTool::OverrideColumns(Rows, insID, table, tableID[1], fields, values);
    if (!isValid) Log(LogLevel::Error, "SetSkillAttrbute 参数错误");
}

// Logs a card that the side can't take, and returns null for it.
const SkillListCfg* SkillSelectionManager::FindInPool(int skillId, int playerInsID) const {
    const Hand* hand = _hands.Find(playerInsID);
    // Find tests whether the entry exists, so a card taken 0 times passes. CardRow can still
    // return null if the row is gone.
    if (hand && hand->Pool.Find(skillId)) return CardRow(skillId);
    Log(LogLevel::Error, "技能池未包含该技能 : ", skillId);
    return nullptr;
}

Cards SkillSelectionManager::GetCandidates(int playerInsID) const {
    const Hand* hand = _hands.Find(playerInsID);
    if (!hand) return {};
    // The cups of the player's camp decide what is unlocked, whichever side is asking.
    const int cups = Context.Battle()->GetCups(ECamp::Player);
    const PlayerEntity& side = *Context.GetPlayerEntityByInsID(playerInsID);
    const bool hasNextLevel = side.GetUpCaptainNextLvPrice().HasNextLevel;
    Cards candidates;
    for (const auto& entry : hand->Pool) {
        const SkillListCfg* card = CardRow(entry.Key);
        // One missing row empties the whole list, and CalSeletableSkills then reports too few
        // cards.
        if (!card) return {};
        // A prerequisite of 0 means none. Otherwise this same side must hold it; a copy in another
        // hand doesn't count.
        const bool hasPrerequisite = card->PrerequisiteSkill == 0 || hand->Pool.Get(card->PrerequisiteSkill) > 0;
        if (hasPrerequisite && GetLeftTargetSkill(*card) > 0 && cups >= card->Unlock &&
            side.CaptainLevel >= card->LevelLimit && !SkillListTool::IsUseless(*card, entry.Value > 0, hasNextLevel))
            candidates.push_back(card);
    }
    return candidates;
}

SelectableSkill SkillSelectionManager::MakeCard(const SkillListCfg& card) const {
    // The text shows copies left, not copies taken: 2 left of 5 gives "2/5".
    return {card, std::to_string(GetLeftTargetSkill(card)) + "/" + std::to_string(card.NumLimit)};
}

}   // namespace game::battle
