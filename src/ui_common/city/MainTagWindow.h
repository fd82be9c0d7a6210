#pragma once

#include "engine/core/value/Enum.h"
#include "framework/ZaveDedi.h"
#include "framework/define/SystemDefine.h"
#include "framework/ui/UIManager.h"
#include "framework/ui/Window.h"

#include <functional>
#include <string>
#include <typeindex>
#include <vector>

namespace game {

class MainTagView;

// The tabs below the city. Their numbers are also those of the buttons.
ENUM(EMainBtnTag, Shop = 1, Hero, Combat, Chess, Temp2)

// A tab's open action and the windows that belong to it. Its feature registers it.
struct MainTab {
    std::string System = {};                                     // its name in PlayerSystemUnlock; empty: never locked
    std::function<engine::Task<bool>(engine::Args)> Open = {};   // false: it did not open, the old tab stays
    std::vector<std::type_index> Windows = {};                   // closed when another tab opens
};

namespace MainTabs {
void Register(EMainBtnTag tag, MainTab tab);
// Switches to the tab of a feature, by its name in PlayerSystemUnlock, and passes it the arguments even if it is the
// current tab. Returns false if it is locked or there is no such tab.
bool Open(std::string_view system, engine::Args args);

// A window of another feature that opens with the tab, below the tab's own, and closes with it:
//     MainTabs::AddWindow<TreasureChestPresenter>(EMainBtnTag::Combat);
void AddWindow(EMainBtnTag tag, std::type_index window);
template <class Presenter>
void AddWindow(EMainBtnTag tag) {
    AddWindow(tag, typeid(Presenter));
}
// Registers a full screen under the tab bar that belongs to no tab. It closes at every tab tap, also of the current
// tab.
void CloseOnTabTap(std::type_index window);
template <class Presenter>
void CloseOnTabTap() {
    CloseOnTabTap(typeid(Presenter));
}

}   // namespace MainTabs

// For the tutorial, which shows three of the tabs and taps them.
void OfferTabsToGuide();

// The tab bar below the city. It subscribes to no events: a tab's windows call BottomTagChange when they open.
class MainTagPresenter final : public PresenterOf<MainTagView> {
public:
    // Marks the tab, and with `isClick` opens it as a tap does. A second tap within 0.3 s counts for nothing, this
    // does.
    void BottomTagChange(EMainBtnTag tag, bool isClick, engine::Args args = {});

    void OnOpened() override { RefreshStatus(); }
    // Looks again for locks and red dots: of the tabs of one feature, or of all.
    void RefreshStatus(std::string_view system = {});
};

class MainTagView final : public ViewOf<MainTagPresenter> {
public:
    void SetUIConfig() override { SetConfig("MainTagWin", UILayer::MainTagWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float dt) override { _tagTimer += dt; }

    void ClickTagBtn(EMainBtnTag tag, bool isClick, bool isMissInterval, engine::Args args);
    void Reopen(EMainBtnTag tag, engine::Args args);
    void RefreshStatus(std::string_view system);
    // A tab's button by its own name, "btn1", or by that of its tag, "Btn_Shop". Returns null for any other name.
    engine::UiObject* GetObjectWithName(std::string_view name) const;
    EMainBtnTag Current() const { return _currentIdx; }

private:
    engine::Task<> OpenTab(EMainBtnTag tag, bool isClick, engine::Args args);
    void SetTagBtnStatus(EMainBtnTag tag);
    engine::Button& ButtonOf(EMainBtnTag tag) const;

    engine::UiComponent* _tagComp = nullptr;
    EMainBtnTag _currentIdx = EMainBtnTag::Combat;
    float _tagTimer = 0.3f;   // seconds since the last tap that counted
    bool _isLeavingTabs = false;
};

}   // namespace game
