#pragma once

#include "features/hero/detail/HeroDetail.h"
#include "framework/ui/Window.h"

#include <vector>

namespace game {

class CaptainView;

// One skill of a captain at one of its levels.
struct CaptainSkillItem {
    const SkillLevelCfg* CurrentCfg = nullptr;
    const SkillLevelCfg* NextCfg = nullptr;   // null at the top level
    int MaxLevel = 0;
    int UnlockNeedPoint = 0;    // the points that must be spent before it can be levelled up
    int CurrentCostPoint = 0;   // spent on all skills

    bool IsLocked() const { return CurrentCostPoint < UnlockNeedPoint; }
};

// Shows the details of a captain. An owned one can be levelled up and deployed here. Each level of a skill costs one
// skill point.
class CaptainPresenter final : public PresenterOf<CaptainView> {
public:
    // A preview takes the hero id and a level, 1 by default. An owned captain is found by his uid.
    void Open(EHeroInfoType type, int heroId, std::optional<int> level, std::optional<std::string> uid);
    void OnClosed() override;

    void OnHeroBtnClick();
    void Train();
    void OnSkillUpgradeClick(int index);
    void OnMaxBtnClick();   // switches between the skills' present and top levels
    void OnResetBtnClick();

private:
    void Refresh();
    std::vector<CaptainSkillItem> GetSkills(bool atTopLevel) const;
    int GetFreePoints() const;

    HeroDetail _hero;
    bool _isMaxShown = false;
};

class CaptainView final : public ViewOf<CaptainPresenter> {
public:
    void SetUIConfig() override { SetConfig("CaptainWin", HeroDetail::Layer(), CacheTime::Once); }
    void OnCreated() override;
    void OnOpened() override;

    void SetView(const HeroDetail& hero, std::string_view skillDescription);
    void SetSkillView(int freePoints, std::vector<CaptainSkillItem> skills, bool isMaxShown);
    void UpgradeAnim();
    void SkillUpgradeAnim(int index);

private:
    void RenderSkillItem(int index, engine::UiComponent& item);

    engine::UiComponent* _board = nullptr;
    engine::List* _skillList = nullptr;
    std::vector<CaptainSkillItem> _skills;
    std::string _pointIcon;
    int _freePoints = 0;
};

}   // namespace game
