/*
 * Sells the VIP cards and delivers them once they are paid for. Buy sends the card's id as the
 * order's text, and Delivery later finds the card by that text, adds its games and hands out its
 * gift. Delivery is static and works on the saved player data, so it needs no open window. The
 * window itself just shows the number of games left.
 */
#include "features/chess/ChessVipWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/chess/ChessWindow.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "framework/ui/WindowKit.h"
#include "tables/MonthlyCardCfg.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

namespace game {

using engine::UiComponent;

namespace {

// Ties a row of MonthlyCardCfg to the part of the window that sells it.
struct Card {
    int Id;
    const char* Part;
};
constexpr Card cards[] = {{201, "action/btn_week"}, {202, "action/btn_month"}, {203, "action/btn_season"}};

}   // namespace

bool ChessVipPresenter::Delivery(const OrderExtData& extData) {
    for (const Card& card : cards) {
        // The text must equal the decimal id exactly as Buy wrote it, for example "202".
        if (extData.Ext != std::to_string(card.Id)) continue;
        const MonthlyCardCfg& row = GetRow<MonthlyCardCfg>(card.Id);
        PlayerDB& player = GetData<PlayerDB>();
        // The card's Day value is counted in games here and adds to what is left of earlier cards.
        player.ChessVipCount = player.ChessVipCount + row.Day;
        const std::vector<RewardShow> gift = {RewardTools::GetRewardShowById(row.BuyReward[0], row.BuyReward[1])};
        RewardTools::ReceiveCommonItemDict(gift, TAEvents::NewResChangeReason::ChessCardBuyReceive);
        ShowWindow<RewardPopPresenter>(gift);
        return true;
    }
    // The order names none of these cards, and nothing has been changed.
    return false;
}

void ChessVipPresenter::OnClosed() {
    // The chess window shows the VIP state too and may be out of date after a purchase. It may
    // also not be open.
    if (auto* home = GetWindow<ChessPresenter>()) home->RefreshView();
}

void ChessVipPresenter::Buy(int cardId) {
    // Passing this presenter as the listener brings OnPaySuccess back here, which refreshes the
    // count.
    PayTool::Pay(GetRow<MonthlyCardCfg>(cardId).PriceId[1], std::to_string(cardId), *this);
}

void ChessVipPresenter::RefreshView() { View().SetGamesLeft(GetData<PlayerDB>().ChessVipCount); }

void ChessVipView::OnCreated() {
    CloseOnClick("btn_mask");
    CloseOnClick("action/btn_close");
    Part("action/note").SetTitle(Text("CHESS_VIP_NOTE"));
    for (const Card& card : cards) {
        auto& plan = Part<UiComponent>(card.Part);
        CardSaleView::FillPlan(plan, GetRow<MonthlyCardCfg>(card.Id));
        OnClick(plan.Get("btn"), &ChessVipPresenter::Buy, card.Id);
    }
}

void ChessVipView::SetGamesLeft(int games) {
    CardSaleView::FillStatus(Part<UiComponent>("action/status"), games > 0, Text("R7_Chess_19", games));
}

}   // namespace game
