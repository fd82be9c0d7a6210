#include "features/system/settings/GiftCodeWindow.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/crypto/Digest.h"
#include "engine/ui/KeyTaps.h"
#include "engine/ui/control/TextInput.h"
#include "features/system/mail/MailWindow.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/ui/WindowKit.h"
#include "framework/window/WaittingWindow.h"
#include "net/GiftCodeService.h"
#include "net/ServiceErrors.h"
#include "net/ServiceManager.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/ShowReward.h"

#include <algorithm>

namespace game {

namespace {

constexpr int codeUsed = 70001;

std::string RefusalText(int error) {
    if (error == codeUsed) return Text("settingname_08_04");
    if (error == 4005 || (error >= 70002 && error <= 70006))
        return engine::Format("[{0}]{1}", error, Text("settingname_08_05"));
    return engine::Format("Error{0}", error);
}

// The player record lists the redeemed codes as numbers.
int IdOf(const std::string& code) { return int(std::stoul(engine::Md5(code).substr(0, 8), nullptr, 16)); }

// The server repeats its answer to a code, in case it was lost. So the game must remember which codes it has granted.
void Grant(const std::string& code, const std::vector<Mail::Item>& items) {
    auto& redeemed = GetData<PlayerDB>().GetCodeIds;
    if (std::ranges::count(redeemed.Get(), IdOf(code)) > 0) throw ServerException(codeUsed, "the code was used");
    if (!CanTake(items)) return;
    redeemed.Edit().push_back(IdOf(code));
    SimTools::ShowReward({.RewardDic = SumItems(items), .IsMerge = true},
                         TAEvents::NewResChangeReason::GiftCodeReceive);
    LocalDataManager::Ins().CheckSave();
    SimTools::ShowStringTipHud("settingname_08_03");
    Analytics::Track(TAEvents::GiftCode, TAParams::GiftCode{code});
    HideWindow<GiftCodePresenter>();
}

// Not a task of the window: once the code is used up, the items must be granted even if the window is gone.
engine::Task<> Redeem(std::string code) {
    ShowWindow<WaittingPresenter>();
    try {
        const std::vector<Mail::Item> items =
            co_await ServiceManager::Ins().GetService<GiftCodeService>()->Verify(code);
        Grant(code, items);
    } catch (const ServerException& refusal) {
        SimTools::ShowStringTipHud(Tip{.Content = RefusalText(refusal.ErrorCode)});
    } catch (const std::exception&) {
        SimTools::ShowStringTipHud("NETWORK_PROMPT_NET_ERROR");
    }
    HideWindow<WaittingPresenter>();
}

}   // namespace

void GiftCodePresenter::OnSubmitClick(const std::string& code) {
    if (code.empty())
        SimTools::ShowStringTipHud("settingname_08_05");
    else
        Detach(Redeem(code));
}

void GiftCodePresenter::OnDiscardClick() {
    engine::App::OpenUrl(LinkOf(SharePage::Community));
    GetData<PlayerDB>().IsCodeDiscardClick = true;
    RefreshSettingsRedDots();
    RefreshDiscardBtn();
}

void GiftCodePresenter::RefreshDiscardBtn() { View().SetDiscardRed(SettingManager::Ins().GetCodeBtnReddotState()); }

void GiftCodeView::OnCreated() {
    CloseOnClick("action/btn_close");
    OnClick("action/btn_submit",
            [this] { Presenter().OnSubmitClick(Part<engine::TextInput>("action/text_input").Text()); });
    engine::TapOnEnter(Part<engine::TextInput>("action/text_input"), Part("action/btn_submit"));
    OnClick("action/btn_discard", &GiftCodePresenter::OnDiscardClick);
}

void GiftCodeView::OnOpened() { Part("action/text_input").SetTitle(""); }

void GiftCodeView::SetDiscardRed(bool isRed) {
    Part<engine::UiComponent>("action/btn_discard").GetController("isRed").SetIndex(isRed);
}

}   // namespace game
