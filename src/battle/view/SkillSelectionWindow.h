#pragma once

#include "battle/board/SelectableSkill.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game::battle {

class SkillSelectionView;

// Offers three cards for each captain level that the player has gained, while the fight goes on. A countdown picks for
// a player who doesn't.
class SkillSelectionPresenter final : public PresenterOf<SkillSelectionView> {
public:
    void OnCreated() override;
    void Open(int /*levels*/);   // they are counted when they are announced, see OnCreated
    void OnUpdate(float dt) override;

    void ClickSkill(int index);

    // Nothing in the game calls these yet.
    const std::vector<SelectableSkill>& Offer() const { return _selectableSkills; }
    // No buttons are bound to these two. Each costs one of the battle's allowance, and an advert once there are any.
    void ClickRefresh();
    void ClickSelectAll(bool isCount);

private:
    bool CheckSelectGuide() const;
    bool HasOffer() const { return !_selectableSkills.empty(); }
    void RefreshSkills();
    void AutoSelect();
    void SelectSkill();
    void SelectAll();
    void TASkill() const;
    void SelectComplete();

    std::vector<SelectableSkill> _selectableSkills;   // empty between two offers
    std::vector<int> _selected;                       // indexes into the offer
    int _selectCount = 0;                             // cards to pick from this offer
    int _upgrade = 0;                                 // levels that still bring a choice
    float _selectTimer = 0;                           // real seconds since the last choice
    int _countdown = 0;                               // seconds; 0 when there is none
    float _countDownTimer = 0;
    engine::Life _offerLife;   // an advert only pays for the offer that it was asked for
};

class SkillSelectionView final : public ViewOf<SkillSelectionPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_SkillSelectionWin", UILayer::TagWin, CacheTime::Max); }
    void OnCreated() override;

    // Deals the cards one after the other.
    void SetSelectableSkill(const std::vector<SelectableSkill>& skills, int leftTotal);
    void SetSelected(const std::vector<int>& selected, int selectCount);
    void SetCountdown(int secondsLeft);   // a negative number hides it

    // The tutorial calls these by name.
    engine::UiObject* GetGuideSkillItem() const;
    void GetGuideSkillClick();

private:
    engine::UiComponent& Card(int index) const;
    engine::Task<> PlayListTransition(int count);
};

}   // namespace game::battle
