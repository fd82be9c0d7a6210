#pragma once

#include "data/items/ItemEffects.h"
#include "engine/core/Clock.h"
#include "framework/ui/Window.h"

#include <functional>
#include <optional>
#include <vector>

namespace game {

class RewardAnimView;

// Lets the icons of gained items fly from where they were gained to where the player finds them, over all other
// windows. It stays open; ShowRewardFlight asks it, and so does every gain that is told to fly.
class RewardAnimPresenter final : public PresenterOf<RewardAnimView> {
public:
    void ShowAnim(AnimStruct animData);
};

// Opens the window if need be.
void ShowRewardFlight(AnimStruct animData);

// For an item that a feature counts in a place of its own, such as the coins of a battle: where its icons end, in units
// of the UI's root. While there is no such place, nothing flies.
void RegisterFlightTarget(int itemId, std::function<std::optional<engine::Vector2>()> place);

class RewardAnimView final : public ViewOf<RewardAnimPresenter> {
public:
    void SetUIConfig() override { SetConfig("RewardAnimWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float dt) override;

    engine::Task<> ShowAnim(AnimStruct animData);
    engine::Vector2 WarehousePos() const { return _warehousePos; }

private:
    engine::Loader& TakeIcon(const AnimStruct& animData);
    engine::Task<> Burst(std::vector<engine::Loader*> icons, engine::Vector2 centre);
    void ShowWarehouse();
    void ShowTap();

    std::vector<engine::Loader*> _idle;
    engine::UiObject* _warehouse = nullptr;
    engine::Vector2 _warehousePos;
    float _warehouseTime = -1;   // since the last flight there; below 0: nobody is on the way
};

}   // namespace game
