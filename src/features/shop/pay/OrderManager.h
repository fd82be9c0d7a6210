#pragma once

#include "framework/manager/BaseManager.h"

#include <string>

namespace game {

struct PaidOrder;
struct PlayerPayLevelCfg;

// Keeps a record of every purchase for real money, and the player's pay level, which decides what he is offered. Orders
// that this player's data doesn't know are ignored.
class OrderManager final : public BaseManager<OrderManager> {
public:
    void Init() override { RefreshPayLevel(); }
    void EnterScene(BaseScene*) override { RefreshPayLevel(); }

    std::string CreateOrder(int moneyTemplateCfgId);   // returns its id
    // Returns whether this is news: an order that is kept is reported at every start.
    bool OnOrderSuccess(const PaidOrder& paid);
    void OnOrderFailure(const std::string& orderId);
    void OnOrderPending(const std::string& orderId);

    // Returns null while the player has no level.
    const PlayerPayLevelCfg* GetCurrentPayLevelCfg() const;

private:
    void RefreshPayLevel();
};

}   // namespace game
