#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Life.h"
#include "engine/ui/control/Button.h"
#include "framework/define/SystemDefine.h"

namespace game {

// The strip with the player's gold and diamonds, which leads to the shop. A view makes one over its <ResourcesBar>:
//
//     std::optional<ResourcesBar> _resBar;
//     _resBar.emplace(Content()->Get<engine::UiComponent>("ResBar"));
//
// New counts appear when the icons that fly there arrive.
class ResourcesBar {
public:
    explicit ResourcesBar(engine::UiComponent& contentPane);
    ResourcesBar(const ResourcesBar&) = delete;
    ResourcesBar& operator=(const ResourcesBar&) = delete;

    void Refresh();
    void SetShopCallback(engine::Callback<void()> beforeShop) { _shopCallback = std::move(beforeShop); }

    engine::Button& GoldBtn() const { return _goldBtn; }
    engine::Button& DiamondBtn() const { return _diamondBtn; }

private:
    void OpenShop(EShopModule section);

    engine::Button& _goldBtn;
    engine::Button& _diamondBtn;
    engine::Callback<void()> _shopCallback;
    engine::Life _life;
};

}   // namespace game
