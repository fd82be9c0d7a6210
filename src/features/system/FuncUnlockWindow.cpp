/*
 * Presents an unlocked feature and flies its icon to the place where the feature is found. Open
 * looks up the feature's row and keeps it in _curCfg; a tap on the mask makes FindTarget turn that
 * row into a point in root coordinates, and AnimShow moves the icon there before closing. Without
 * a target the window closes at once.
 */
#include "features/system/FuncUnlockWindow.h"

#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/UiTweens.h"
#include "framework/ui/WindowKit.h"
#include "tables/SystemUnlockCfg.h"
#include "ui_common/city/CityWindow.h"

namespace game {

using engine::Vector2;

namespace {

constexpr float landedScale = 0.5f;

}   // namespace

void FuncUnlockPresenter::Open(const std::string& feature) {
    // Cleared first, so that an unknown feature doesn't keep the target of the one before.
    _curCfg = nullptr;
    // The search doesn't stop at a match, so the last of several rows for one feature counts.
    for (const SystemUnlockCfg& row : AllRows<SystemUnlockCfg>())
        if (row.SystemUnlock == feature) _curCfg = &row;
    if (!_curCfg) {
        engine::Log(engine::LogLevel::Error, "该功能未配置在SystemUnlock表中");
        return;
    }
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    View().SetView(*_curCfg);
}

void FuncUnlockPresenter::OnMaskClick() {
    if (const std::optional<Vector2> target = FindTarget())
        Spawn(_openLife, View().AnimShow(*target));
    else
        Close();
}

// FlyToCityBtn is "0;part of the city", "1;city entry" or "2;part of the tab bar".
std::optional<Vector2> FuncUnlockPresenter::FindTarget() const {
    // The city window is required even for a place in the tab bar.
    const auto* city = GetWindow<CityPresenter>();
    if (!_curCfg || !city) return std::nullopt;
    const std::string_view place = _curCfg->FlyToCityBtn;
    const engine::UiObject* part = nullptr;
    if (place.starts_with("0;")) {
        part = city->View().Content()->Child(place.substr(2));
        if (!part)
            engine::Log(engine::LogLevel::Error, "检查systemunlock表 ", _curCfg->SystemUnlock, " FlyToCityBtn 未找到");
    } else if (place.starts_with("1;") && CityEntries::Find(place.substr(2))) {
        // Centres the landed icon on the point: an icon 100 wide lands 50 wide, so its corner goes
        // 25 to the left.
        return city->GetBtnFlyPos(place.substr(2)) - View().IconSize() * (landedScale / 2);
    } else if (const auto* bar = GetWindow<MainTagPresenter>(); bar && place.starts_with("2;")) {
        part = bar->View().GetObjectWithName(place.substr(2));
    }
    if (!part) return std::nullopt;
    return part->ToRoot({1, 1});
}

void FuncUnlockView::OnCreated() { OnLateClick("mask", &FuncUnlockPresenter::OnMaskClick); }

void FuncUnlockView::SetView(const SystemUnlockCfg& row) {
    Part("group/text_func").SetTitle(Text(row.SystemName));
    Part("group/text_about").SetTitle(row.About.empty() ? "" : Text(row.About));
    // The flying copy gets the same picture as the icon in the group, since it takes over when the
    // group is hidden.
    for (const char* icon : {"group/icon", "icon_copy"})
        Part(icon).SetIcon(PathDF::City + (row.Icon.empty() ? "star" : row.Icon));
}

// The queue may open the same window again at once, for the next feature.
void FuncUnlockView::OnOpened() {
    // Undoes what AnimShow has left behind: mask and group hidden, the copy visible.
    Part("mask").SetVisible(true);
    Part("group").SetVisible(true);
    Part("icon_copy").SetVisible(false);
}

Vector2 FuncUnlockView::IconSize() const { return {Part("icon_copy").Width(), Part("icon_copy").Height()}; }

engine::Task<> FuncUnlockView::AnimShow(Vector2 target) {
    constexpr float seconds = 1;
    Part("mask").SetVisible(false);
    Part("group").SetVisible(false);
    engine::UiObject& icon = Part("icon_copy");
    const Vector2 half = IconSize() / 2;
    icon.SetVisible(true);
    // The previous flight left the icon at landedScale.
    icon.SetScale(1);
    icon.SetPosition(Vector2{Content()->Width(), Content()->Height()} / 2 - half);
    TweenScale(icon, landedScale, seconds);
    // The icon shrinks around its centre, so its visible corner ends up right of and below its
    // position. For a width of 100 and a target x of 300, the position becomes 275 and the icon
    // covers 300 to 350.
    TweenPosition(icon, Content()->FromRoot(target) - half * (1 - landedScale), seconds);
    // Delay takes milliseconds; the wait lasts as long as both tweens.
    co_await engine::Delay(seconds * 1000);
    Close();
}

}   // namespace game
