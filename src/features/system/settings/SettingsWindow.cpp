/*
 * Shows the sound switches, the web page rewards and the entry buttons of the settings window, and
 * applies what the player taps. The presenter writes each change to SettingManager or SettingData
 * first and then redraws from there, so the view keeps no state besides its panel pointer. What
 * differs between the two share pages sits in one table, and a SharePage value picks the link, the
 * widgets, the saved fields and the state getter from it.
 */
#include "features/system/settings/SettingsWindow.h"

#include "data/DataManager.h"
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/CommunityData.h"
#include "data/player/PlayerManager.h"
#include "data/player/SettingData.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "features/system/settings/AnnouncementWindow.h"
#include "features/system/settings/FeedbackWindow.h"
#include "features/system/settings/GiftCodeWindow.h"
#include "features/system/settings/SetLanguageWindow.h"
#include "framework/ui/WindowKit.h"
#include "net/HotFixManager.h"
#include "net/sdk/ZKGSDK.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game {

namespace {

using ShareState = SettingManager::ShareState;

// What sets one share page apart from the other. The pointers to members name fields of
// SettingData and a getter of SettingManager, so one function can serve both pages without a
// branch.
struct PageInfo {
    std::string_view LinkKey, Reason, Button, RewardCell;
    Property<std::vector<int>> SettingData::*SharedAt;
    Property<bool> SettingData::*IsRewarded;
    ShareState (SettingManager::*State)() const;
};

const PageInfo& InfoOf(SharePage page) {
    namespace Reason = TAEvents::NewResChangeReason;
    // Indexed by the value of SharePage, so the rows must keep the order of that enum: Social (0)
    // is the Facebook row and Community (1) the Discord row.
    static constexpr PageInfo pages[] = {
        {"FacebookUrl", Reason::ShareFacebookReward, "facebook_btn", "face_reward",
         &SettingData::FirstShareFacebookData, &SettingData::IsGetShareFacebookReward,
         &SettingManager::GetShareFacebookState},
        {"DiscordUrl", Reason::ShareDiscardReward, "discard_btn", "dis_reward", &SettingData::FirstShareDiscardData,
         &SettingData::IsGetShareDiscardReward, &SettingManager::GetShareDiscardState}};
    return pages[size_t(page)];
}

constexpr SharePage sharePages[] = {SharePage::Social, SharePage::Community};

ShareState StateOf(SharePage page) { return (SettingManager::Ins().*InfoOf(page).State)(); }

// The page's value is also its position in the ShareReward entry: Social reads number 0 and
// Community number 1.
int BagOf(SharePage page) { return DataManager::GlobalInt("ShareReward", size_t(page)); }

// Only the first reward of the bag is used for the cell and the pop-up. An empty bag gives a
// default RewardShow, so callers need no check of their own.
RewardShow PreviewReward(SharePage page) {
    const std::vector<RewardShow> rolled = RewardTools::GetRewardsByBagIDNew(BagOf(page));
    return rolled.empty() ? RewardShow() : rolled.front();
}

// Handles what the account center reports. A failure is logged and goes no further. Any other
// event is logged and tracked, but only those in `changes` start an account change, which Detach
// leaves running while this callback returns.
void OnAccountEvent(const AccountCenterCallbackParams& event) {
    constexpr std::string_view changes[] = {"EVENT_SWITCH_APPLE", "EVENT_SWITCH_EMAIL", "EVENT_SWITCH_GOOGLE",
                                            "EVENT_SWITCH_FACEBOOK", "EVENT_DELETE_ACCOUNT"};
    if (event.Status == SDKStatusCode::Failure) {
        engine::Log(engine::LogLevel::Warning, "ZSDK初始化失败", event.Error ? event.Error->Error : "");
        return;
    }
    engine::Log(engine::LogLevel::Log, "接收event: ", event.EventStr);
    Analytics::Track(TAEvents::AccountOperation, TAParams::AccountOperation{event.EventStr});
    if (std::ranges::count(changes, event.EventStr) > 0) Detach(PlayerManager::Ins().ChangeAccount());
}

}   // namespace

