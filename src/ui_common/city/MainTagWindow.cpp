#include "ui_common/city/MainTagWindow.h"

#include "engine/core/OrderedMap.h"
#include "engine/core/PerRun.h"
#include "framework/ZaveDedi.h"
#include "framework/language/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>

namespace game {

namespace {

constexpr float secondsBetweenTaps = 0.3f;

engine::PerRun<engine::OrderedMap<EMainBtnTag, MainTab>> tabs;

// Tells what is missing if the tab is still locked.
bool IsOpen(const MainTab& tab) {
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(tab.System);
    SystemUnlockManager& unlocks = SystemUnlockManager::Ins();
    SystemUnlockStruct missing;
    if (!system || unlocks.CheckSystemUnlock(*system, &missing)) return true;
    unlocks.SystemUnlockHud(missing, true, true);
    return false;
}

}   // namespace

void MainTabs::Register(EMainBtnTag tag, MainTab tab) { tabs->Set(tag, std::move(tab)); }

void MainTagPresenter::BottomTagChange(EMainBtnTag tag, bool isClick, engine::Args args) {
    View<MainTagView>().ClickTagBtn(tag, isClick, true, std::move(args));
}

void MainTagView::OnCreated() {
    _tagComp = &Content()->Get<engine::UiComponent>("com_tag");
    for (const EMainBtnTag tag : engine::ValuesOf<EMainBtnTag>()) {
        engine::Button& button = ButtonOf(tag);
        button.SetTitle(LanguageManager::Ins().GetString(fmt::format("Main_Icon_0{}", int(tag))));
        button.SetClick([this, tag] { ClickTagBtn(tag, true, false, {}); });
        if (!tabs->Find(tag)) RefreshBtnStatus(tag, BtnState::Lock);
    }
    SetTagBtnStatus(EMainBtnTag::Combat);
}

engine::Button& MainTagView::ButtonOf(EMainBtnTag tag) const {
    return _tagComp->Get<engine::Button>(fmt::format("btn{}", int(tag)));
}

void MainTagView::RefreshBtnStatus(EMainBtnTag tag, BtnState status) {
    ButtonOf(tag).GetController("status").SetIndex(int(status));
}

void MainTagView::ClickTagBtn(EMainBtnTag tag, bool isClick, bool isMissInterval, engine::Args args) {
    if (_tagTimer < secondsBetweenTaps && !isMissInterval) return;
    _tagTimer = 0;
    if (tag == _currentIdx)
        SetTagBtnStatus(tag);
    else
        Spawn(_life, OpenTab(tag, isClick, std::move(args)));
}

engine::Task<> MainTagView::OpenTab(EMainBtnTag tag, bool isClick, engine::Args args) {
    const MainTab* tab = tabs->Find(tag);
    if (!tab) {
        SimTools::ShowStringTipHud("Tips_unlock_error_1");
        co_return;
    }
    if (isClick && !IsOpen(*tab)) co_return;
    // The way home always leads to its windows.
    if (isClick || tag == EMainBtnTag::Combat) {
        const bool hasOpened = co_await tab->Open(std::move(args));
        if (!hasOpened) co_return;
    }
    SetTagBtnStatus(tag);
}

void MainTagView::SetTagBtnStatus(EMainBtnTag tag) {
    _currentIdx = tag;
    for (const EMainBtnTag each : engine::ValuesOf<EMainBtnTag>())
        ButtonOf(each).GetController("style").SetIndex(each == tag);
    _tagComp->GetController("state").SetIndex(int(tag) - 1);
    for (const auto& [other, tab] : *tabs) {
        if (other == tag) continue;
        for (const std::type_index window : tab.Windows) ZaveDedi::UIMgr().HideWindow(window);
    }
}

}   // namespace game
