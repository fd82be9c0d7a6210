#pragma once

#include "engine/core/event/Hooks.h"
#include "engine/core/value/Enum.h"
#include "framework/define/SystemDefine.h"

#include <cstdint>
#include <functional>

namespace game {

ENUM(FundLevel, FundFree, FundBase, FundPremium)

// The player's purchases among the shop's longer offers, and what can be claimed from them today.
//
// Part of PlayerManager.
class PlayerOffers {
public:
    // Funds pay for passed levels: each row of a type has a reward for each FundLevel.
    bool CheckFundBuy(int type, int level) const;
    void BuyFund(int type, int level);
    void ReceiveFundReward(int type, int passLv, int level);   // passLv: the id of the row
    bool CheckReceiveReward(int type) const;                   // whether there is one to take
    BtnState CheckFundBtnState(int type) const;                // locked until the type before is passed
    int GetOpenFundViewType() const;                           // the one to show first

    // A first-recharge pack pays on the day of its purchase and on the two days after it: 0, 1 and 2.
    void BuyFirstRecharge(int id);
    void ReceiveFirstReward(int id, int day);
    bool CheckReceiveFirstReward(int id, int day) const;   // true: there is nothing to take
    bool CheckFirstRechargeReceive(int id = 1) const;      // true: there is something to take
    bool CheckShowFirstCharge() const;                     // until pack 1 is bought and no day is left
    void ResetFirstShowTime();

    bool CheckPotatoGiftShow() const;   // whether the special gift pack is still for sale

    // The seven-day activity runs from the player's first day or from now.
    void SetSevenUnlockTime(bool isNow);
    int64_t GetSevenTime();   // seconds since then, or since the first day while the activity is locked
    void ResetSevenActivityShowTime();
    engine::HookList SevenDayStarted;
};

}   // namespace game
