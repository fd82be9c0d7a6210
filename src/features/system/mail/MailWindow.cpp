#include "features/system/mail/MailWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/save/LocalDataManager.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/system/mail/MailManager.h"
#include "framework/define/PathDF.h"
#include "framework/table/Rows.h"
#include "framework/ui/WindowKit.h"
#include "framework/window/WaittingWindow.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>

namespace game {

namespace {

bool IsKnown(int itemId) {
    return FindRow<ItemsCfg>(itemId) || FindRow<HeroCfg>(itemId) || FindRow<RankBoxCfg>(itemId);
}

// Not a task of the window: once the server has accepted the claim, the items must be granted even if the window is
// gone.
engine::Task<> Claim(Mail mail) {
    if (!CanTake(mail.items)) co_return;
    ShowWindow<WaittingPresenter>();
    const std::optional<MailStatus> result = co_await MailManager::Ins().AwardMail(mail.unique_id);
    HideWindow<WaittingPresenter>();
    if (!result) {
        SimTools::ShowStringTipHud("NETWORK_PROMPT_NET_ERROR");
        co_return;
    }
    if (result->status) {
        SimTools::ShowReward({.RewardDic = SumItems(mail.items), .IsMerge = true},
                             TAEvents::NewResChangeReason::MailReceive);
        LocalDataManager::Ins().CheckSave();
        HideWindow<MailPresenter>();
    } else {
        SimTools::ShowStringTipHud(Tip{.Content = "SERVER ERROR: " + std::to_string(result->fail_reason)});
    }
    co_await MailManager::Ins().RefreshMailList();
}

}   // namespace

RewardMap SumItems(const std::vector<Mail::Item>& items) {
    RewardMap sums;
    for (const Mail::Item& item : items) AddIntDic(sums, item.item_id, item.item_num);
    return sums;
}

bool CanTake(const std::vector<Mail::Item>& items) {
    if (std::ranges::all_of(items, IsKnown, &Mail::Item::item_id))
        return TreasureChestManager::Ins().HasRoomFor(SumItems(items));
    SimTools::ShowStringTipHud("GAME_RELOGIN_EXIT");
    return false;
}

void MailPresenter::Open(const Mail& mail) {
    _mail = mail;
    std::vector<RewardShow> rewards = RewardTools::CommonItemDict2RewardShowList(SumItems(mail.items));
    for (RewardShow& reward : rewards) {
        reward.ShowMask = mail.status == Mail::Taken;
        if (IsKnown(reward.Id)) continue;
        reward.Icon = PathDF::Common + "icon_gift";
        reward.Quality = 1;
    }
    View().ShowMail(mail, rewards);
}

void MailPresenter::ReceiveReward() { Detach(Claim(_mail)); }

void MailView::OnCreated() {
    CloseOnClick("ActMain/btn_close");
    CloseOnClick("ActMain/btn_sure");
    OnClick("ActMain/btn_receive", &MailPresenter::ReceiveReward);
}

void MailView::ShowMail(const Mail& mail, const std::vector<RewardShow>& rewards) {
    auto& panel = Part<engine::UiComponent>("ActMain");
    panel.GetController("show_reward").SetIndex(!rewards.empty());
    panel.GetController("button_state").SetIndex(!MailManager::HasItemsToTake(mail));
    panel.Get("title_top").SetTitle(mail.cap);
    panel.Get("content").SetTitle(mail.txt);
    RewardList::Fill(panel.Get<engine::List>("list_reward"), rewards, false);

    constexpr float leastHeight = 760;
    CommonTools::FitPanelToText(panel, panel.Get("content"), panel.Get("content/title"), leastHeight);
}

}   // namespace game
