#pragma once

#include "data/items/ItemEffects.h"
#include "engine/core/Clock.h"
#include "framework/ui/Window.h"

#include <functional>
#include <optional>
#include <vector>

namespace game {

class RewardAnimView;

// Flies the icons of gained items from their source to their counter, over all other windows. It stays open, and is
// used by ShowRewardFlight and by every gain with a flight.
class RewardAnimPresenter final : public PresenterOf<RewardAnimView> {
public:
    void ShowAnim(AnimStruct animData);
};

// Opens the window if need be.
void ShowRewardFlight(AnimStruct animData);

// Registers the flight target, in root units, of an item that a feature counts itself, such as the coins of a battle.
// While there is no target, nothing flies.
void RegisterFlightTarget(int itemId, std::function<std::optional<engine::Vector2>()> place);

class RewardAnimView final : public ViewOf<RewardAnimPresenter> {
public:
    void SetUIConfig() override { SetConfig("RewardAnimWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float dt) override;

    engine::Task<> ShowAnim(AnimStruct animData);
    engine::Vector2 WarehousePos() const;

private:
    engine::Loader& TakeIcon(const AnimStruct& animData);
    engine::Task<> Burst(std::vector<engine::Loader*> icons, engine::Vector2 centre);
    void ShowWarehouse();
    void ShowTap();

    std::vector<engine::Loader*> _idle;
    engine::UiObject* _warehouse = nullptr;
    float _warehouseTime = -1;   // since the last flight there; below 0: no flight is under way
};

}   // namespace game
