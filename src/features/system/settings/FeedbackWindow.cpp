#include "features/system/settings/FeedbackWindow.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/CommunityData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/text/Utf8.h"
#include "engine/ui/KeyTaps.h"
#include "engine/ui/control/TextInput.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/settings/BuildSettings.h"
#include "framework/ui/WindowKit.h"
#include "framework/window/WaittingWindow.h"
#include "net/FeedbackService.h"
#include "net/ServiceManager.h"
#include "ui_common/dialogs/Tips.h"

namespace game {

namespace {

constexpr int rewardDiamonds = GameConfig::Community::FeedbackAward, shortestMessage = 15, starCount = 5;

void PayFirstFeedback(engine::Vector2 position) {
    auto& community = GetData<CommunityData>();
    if (community.HasSendFeedback()) return;
    SimDataManager::Ins().ChangeResItemNum(GameConfig::ItemId::Diamond, rewardDiamonds,
                                           TAEvents::NewResChangeReason::FeedbackReward,
                                           {.FlyFrom = position, .IsShowSeniorReward = true});
    community.SetSendFeedback();
    RefreshSettingsRedDots();
}

engine::Task<> SendFeedback(std::string des, std::string email, int star, engine::Vector2 position) {
    ShowWindow<WaittingPresenter>();
    try {
        co_await ServiceManager::Ins().GetService<FeedbackService>()->Report(des, email);
        PayFirstFeedback(position);
        Analytics::Track(TAEvents::ConnectUs, TAParams::ConnetUs{des, email});
        Analytics::Track(TAEvents::ScoreType, TAParams::ScoreType{star});
        if (auto* window = GetWindow<FeedbackPresenter>()) {
            window->View().SetAwardLab(false);
            window->View().ResetDesText();
        }
        SimTools::ShowStringTipHud("connect_us_7");
    } catch (const std::exception&) {
        SimTools::ShowStringTipHud("Tips_network_error_1");
    }
    HideWindow<WaittingPresenter>();
}

}   // namespace

void FeedbackPresenter::OnOpened() {
    StarClick(0);
    View().Part("action/title_mailbox").SetTitle("");
    View().ResetDesText();
    View().SetAwardLab(!GetData<CommunityData>().HasSendFeedback());
}

void FeedbackPresenter::StarClick(int star) {
    _star = star;
    View().SetStars(star);
}

void FeedbackPresenter::Submit(const std::string& des, const std::string& email, engine::Vector2 position) {
    if (!des.empty() && des == BuildSettings::OfThisBuild().Get("R7_DEBUG_CODE")) {
        CommonConfig::Ins().IsDebug = true;
        engine::Log(engine::LogLevel::Log, "Start Debug...");
    } else if (_star == 0) {
        SimTools::ShowStringTipHud("MailBoxscoretips");
    } else if (engine::Utf16Length(des) < shortestMessage) {
        SimTools::ShowStringTipHud("connect_us_6");
    } else {
        Detach(SendFeedback(des, email, _star, position));
    }
}

void FeedbackView::OnCreated() {
    CloseOnClick("action/btn_close");
    for (int star = 1; star <= starCount; ++star) OnClick(Star(star), &FeedbackPresenter::StarClick, star);
    Part("action/lab_award").SetTitle(std::to_string(rewardDiamonds));
    OnClick("action/btn_submit", [this] {
        Presenter().Submit(Part<engine::TextInput>("action/title_feedback").Text(),
                           Part<engine::TextInput>("action/title_mailbox").Text(), Part("action/lab_award").ToRoot());
    });
    auto& address = Part<engine::TextInput>("action/title_mailbox");
    engine::TapOnEnter(address, Part("action/btn_submit"));
    // Enter after the message leads there, so that nobody sends half of it.
    Part("action/title_feedback").On(engine::UiEvents::Submit, [&address] { address.Focus(); });
}

void FeedbackView::SetStars(int count) {
    for (int star = 1; star <= starCount; ++star)
        Star(star).SetIcon(PathDF::Common + (star <= count ? "star" : "star_empty"));
}

void FeedbackView::SetAwardLab(bool isShown) { Part("action/lab_award").SetVisible(isShown); }

void FeedbackView::ResetDesText() { Part<engine::TextInput>("action/title_feedback").SetText(""); }

engine::UiObject& FeedbackView::Star(int number) const { return Part("action/loader_star" + std::to_string(number)); }

}   // namespace game
