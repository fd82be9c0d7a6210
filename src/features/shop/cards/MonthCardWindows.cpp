#include "features/shop/cards/MonthCardWindows.h"

#include "battle/core/BattleHooks.h"
#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/items/ItemEffects.h"
#include "data/items/SimDataManager.h"
#include "framework/define/GameConfig.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "tables/MonthlyCardCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>

namespace game {

using engine::UiComponent;
using Duration = MonthCardDurationType;

namespace {

struct Plan {
    Duration Length;
    const char* Part;
};
constexpr Plan plans[] = {{Duration::Week, "action/btn_week"},
                          {Duration::Month, "action/btn_month"},
                          {Duration::Season, "action/btn_season"}};

// Its PriceId is [unused, item, count].
const MonthlyCardCfg& ExchangeCard() { return GetRow<MonthlyCardCfg>(100); }

std::string IconOf(int itemId) { return PathDF::Common + GetRow<ItemsCfg>(itemId).Icon; }

// Without the card, the city has a button that offers it. With the card, a small icon opens its window.
template <class Window>
void RegisterCard(MonthCardType type, PlayerSystemUnlock system, int forPart, ECityListType markPlace,
                  EnterGamePopView popUpPlace) {
    UIManager::Register<Window>();
    PayTool::RegisterDelivery(forPart,
                              [type](const OrderExtData& ext) { return CardSalePresenter::Delivery(type, ext); });

    const std::string name(engine::NameOf(system));
    const auto open = [](engine::Args) { ShowWindow<Window>(); };
    const auto isOffered = [=] {
        return SystemUnlockManager::Ins().CheckSystemCanShow(system) && !MonthCardTool::IsMonthCardValid(type);
    };
    // The deadline itself is the card's last second.
    const auto secondsLeft = [type] { return MonthCardTool::GetDeadline(type) - CommonTools::GetUtcTimeStamp() + 1; };
    CityEntries::Register({.Id = name, .List = ECityListType::Left, .Open = open, .IsShown = isOffered});
    CityEntries::Register({.Id = name + "Mark",
                           .List = markPlace,
                           .Open = open,
                           .RemainSeconds = secondsLeft,
                           .OnExpired = [name] { CityEntries::Refresh(name); },
                           .ShowsTime = false});
    FuncPushManager::Register(
        {.Window = name, .PopViewType = popUpPlace, .PushType = EPushType::OnceEver, .Id = name, .CheckFunc = [system] {
             return SystemUnlockManager::Ins().CheckSystemUnlock(system);
         }});
}

}   // namespace

bool CardSalePresenter::Delivery(MonthCardType type, const OrderExtData& extData) {
    for (const Plan& plan : plans) {
        if (extData.Ext != std::to_string(int(plan.Length))) continue;
        RewardPopPresenter::Show(MonthCardTool::AddMonthCard(type, plan.Length));
        return true;
    }
    return false;
}

void CardSalePresenter::Buy(Duration duration) {
    PayTool::Pay(MonthCardTool::GetCardCfg(Type, duration).PriceId[1], std::to_string(int(duration)), *this);
}

void CardSaleView::FillPlan(UiComponent& plan, const MonthlyCardCfg& card) {
    plan.Get("text_class").SetTitle(Text(card.TitleKey));
    plan.Get("loader_gift").SetIcon(IconOf(card.BuyReward[0]));
    plan.Get("text_info").SetTitle(fmt::format("+{}", card.BuyReward[1]));
    plan.Get("btn").SetTitle(PayTool::PriceText(card.PriceId[1]));
}

void CardSaleView::FillStatus(UiComponent& status, bool isActive, std::string_view whatIsLeft) {
    status.GetController("state").SetIndex(isActive);
    status.Get("text_active").SetTitle(Text(isActive ? "R7_Vip_Tip2" : "R7_Vip_Tip1"));
    status.Get("text_countdown").SetTitle(whatIsLeft);
}

void CardSaleView::OnCreated() {
    CloseOnClick("btn_mask");
    CloseOnClick("action/btn_close");
    for (const Plan& plan : plans) {
        auto& label = Part<UiComponent>(plan.Part);
        FillPlan(label, MonthCardTool::GetCardCfg(Presenter().Type, plan.Length));
        OnClick(label.Get("btn"), &CardSalePresenter::Buy, plan.Length);
    }
}

void CardSaleView::SetExchangeRedPoint(bool isShown) {
    Part<UiComponent>("action").GetController("red_point").SetIndex(isShown);
}

void CardSaleView::RefreshState() {
    const int64_t deadline = MonthCardTool::GetDeadline(Presenter().Type);
    const int64_t seconds = std::max<int64_t>(0, deadline - CommonTools::GetUtcTimeStamp());
    if (std::exchange(_shownSeconds, seconds) == seconds) return;
    const bool isForever = deadline == MonthCardTool::ForeverDeadline;
    FillStatus(Part<UiComponent>("action/status"), seconds > 0,
               isForever ? Text("VIP_btn_03") : CommonTools::GetRemainFormatTime(seconds));
}

void MonthCardView::OnCreated() {
    CardSaleView::OnCreated();
    const std::vector<RewardShow> daily = RewardTools::CommonItemDict2RewardShowList(MonthCardTool::GetDayRewards(1));
    for (size_t i = 0; i < std::min<size_t>(daily.size(), 2); ++i) {
        engine::UiObject& line = Part(fmt::format("action/effect_{}", i + 1));
        line.SetTitle(fmt::format("{} x{}", daily[i].Name, daily[i].Number));
        line.SetIcon(daily[i].Icon);
    }
}

void AdMonthCardView::OnCreated() {
    CardSaleView::OnCreated();
    const int percent = DataManager::GlobalInt("WinTrophyBonus", 1) / 100;
    Part("action/effect_2").SetTitle(Text("R7_AD_Vip_SP_Effect_2", percent, DataManager::GlobalInt("WinTrophyBonus")));
    Part("action/effect_3").SetTitle(Text("R7_AD_Vip_SP_Effect_3", DataManager::GlobalInt("LoseTrophyProtect")));
}

void MonthCardExchangePresenter::Open() {
    View().SetPrice(ExchangeCard().PriceId[1], ExchangeCard().PriceId[2], ExchangeCard().Day);
}

void MonthCardExchangePresenter::Exchange() {
    const MonthlyCardCfg& card = ExchangeCard();
    if (!SimDataManager::Ins().TrySpend(card.PriceId[1], card.PriceId[2],
                                        TAEvents::NewResChangeReason::MonthCardExchangeConsume)) {
        SimTools::ShowStringTipHud("Tips_item_error_1");
        PopUpTools::CheckResLackPop(card.PriceId[1], card.PriceId[2]);
        return;
    }
    const RewardMap rewards = MonthCardTool::ExchangeDiamondCard(card.Day);
    if (!rewards.empty()) RewardPopPresenter::Show(rewards);
    Close();
}

void MonthCardExchangeView::OnCreated() {
    CloseOnClick("btn_mask");
    CloseOnClick("act/btn_close");
    OnClick("act/btn_receive", &MonthCardExchangePresenter::Exchange);
}

void MonthCardExchangeView::SetPrice(int itemId, int need, int days) {
    const int held = SimDataManager::Ins().GetResItemNum(itemId);
    Part("act/title_content").SetTitle(Text("VIP_exchange_02", need, days));
    Part("act/lab_price").SetIcon(IconOf(itemId));
    Part("act/lab_price").SetTitle(held < need ? fmt::format("[color=#db0000]{}[/color]", need) : std::to_string(need));
    Part("res").SetIcon(IconOf(itemId));
    Part("res").SetTitle(CommonTools::FormatNum(held));
}

void MonthCardRewardPresenter::Open(int days) {
    _days = days;
    View().SetRewards(days, MonthCardTool::GetDayRewards(days));
}

void MonthCardRewardPresenter::Receive() {
    MonthCardTool::ReceiveDayRewards(_days);
    SoundManager::Ins().PlayEft(SoundNameDefine::GetCoins);
    Close();
}

void MonthCardRewardView::SetRewards(int days, const RewardMap& rewards) {
    Part("act/title_content").SetTitle(Text("VIP_day_reward_02", days));
    RewardList::Fill(Part<engine::List>("act/list_reward"), rewards);
}

void RegisterMonthCards() {
    namespace Seller = GameConfig::Purchase::Type;
    RegisterCard<MonthCardPresenter>(MonthCardType::Diamond, PlayerSystemUnlock::MonthCard, Seller::MonthCard,
                                     ECityListType::Vip, EnterGamePopView::MonthCard);
    RegisterCard<AdMonthCardPresenter>(MonthCardType::AD, PlayerSystemUnlock::AdMonthCard, Seller::ADMonthCard,
                                       ECityListType::NoAd, EnterGamePopView::AdMonthCard);
    UIManager::Register<MonthCardExchangePresenter>();
    UIManager::Register<MonthCardRewardPresenter>();
    FuncPushManager::Register({.Window = "MonthCardReward",
                               .PopViewType = EnterGamePopView::MonthCardReward,
                               .CheckFunc = [] { return MonthCardTool::CheckMonthCardCanReceive() > 0; },
                               .GetArgsFunc = [] { return engine::Args{MonthCardTool::CheckMonthCardCanReceive()}; }});

    TimeManager::Ins().AddStep(DailyStep::Gifts, [](const NewDay&) { MonthCardTool::CorrectDates(); });
    ItemEffects::Ins().Item2MonthCard = MonthCardTool::Item2MonthCard;
    battle::BattleHooks::Ins().TakeExtraCupGrant = MonthCardTool::TakeExtraCup;
    battle::BattleHooks::Ins().TakeFailedCupProtection = MonthCardTool::TakeFailedCupProtect;
}

}   // namespace game