// The link is the first cell of the first group in the row's Num. A missing row or an empty group
// gives an empty string instead of a read past the end.
std::string LinkOf(SharePage page) {
    const GlobalCfg* row = DataManager::GlobalCfgs().Get(std::string(InfoOf(page).LinkKey));
    return row && !row->Num.empty() && !row->Num[0].empty() ? std::string(row->Num[0][0]) : "";
}

// The window is redrawn only if GetWindow finds it, while the city button is refreshed in either
// case. Call this after the data has changed, since both read it anew.
void RefreshSettingsRedDots() {
    if (auto* settings = GetWindow<SettingsPresenter>()) settings->RefreshView();
    CityEntries::Refresh("Setting");
}

// Redraws the whole window from the stored state. The click handlers call it after their change
// instead of touching single widgets, so a new switch or dot belongs here.
void SettingsPresenter::RefreshView() {
    const SettingManager& settings = SettingManager::Ins();
    SettingsView& view = View();
    view.SetSwitches(settings.GetEftActive(), settings.GetBgmActive());
    for (const SharePage page : sharePages) view.SetShareView(page, StateOf(page), PreviewReward(page));
    // The dot goes out only when both pages are Rewarded. With Social at Rewarded and Community at
    // Shared it stays on, because a reward is still waiting.
    view.SetRedDot("btn_share", std::ranges::any_of(
                                    sharePages, [](SharePage page) { return StateOf(page) != ShareState::Rewarded; }));
    view.SetRedDot("btn_envelope", !GetData<CommunityData>().HasSendFeedback());
    view.SetRedDot("btn_announcement", settings.GetAnnouncmentBtnReddotState());
    view.SetRedDot("btn_version_preview", settings.GetVersionPreviewBtnReddotState());
    view.SetRedDot("btn_code", settings.GetCodeBtnReddotState());
}

void SettingsPresenter::OnBgmClick() {
    SettingManager::Ins().SetBgmActive(!SettingManager::Ins().GetBgmActive());
    RefreshView();
}

void SettingsPresenter::OnEftClick() {
    SettingManager::Ins().SetEftActive(!SettingManager::Ins().GetEftActive());
    RefreshView();
}

// The tap itself counts as the visit: the time is stored before the browser opens, and nothing
// waits for the player to come back. A later tap writes a newer time over it.
void SettingsPresenter::OnShareClick(SharePage page) {
    GetData<SettingData>().*InfoOf(page).SharedAt = ToDateList(CommonTools::GetUtcTimeStamp());
    const std::string link = LinkOf(page);
    engine::App::OpenUrl(link);
    engine::App::CopyText(link);
    RefreshSettingsRedDots();
}

// The reward cell acts by the page's state: a preview before the visit, the reward after it, and a
// tip once it was taken.
void SettingsPresenter::OnShareRewardClick(SharePage page) {
    switch (StateOf(page)) {
        case ShareState::NotShared:
            PopUpTools::ShowPopUp(PreviewReward(page).Id, false);
            break;
        case ShareState::Shared:
            // Set before RefreshSettingsRedDots, which asks for the states again to redraw the
            // cell and the dots.
            GetData<SettingData>().*InfoOf(page).IsRewarded = true;
            // Unlike the preview, this takes the whole list of the bag and passes the page's
            // reason along with it.
            ShowWindow<RewardPopPresenter>(
                RewardTools::GetRewardsByBagIDNew(BagOf(page), InfoOf(page).Reason, 1, true));
            RefreshSettingsRedDots();
            break;
        case ShareState::Rewarded:
            SimTools::ShowStringTipHud("Common_Get_Rewards");
            break;
    }
}

void SettingsPresenter::OnAccountClick() { ZKGSDK::Ins().ShowAccountCenter(OnAccountEvent); }

