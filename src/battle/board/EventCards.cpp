/*
 * Keeps a side's reward cards with their remaining turns and answers what they pay for an outcome.
 * Entries are appended, so the list runs from oldest to newest. EndTurn takes a turn from each
 * entry, so a card in its last turn pays only if the rewards are read before that call.
 */
#include "battle/board/EventCards.h"

#include "battle/board/SkillListDefine.h"
#include "tables/SkillListCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

// A card of so many turns lasts for the whole battle.
constexpr int endlessMark = 99, endlessTurns = 99999;

// SkillEffectType is [event, 1 for success or 0 for failure, turns, reward].
bool Gives(const SkillListCfg& card, EBattleEvent event, bool succeeded, ERewardType reward) {
    const CfgArray<int> effect = card.SkillEffectType;
    return effect.size() >= 4 && effect[0] == int(event) && effect[1] == int(succeeded) && effect[3] == int(reward);
}

}   // namespace

void EventCards::Add(const SkillListCfg& card) {
    // Three values are enough to be stored, but Gives needs four, so a card with exactly three
    // runs its turns without paying.
    if (card.SkillEffectType.size() < 3) return;
    const int turns = card.SkillEffectType[2];
    _entries.push_back({&card, turns == endlessMark ? endlessTurns : turns});
}

void EventCards::Remove(const SkillListCfg& card) {
    const auto oldest =
        std::ranges::find(_entries, card.ID, [](const EventSkillList& entry) { return entry.Card->ID; });
    // The same card can be held several times, and one call drops a single entry.
    if (oldest != _entries.end()) _entries.erase(oldest);
}

void EventCards::EndTurn() {
    for (EventSkillList& entry : _entries) --entry.Round;
    // A card added with 1 turn goes at the first call.
    std::erase_if(_entries, [](const EventSkillList& entry) { return entry.Round < 1; });
}

std::vector<int> EventCards::GetCoinRewards(EBattleEvent event, bool succeeded) const {
    std::vector<int> amounts;
    for (auto entry = _entries.rbegin(); entry != _entries.rend(); ++entry)
        if (Gives(*entry->Card, event, succeeded, ERewardType::Coin))
            amounts.push_back(entry->Card->AttributePara[0][0]);
    return amounts;
}

int EventCards::GetDamageAddition() const {
    int sum = 0;
    for (const EventSkillList& entry : _entries)
        if (Gives(*entry.Card, EBattleEvent::Attack, true, ERewardType::ExtraDamage))
            sum += entry.Card->AttributePara[0][0];
    return sum;
}

}   // namespace game::battle
