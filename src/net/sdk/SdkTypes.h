#pragma once

#include "engine/core/value/Record.h"

#include <optional>
#include <string>

// The types exchanged between the game and the publisher's SDKs.
namespace game {

enum class SDKStatusCode { Success, Failure, Close };

struct SDKError {
    static constexpr int OnPending = -10001;   // the store has not decided yet

    int Code = 0;
    std::string Error;
};

struct LoginAnswer {
    std::string Uid = {}, Token = {};
    bool IsNew = false;   // the account was just made
    std::optional<SDKError> Error = {};
};

// A purchase that was paid. Its ids are those of the kit, of the game and of the store.
struct PaidOrder {
    double Price = 0;
    std::string Currency, SDKOrderId, CPOrderId, GOrderId;
    int Environment = 0;
    std::string ExtData;   // as the game gave it
};
RECORD(PaidOrder, Price, Currency, SDKOrderId, CPOrderId, GOrderId, Environment, ExtData)

using ReplenishmentCallbackParams = PaidOrder;

// The answer to a purchase. Without success only the game's order id and the error count.
struct PayCallbackParams : PaidOrder {
    SDKStatusCode Status = SDKStatusCode::Success;
    std::optional<SDKError> Error = {};
};

struct AccountCenterCallbackParams {
    SDKStatusCode Status = SDKStatusCode::Success;
    std::string EventStr = {};
    std::optional<SDKError> Error = {};
};

// Sent with a purchase and returned with it: the good's id, and a string from the feature that sells it.
struct OrderExtData {
    int FuncId = 0;   // the row of MoneyTemplateCfg
    std::string Ext;
};
RECORD(OrderExtData, FuncId, Ext)

}   // namespace game
