#pragma once

#include "features/hero/screen/HeroDragDropManager.h"
#include "features/hero/screen/HeroLineUpPanel.h"
#include "features/hero/screen/HeroListPanel.h"
#include "framework/ui/Window.h"
#include "ui_common/city/ResourcesBar.h"

#include <array>
#include <optional>

namespace game {

class HeroV2View;
struct HeroDetail;

// SelectMode shows one camp's line-up above its candidates. In DeployMode a chosen hero waits for a position.
enum class EEditMode { Disable, SelectMode, DeployMode };

// The hero screen: the line-up, the collection of all heroes, and the page on which a camp's line-up is edited. A
// position counts from 0 within its camp.
class HeroV2Presenter final : public PresenterOf<HeroV2View> {
public:
    void OnOpened() override;

    static void RefreshIfOpen();
    void RefreshView();   // keeps the edit mode
    // `popIdx`: the position whose card pop-up opens, or -1.
    void RefreshSelectMode(EFilterType camp, int popIdx);
    void RefreshDeployMode(const HeroItemShow& show);
    EEditMode EditMode() const { return _editMode; }

    void OnReadyPositionClick(int position);   // puts the chosen hero there
    // Moves a deployed hero. The hero at `to` takes his old position.
    void OnReadyExchange(EFilterType camp, int from, int to);
    void OnEditDoneClick();
    void OnBondClick(EFilterType camp);
    // Summons the hero if the card offers that, and otherwise opens his window.
    void OnHeroInfoClick(const HeroItemShow& show);

private:
    void Summon(int heroId);

    EEditMode _editMode = EEditMode::Disable;
    EFilterType _selectCampType = EFilterType::Pirate;
    HeroItemShow _selectHero;   // in DeployMode
};

class HeroV2View final : public ViewOf<HeroV2Presenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("HeroV2Win", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;
    void OnOpened() override;
    void OnUpdate(float dt) override;
    void OnClosed() override;

    void SetEditMode(EEditMode mode);
    void SetReadyLab(CampLineUp lineUp);
    void SetEditReadyLab(CampLineUp lineUp, int popIdx);
    void SetCollectionLab(CampCards cards, std::string_view globalAttrText);
    void SetEditPoolLab(CampCards cards);
    void SetDeployLab(const HeroDetail& hero);
    void PlayerLeaderAnim(EFilterType camp);

private:
    HeroLineUpPanel& ReadyLab(EFilterType camp) { return *_readyLabs[size_t(camp) - 1]; }
    HeroListPanel& CollectionLab(EFilterType camp) { return *_collectionLabs[size_t(camp) - 1]; }

    void CreateLineUps();
    void CreateLists();
    void CreateNavigation();
    void MarkSectionInView();
    void OnEditPositionTap(int position);
    engine::Task<> ShowEditPopNextFrame(int position);
    void ShowHeroPop(const HeroItemShow& show, const engine::UiObject& card);
    void ShowGlobalInfoPop(EFilterType camp, const engine::UiObject& info);
    int FindEditPosition(int heroId) const;   // -1 if he isn't on the edit page

    std::optional<ResourcesBar> _resBar;
    std::optional<HeroDragDropManager> _drag;
    std::array<std::optional<HeroLineUpPanel>, 3> _readyLabs;   // by camp
    std::array<std::optional<HeroListPanel>, 3> _collectionLabs;
    std::optional<HeroLineUpPanel> _editLab;
    std::optional<HeroListPanel> _poolLab;
    engine::UiComponent* _collectionComp = nullptr;
    engine::UiComponent* _popHeroLab = nullptr;
};

}   // namespace game
