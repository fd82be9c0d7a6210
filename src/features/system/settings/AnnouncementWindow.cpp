#include "features/system/settings/AnnouncementWindow.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/AppVersion.h"
#include "data/save/LocalDataManager.h"
#include "data/save/SaveParams.h"
#include "engine/core/task/Wait.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/UiPlaces.h"

namespace game {

namespace {

enum RewardState { Unread, Claimable, Claimed };   // the pages of "reward_state"

bool IsAnnouncement(NoticeKind kind) { return kind == NoticeKind::Announcement; }

std::string CurrentVersion() { return GetVersion(SaveParams::Ins().AppVer); }

bool CanReceive(NoticeKind kind) {
    PlayerManager& player = PlayerManager::Ins();
    return IsAnnouncement(kind) ? player.CanReceiveAnnouncementReward() : player.CanReceiveVersionPreviewReward();
}

// There is no announcement reward for the version with which the player began.
RewardMap RewardsOf(NoticeKind kind) {
    if (IsAnnouncement(kind) && GetData<PlayerDB>().NewPlayerVersion.Get() == CurrentVersion()) return {};
    // The names of the two rows look swapped, but are right.
    const std::string_view key = IsAnnouncement(kind) ? "VersionPreviewRewards" : "VersionUpdateRewards";
    RewardMap rewards;
    for (size_t line = 0;; ++line) {
        const std::vector<int> reward = DataManager::GlobalInts(key, line);
        if (reward.size() < 2) return rewards;
        rewards[reward[0]] += reward[1];
    }
}

}   // namespace

void NoticeView::SetUIConfig() {
    SetConfig(IsAnnouncement(_kind) ? "AnnouncementWin" : "VersionPreviewWin", UILayer::GMWin, CacheTime::Once);
}

void NoticeView::OnCreated() {
    for (const char* button : {"btn_mask", "ActMain/btn_close"}) CloseOnLateClick(button);
    BindClick(Part("ActMain/btn_receive"), [this] { Claim(); });
    Part("ActMain/com_text").On(engine::UiEvents::Scroll, [this] { CheckRead(); });

    const bool isNews = IsAnnouncement(_kind);
    Part("ActMain/text_announcement").SetTitle(Text(isNews ? "Notice_tips" : "settingname_10"));
    Part("ActMain/text_reward_title").SetTitle(Text(isNews ? "Notice_reward1" : "settingname_10_Reward"));
    Part("ActMain/com_text/text_des")
        .SetTitle(isNews ? Text("Notice_text_Google") : Text("settingname_10_Google") + Text("settingname_10_Text"));
}

void NoticeView::OnOpened() {
    Part<engine::UiComponent>("ActMain/com_text").Scroll()->SetY(0);
    _isRead = false;
    Refresh();
    constexpr float leastHeight = 860, mostHeight = 1340;
    CommonTools::FitPanelToText(Part("ActMain"), Part("ActMain/com_text"), Part("ActMain/com_text/text_des"),
                                leastHeight, mostHeight);
    Spawn(_openLife, CheckReadAfterLayout());
}

// A text that fits counts as read.
engine::Task<> NoticeView::CheckReadAfterLayout() {
    co_await engine::NextFrame();
    CheckRead();
}

void NoticeView::CheckRead() {
    if (_isRead || !Part<engine::UiComponent>("ActMain/com_text").Scroll()->IsAtBottom()) return;
    _isRead = true;
    Refresh();
}

void NoticeView::Refresh() {
    const RewardState state = !CanReceive(_kind) ? Claimed : _isRead ? Claimable : Unread;   // records a new player
    std::vector<RewardShow> rewards = RewardTools::CommonItemDict2RewardShowList(RewardsOf(_kind));
    for (RewardShow& reward : rewards) reward.ShowMask = state == Claimed;

    auto& panel = Part<engine::UiComponent>("ActMain");
    panel.GetController("reward").SetIndex(!rewards.empty());
    panel.GetController("reward_state").SetIndex(state);
    RewardList::Fill(panel.Get<engine::List>("list_reward"), rewards, false);
}

void NoticeView::Claim() {
    namespace Reason = TAEvents::NewResChangeReason;
    if (!CanReceive(_kind)) return;
    PlayerDB& player = GetData<PlayerDB>();
    (IsAnnouncement(_kind) ? player.AnnouncementRewardVersion : player.VersionPreviewRewardVersion) = CurrentVersion();
    SimTools::ShowReward({.RewardDic = RewardsOf(_kind), .IsMerge = true},
                         IsAnnouncement(_kind) ? Reason::AnnouncementReceive : Reason::VersionPreviewReceive);
    RefreshSettingsRedDots();
    Close();   // it covers every reward
}

}   // namespace game
