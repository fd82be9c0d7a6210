#pragma once

#include "battle/board/EventCards.h"
#include "battle/board/SelectableSkill.h"
#include "battle/entity/SkillCards.h"

#include <string>
#include <vector>

namespace game::battle {

class BattleContext;

// The skill cards of all sides of a battle scene: who holds which, what is offered at a captain level, and what the
// event cards pay. SkillListTool applies their effects.
class SkillSelectionManager final : public SkillCards {
public:
    static constexpr int OfferSize = 3;

    static SkillSelectionManager* Current();   // null outside the battle scene

    explicit SkillSelectionManager(BattleContext& context);

    void OnPlayerCreated(int playerInsID) override;
    // Returns a knocked-out side's cards to the others. Their effects stay.
    void PlayerFail(int playerInsID);

    void Upgrade(int upgradeLv) override;
    // Draws three different cards. It is empty if there are fewer to draw from.
    std::vector<SelectableSkill> CalSeletableSkills(int playerInsID) const;
    std::vector<SelectableSkill> GetGuideSkills() const;
    void AISelect(int playerInsID);

    void SelectSkillList(int skillId, int playerInsID) override;
    void RemoveSkillList(int skillId, int playerInsID) override;
    engine::OrderedMap<int, int> GetSelectSkillList(int playerInsID) const override;
    std::vector<int> GetSelectedSkillList(int playerInsID) const;
    // How many more of this card can be taken. All sides share its limit.
    int GetLeftTargetSkill(const SkillListCfg& card) const;
    int GetLeftTotalSkill() const;

    // At the end of a turn: first EventCheck for each side and event, then EventsRoundCheck.
    void EventCheck(EBattleEvent eventType, int playerInsID, bool succeeded);
    void EventsRoundCheck();
    int GetDamageAddition(int playerInsID) const override;
    void AddEventSkillList(int playerInsID, const SkillListCfg& card);
    void RemoveEventSkillList(int playerInsID, const SkillListCfg& card);

    void HerosCreated(HeroEntity& hero) override;
    void MonsterBorned(CombatEntity& monster) override;
    void OnHeroCombine(CombatEntity* fromEntity, CombatEntity* toEntity) override;
    void SetSkillAttrbute(int insID, CfgArray<int> tableID, CfgArray<std::string_view> fields,
                          std::string_view values) override;

    BattleContext& Context;
    int ResidueRefreshTimes, ResidueGetAllTimes;   // the selection window spends them
    int TotalRefreshTimes = 0, TotalGetAllTimes = 0;

private:
    struct Hand {
        engine::OrderedMap<int, int> Pool;   // card id → times taken, for every card
        EventCards Events;
    };

    const SkillListCfg* FindInPool(int skillId, int playerInsID) const;
    std::vector<const SkillListCfg*> GetCandidates(int playerInsID) const;
    SelectableSkill MakeCard(const SkillListCfg& card) const;

    engine::OrderedMap<int, Hand> _hands;   // by owner id
};

}   // namespace game::battle
