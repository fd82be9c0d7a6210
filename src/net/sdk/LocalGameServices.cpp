#include "net/sdk/LocalGameServices.h"

#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Post.h"
#include "engine/json/Json.h"
#include "engine/json/JsonWriter.h"
#include "engine/math/Random.h"
#include "framework/ZaveDedi.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/language/Text.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "net/NetHooks.h"
#include "net/sdk/KitPayWindow.h"
#include "tables/MoneyTemplateCfg.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr std::string_view ordersKey = "KIT_ORDERS", accountKey = "KIT_ACCOUNT";

std::string PlayerOfThisMachine() {
    const std::string player = engine::Device::Player();
    return engine::DevicePreferences().GetText(PlayerPrefsDefine::GAME_SETTING_USERID, player.empty() ? "abc" : player);
}

// In US dollars, and in whole cents.
double PriceOf(const std::string& productId) {
    for (const MoneyTemplateCfg& good : TableManager::Ins().GetTable<MoneyTemplateCfg>())
        if (good.GoogleID == productId) return std::round(100 * double(good.Price)) / 100;
    return 0;
}

}   // namespace

LocalGameServices::Moods& LocalGameServices::Behaviour() {
    static engine::PerRun<Moods> moods;
    return *moods;
}

LocalGameServices::LocalGameServices() {
    const std::string stored = engine::DevicePreferences().GetText(ordersKey, "[]");
    _unfinished = engine::FromJsonText<std::vector<PaidOrder>>(stored).value_or(std::vector<PaidOrder>());
}

void LocalGameServices::InitSDK(std::string, engine::Callback<void(std::optional<SDKError>)> answer) {
    const Mood mood = Behaviour().Init;
    if (mood == Mood::StaySilent) return;
    engine::Post([answer = std::move(answer), mood] {
        answer(mood == Mood::Fail ? std::optional(SDKError{1, "the kit could not start"}) : std::nullopt);
    });
}

void LocalGameServices::Login(engine::Callback<void(LoginAnswer)> answer) {
    const Mood mood = Behaviour().Login;
    if (mood == Mood::StaySilent) return;
    engine::Post([answer = std::move(answer), mood] {
        if (mood == Mood::Fail) return answer({.Error = SDKError{2, "nobody could be logged in"}});
        engine::Preferences& preferences = engine::DevicePreferences();
        const std::string player = PlayerOfThisMachine();
        const bool isNew = preferences.GetText(accountKey) != player;
        preferences.Set(accountKey, player);
        answer({.Uid = player, .Token = engine::NewGuid(), .IsNew = isNew});
    });
}

void LocalGameServices::ShowAccountCenter(engine::Callback<void(AccountCenterCallbackParams)> event) {
    engine::Post([event = std::move(event)] {
        if (Behaviour().AccountEvents.empty()) NetHooks::Ins().ShowTip("KIT_ACCOUNT_SIGNED_IN");
        for (const std::string& done : Behaviour().AccountEvents) event({.EventStr = done});
        event({.Status = SDKStatusCode::Close});
    });
}

void LocalGameServices::GetDeviceId(engine::Callback<void(std::string)> answer) {
    engine::Post([answer = std::move(answer)] {
        answer(engine::DevicePreferences().GetText(PlayerPrefsDefine::GAME_SETTING_DEVID, "lcs956"));
    });
}

void LocalGameServices::Pay(Purchase purchase, engine::Callback<void(PayCallbackParams)> answer) {
    Mood mood = Behaviour().Pay;
    if (mood == Mood::StaySilent) return;
    // The store handles one purchase at a time.
    if (mood == Mood::Ask && GetWindow<KitPayPresenter>()) mood = Mood::Fail;
    if (mood != Mood::Ask)
        return engine::Post([this, purchase, mood, answer = std::move(answer)] { Settle(purchase, mood, answer); });
    const engine::Callback<void(Mood)> decide = [this, purchase, answer = std::move(answer)](Mood chosen) {
        engine::Post([this, purchase, answer, chosen] { Settle(purchase, chosen, answer); });
    };
    ShowWindow<KitPayPresenter>(Text(purchase.ProductId), PriceOf(purchase.ProductId), decide);
}

void LocalGameServices::Settle(const Purchase& purchase, Mood mood,
                               const engine::Callback<void(PayCallbackParams)>& answer) {
    PayCallbackParams result;
    result.CPOrderId = purchase.CPOrderId;
    if (mood == Mood::Succeed || mood == Mood::PayLater) {
        result.Price = PriceOf(purchase.ProductId);
        result.Currency = "USD";
        result.SDKOrderId = "kit-" + engine::NewGuid();
        result.GOrderId = "store-" + engine::NewGuid();
        result.ExtData = purchase.Ext;
        _unfinished.push_back(result);
        Keep();
    }
    // An order that is paid later is pending now, and is reported by the next ReplenishmentOrder.
    if (mood != Mood::Succeed) {
        result.Status = SDKStatusCode::Failure;
        result.Error = mood == Mood::Pend || mood == Mood::PayLater
                           ? SDKError{SDKError::OnPending, Text("KIT_PAY_WAITING")}
                           : SDKError{3, "the purchase was called off"};
    }
    answer(result);
}

void LocalGameServices::SetReplenishmentOrderCallback(engine::Callback<void(ReplenishmentCallbackParams)> order) {
    _order = std::move(order);
}

void LocalGameServices::ReplenishmentOrder() {
    engine::Post([this] {
        for (const PaidOrder& order : std::vector(_unfinished))
            if (_order) _order(order);
    });
}

void LocalGameServices::FinishOrder(const std::string& cpOrderId) {
    std::erase_if(_unfinished, [&](const PaidOrder& order) { return order.CPOrderId == cpOrderId; });
    Keep();
}

// Saved at once, so that a crash can't lose a paid order.
void LocalGameServices::Keep() {
    engine::DevicePreferences().Set(ordersKey, engine::ToJsonText(_unfinished));
    engine::SavePreferences();
}

}   // namespace game
