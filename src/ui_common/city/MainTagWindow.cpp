/*
 * Keeps the tables in which features register their tabs and extra windows, and runs the tab bar
 * from them. A tap goes through ClickTagBtn to OpenTab, which waits for the tab's own Open
 * function and then calls SetTagBtnStatus to mark the tab and hide the windows of the others.
 * MainTabs::Open comes in by Reopen instead, which also opens the current tab again. The tables
 * are read at the time of use, so a tab may register late, but its button looks locked until the
 * next RefreshStatus.
 */
#include "ui_common/city/MainTagWindow.h"

#include "engine/core/PerRun.h"
#include "engine/core/ScopedFlag.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>

namespace game {

namespace {

constexpr float secondsBetweenTaps = 0.3f;

engine::PerRun<engine::OrderedMap<EMainBtnTag, MainTab>> tabs;

struct AddedWindow {
    EMainBtnTag Tag;
    std::type_index Window;
};
engine::PerRun<std::vector<AddedWindow>> addedWindows;
engine::PerRun<std::vector<std::type_index>> tablessWindows;

void CloseTablessWindows() {
    for (const std::type_index window : *tablessWindows) ZaveDedi::UIMgr().HideWindow(window);
}

// Shows the unlock hint if the tab is still locked.
bool IsOpen(const MainTab& tab) {
    // A name that PlayerSystemUnlock doesn't have gives no value, and the tab then counts as open,
    // just as with an empty name.
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(tab.System);
    return !system || SystemUnlockManager::Ins().CheckOrTell(*system);
}

}   // namespace

void MainTabs::Register(EMainBtnTag tag, MainTab tab) { tabs->Set(tag, std::move(tab)); }

bool MainTabs::Open(std::string_view system, engine::Args args) {
    auto* bar = GetWindow<MainTagPresenter>();
    for (const auto& [tag, tab] : *tabs) {
        if (tab.System != system) continue;
        if (!bar || !IsOpen(tab)) return false;
        bar->View().Reopen(tag, std::move(args));
        // The opening has been started, not finished: the tab's own Open function can still refuse
        // after this.
        return true;
    }
    return false;
}

void MainTabs::AddWindow(EMainBtnTag tag, std::type_index window) { addedWindows->push_back({tag, window}); }

void MainTabs::CloseOnTabTap(std::type_index window) { tablessWindows->push_back(window); }

void OfferTabsToGuide() {
    struct Names {
        EMainBtnTag Tag;
        const char *Get, *Click;
    };
    const Names tabNames[] = {{EMainBtnTag::Hero, "GetHeroGuide", "OnHeroClickGuide"},
                              {EMainBtnTag::Combat, "GetGuideChallengeBtn", "OnGuideChallengeBtnClick"},
                              {EMainBtnTag::Shop, "GetShopBtnGuide", "OnShopBtnClickGuide"}};
    for (const Names& names : tabNames) {
        const auto find = [tag = names.Tag](BaseView& view, std::string_view part) {
            // Hero has the number 2, so the names asked for are "btn2/low" and "btn2".
            return static_cast<MainTagView&>(view).GetObjectWithName(fmt::format("btn{}{}", int(tag), part));
        };
        // A tab is taller than it looks, since it rises when it is chosen.
        CommonTools::AddClassFunc("MainTag", names.Get, [find](BaseView& view, const engine::Args&) {
            engine::UiObject* low = find(view, "/low");
            return low && low->IsVisible() ? low : find(view, "");
        });
        CommonTools::AddClassFunc("MainTag", names.Click, [find](BaseView& view, const engine::Args&) {
            find(view, "")->FireClick();
            return engine::Value();
        });
    }
    CommonTools::AddClassFunc("MainTag", "GetObjectWithName", [](BaseView& view, const engine::Args& args) {
        return static_cast<MainTagView&>(view).GetObjectWithName(engine::Arg<std::string>(args, 0).value_or(""));
    });
}

void MainTagPresenter::BottomTagChange(EMainBtnTag tag, bool isClick, engine::Args args) {
    View().ClickTagBtn(tag, isClick, true, std::move(args));
}

void MainTagPresenter::RefreshStatus(std::string_view system) { View().RefreshStatus(system); }

void MainTagView::OnCreated() {
    _tagComp = &Part<engine::UiComponent>("com_tag");
    for (const EMainBtnTag tag : engine::ValuesOf<EMainBtnTag>()) {
        engine::Button& button = ButtonOf(tag);
        button.SetTitle(Text(fmt::format("Main_Icon_0{}", int(tag))));
        button.SetClick([this, tag] { ClickTagBtn(tag, true, false, {}); });
    }
    SetTagBtnStatus(EMainBtnTag::Combat);
}

engine::Button& MainTagView::ButtonOf(EMainBtnTag tag) const {
    return _tagComp->Get<engine::Button>(fmt::format("btn{}", int(tag)));
}

engine::UiObject* MainTagView::GetObjectWithName(std::string_view name) const {
    constexpr std::string_view prefix = "Btn_";
    if (!name.starts_with(prefix)) return _tagComp->Child(name);
    const auto tag = engine::ParseEnum<EMainBtnTag>(name.substr(prefix.size()));
    return tag ? &ButtonOf(*tag) : nullptr;
}

void MainTagView::RefreshStatus(std::string_view system) {
    for (const EMainBtnTag tag : engine::ValuesOf<EMainBtnTag>()) {
        const MainTab* tab = tabs->Find(tag);
        if (!system.empty() && (!tab || tab->System != system)) continue;
        if (tab) RedDotManager::Ins().RefreshAll(tab->System);
        const BtnState status = !tab                  ? BtnState::Lock
                                : tab->System.empty() ? BtnState::HideRedPoint
                                                      : CityEntries::StateOf(tab->System);
        // The number of the state is the page of the controller, so the order of BtnState and that
        // of the pages must agree.
        ButtonOf(tag).GetController("status").SetIndex(int(status));
    }
}

void MainTagView::ClickTagBtn(EMainBtnTag tag, bool isClick, bool isMissInterval, engine::Args args) {
    if (_isLeavingTabs) return;   // a window whose opening is cut short still says that it has opened
    // A tap 0.2 s after the last one that counted is dropped and doesn't restart the timer, so
    // another one 0.2 s later goes through.
    if (_tagTimer < secondsBetweenTaps && !isMissInterval) return;
    _tagTimer = 0;
    if (isClick) CloseTablessWindows();
    // The current tab isn't opened again and the arguments are dropped; Reopen is the way to hand
    // it new ones.
    if (tag == _currentIdx)
        SetTagBtnStatus(tag);
    else
        Spawn(_life, OpenTab(tag, isClick, std::move(args)));
}

void MainTagView::Reopen(EMainBtnTag tag, engine::Args args) {
    CloseTablessWindows();
    Spawn(_life, OpenTab(tag, true, std::move(args)));
}

engine::Task<> MainTagView::OpenTab(EMainBtnTag tag, bool isClick, engine::Args args) {
    const MainTab* tab = tabs->Find(tag);
    if (!tab) {
        SimTools::ShowStringTipHud("Tips_unlock_error_1");
        co_return;
    }
    // Without a tap the lock isn't checked, and a tab other than Battle is just marked, since its
    // windows call this when they open.
    if (isClick && !IsOpen(*tab)) co_return;
    // The Battle tab always opens its windows.
    if (isClick || tag == EMainBtnTag::Combat) {
        // These come before the tab's own windows, to lie below them. They get copies of the
        // arguments, which are moved away only in the call of Open.
        for (const AddedWindow& added : *addedWindows)
            if (added.Tag == tag) ZaveDedi::UIMgr().ShowWindowWithType(added.Window, args);
        const bool hasOpened = co_await tab->Open(std::move(args));
        if (!hasOpened) co_return;
    }
    // Comes after the wait, so the old tab stays marked and keeps its windows until the new one
    // has opened.
    SetTagBtnStatus(tag);
}

void MainTagView::SetTagBtnStatus(EMainBtnTag tag) {
    _currentIdx = tag;
    for (const EMainBtnTag each : engine::ValuesOf<EMainBtnTag>())
        ButtonOf(each).GetController("style").SetIndex(each == tag);
    // Tags start at 1 and pages at 0: Combat, which is 3, selects page 2.
    _tagComp->GetController("state").SetIndex(int(tag) - 1);
    // Set until the function returns: a window that reports its opening while it is being hidden
    // could otherwise change _currentIdx in the middle of these loops.
    const engine::ScopedFlag leaving(_isLeavingTabs);
    for (const auto& [other, tab] : *tabs) {
        if (other == tag) continue;
        for (const std::type_index window : tab.Windows) ZaveDedi::UIMgr().HideWindow(window);
    }
    for (const AddedWindow& added : *addedWindows)
        if (added.Tag != tag) ZaveDedi::UIMgr().HideWindow(added.Window);
}

}   // namespace game
