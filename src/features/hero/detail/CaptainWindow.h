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
    int UnlockNeedPoint = 0;    // it can be raised once so many points are spent
    int CurrentCostPoint = 0;   // spent on all skills

    bool IsLocked() const { return CurrentCostPoint < UnlockNeedPoint; }
};

// Tells all about a captain. An owned one can be raised and deployed here, and spends a skill point for each level.
class CaptainPresenter final : public PresenterOf<CaptainView> {
public:
    // A preview takes the hero id and a level, 1 by default. An owned captain is found by his uid.
    void Open(EHeroInfoType type, int heroId, std::optional<int> level, std::optional<std::string> uid);
    void OnClosed() override;

    void OnHeroBtnClick();
    void Train();
    void OnSkillUpgradeClick(int index);
    void OnMaxBtnClick();   // shows every skill at its top level, or ends that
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
