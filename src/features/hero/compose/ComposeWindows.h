#pragma once

#include "data/hero/HeroData.h"
#include "framework/ui/Window.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// The windows that present a fusion of heroes. Nothing in the game opens them.
namespace game {

class HeroAutoComposeAnimView;
class HeroComposeResultView;
class MixTipView;

// Five random heroes of low quality fly together. The window closes by itself.
class HeroAutoComposeAnimPresenter final : public PresenterOf<HeroAutoComposeAnimView> {
public:
    void OnOpened() override;
};

class HeroAutoComposeAnimView final : public ViewOf<HeroAutoComposeAnimPresenter> {
public:
    static constexpr int HeroCount = 5;

    void SetUIConfig() override { SetConfig("HeroAutoComposeAnimWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void SetHeroComposeData(const std::vector<const HeroCfg*>& heroes);
    engine::Task<> ShowHeroComposeAnim();
};

struct ComposeChange {
    int Before = 0, After = 0;
};

// How the new hero differs from the old one.
class HeroComposeResultPresenter final : public PresenterOf<HeroComposeResultView> {
public:
    void Open(std::shared_ptr<HeroData> hero, ComposeChange attack, ComposeChange maxLevel, ComposeChange attackGrowth,
              std::optional<std::vector<std::string>> buffs);
};

class HeroComposeResultView final : public ViewOf<HeroComposeResultPresenter> {
public:
    void SetUIConfig() override { SetConfig("HeroComposeResultWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override { CloseOnClick("btn_mask"); }
    void SetResultHero(const HeroData& hero);
    void ShowUpgradeInfo(ComposeChange attack, ComposeChange maxLevel, ComposeChange attackGrowth,
                         const std::vector<std::string>& buffs);
};

// Lists the heroes that a fusion has made.
class MixTipPresenter final : public PresenterOf<MixTipView> {
public:
    // `type` is a SynthesisType. Only heroes are listed.
    void Open(const std::vector<std::string>& uids, const std::string& type);
};

class MixTipView final : public ViewOf<MixTipPresenter> {
public:
    void SetUIConfig() override { SetConfig("MixTipWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void RefreshView(const std::vector<const HeroCfg*>& heroes, int entryCount);

private:
    void UpdateLayer(int entryCount);
};

}   // namespace game