void SettingsView::OnCreated() {
    // SetSwitches and SetRedDot reach their buttons through this pointer, so OnCreated must have
    // run before the first RefreshView.
    _panel = &Part<engine::UiComponent>("ActMain/panel");
    CloseOnLateClick("n10");
    CloseOnLateClick("ActMain/btn_close");
    OnLateClick("ActMain/panel/btn_audio", &SettingsPresenter::OnEftClick);
    OnLateClick("ActMain/panel/btn_music", &SettingsPresenter::OnBgmClick);
    OnLateClick("ActMain/panel/btn_lang", [] { ShowWindow<SetLanguagePresenter>(); });
    OnLateClick("ActMain/panel/btn_code", [] { ShowWindow<GiftCodePresenter>(); });
    OnLateClick("ActMain/panel/btn_envelope", [] { ShowWindow<FeedbackPresenter>(); });
    OnLateClick("ActMain/panel/btn_announcement", [] { ShowWindow<AnnouncementPresenter>(); });
    OnLateClick("ActMain/panel/btn_version_preview", [] { ShowWindow<VersionPreviewPresenter>(); });
    OnClick("ActMain/panel/btn_account", &SettingsPresenter::OnAccountClick);
    OnClick("ActMain/panel/btn_share", [this] { OpenSharePanel(); });
    // These three buttons are hidden together while IsNeedSnrw holds. RefreshView still sets their
    // dots, which does no harm on a hidden button.
    for (const char* button : {"btn_code", "btn_envelope", "btn_announcement"})
        _panel->Get(button).SetVisible(!HotFixManager::IsNeedSnrw());

    auto& share = Part<engine::UiComponent>("ShareFriend/action");
    // The share panel is a part of this window, so closing it only hides it and the settings stay
    // open.
    OnClick(share.Get("btn_close"), [this] { Part("ShareFriend").SetVisible(false); });
    for (const SharePage page : sharePages)
        OnClick(share.Get(InfoOf(page).Button), &SettingsPresenter::OnShareClick, page);

    // Without a UID the text is cleared, so that no bare "UID:" prefix is left.
    Part("ActMain/text_uid").SetTitle(ZaveDedi::UID().empty() ? "" : "UID:" + ZaveDedi::UID());
    Part("ActMain/text_version")
        .SetTitle(Text("setting_version_info") + engine::Device::ApplicationVersion() + "-" +
                  std::to_string(HotFixManager::HotFixVersion()));
}

void SettingsView::SetSwitches(bool isAudioOn, bool isMusicOn) {
    // Page 0 of "select" is the look for on and page 1 the one for off, hence the negation:
    // isAudioOn = true gives index 0.
    _panel->Get<engine::UiComponent>("btn_audio").GetController("select").SetIndex(!isAudioOn);
    _panel->Get<engine::UiComponent>("btn_music").GetController("select").SetIndex(!isMusicOn);
}

void SettingsView::SetRedDot(std::string_view button, bool isRed) {
    _panel->Get<engine::UiComponent>(button).GetController("status").SetIndex(isRed);
}

// Moves the hint along with the state: NotShared marks the page's button, Shared marks the reward
// cell, and Rewarded covers the cell with its mask. The reward comes by value, so the flags are
// set on a copy.
void SettingsView::SetShareView(SharePage page, ShareState state, RewardShow reward) {
    auto& share = Part<engine::UiComponent>("ShareFriend/action");
    share.Get<engine::UiComponent>(InfoOf(page).Button)
        .GetController("reddot")
        .SetIndex(state == ShareState::NotShared);
    reward.ShowMask = state == ShareState::Rewarded;
    reward.RedDot = state == ShareState::Shared;
    auto& cell = share.Get<engine::UiComponent>(InfoOf(page).RewardCell);
    RewardTools::SetRewardLabel(cell, reward, false);
    OnClick(cell, &SettingsPresenter::OnShareRewardClick, page);
}

// Refreshes before the panel becomes visible, so the player doesn't see states from an earlier
// refresh.
void SettingsView::OpenSharePanel() {
    Presenter().RefreshView();
    auto& share = Part<engine::UiComponent>("ShareFriend");
    share.SetVisible(true);
    share.GetTransition("open").Play();
}

}   // namespace game
