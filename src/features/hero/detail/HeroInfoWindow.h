#pragma once

#include "features/hero/detail/HeroDetail.h"
#include "framework/ui/Window.h"

namespace game {

class HeroInfoView;

// Shows the details of a pirate or a sea monster. An owned one can be levelled up and deployed here.
class HeroInfoPresenter final : public PresenterOf<HeroInfoView> {
public:
    // A preview takes the hero id and a level, 1 by default. An owned hero is found by his uid.
    void Open(EHeroInfoType type, int heroId, std::optional<int> level, std::optional<std::string> uid);
    void OnClosed() override;

    void OnHeroBtnClick();
    void Train();

private:
    HeroDetail _hero;
};

class HeroInfoView final : public ViewOf<HeroInfoPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("HeroInfoWin", HeroDetail::Layer(), CacheTime::Once); }
    void OnCreated() override;
    void OnOpened() override;

    void SetView(const HeroDetail& hero);
    void UpgradeAnim();

private:
    void SetLeaderSkill(const HeroCfg& hero);
    void SetStagePages(const HeroCfg& hero);
    void SetLevelSkills(const HeroCfg& hero, int level);
    void SetStagePageTag(int stage);

    engine::UiComponent* _board = nullptr;
    engine::List* _stagePages = nullptr;
    const HeroFightCfg* _fightCfg = nullptr;
    float _fullHeight = 0;   // of the board with a leader skill
};

}   // namespace game
