/*
 * Shows the amounts of gold and diamonds as the titles of two buttons, reads them again at four
 * events, and on a tap opens the shop at the matching section.
 */
#include "ui_common/city/ResourcesBar.h"

#include "data/items/SimDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game {

ResourcesBar::ResourcesBar(engine::UiComponent& contentPane)
    : _goldBtn(contentPane.Get<engine::Button>("Btn_Coin")),
      _diamondBtn(contentPane.Get<engine::Button>("Btn_Diamord")) {
    using namespace EventConfig;
    const engine::AnyEventId changes[] = {OnGoldChange, OnDiamondChange, OnResourceChange, EXPChange};
    // The handlers hold `this`, so they must end with the bar: _life keeps them and, as the last
    // member, is destroyed first.
    for (const engine::AnyEventId event : changes) _life.Keep(ZaveDedi::EventMgr().Add(event, [this] { Refresh(); }));
    _goldBtn.SetClick([this] { OpenShop(EShopModule::Gold); });
    _diamondBtn.SetClick([this] { OpenShop(EShopModule::Diamond); });
    Refresh();
}

void ResourcesBar::Refresh() {
    const SimDataManager& items = SimDataManager::Ins();
    _goldBtn.SetTitle(CommonTools::FormatNum(items.GetResItemNum(GameConfig::ItemId::Gold)));
    _diamondBtn.SetTitle(CommonTools::FormatNum(items.GetResItemNum(GameConfig::ItemId::Diamond)));
}

void ResourcesBar::OpenShop(EShopModule section) {
    if (!SystemUnlockManager::Ins().CheckOrTell(PlayerSystemUnlock::Shop)) return;
    // Runs after the lock check, so a locked shop doesn't trigger it, and before the shop opens.
    if (_shopCallback) _shopCallback();
    CityEntries::Open("Shop", {int(section)});
}

}   // namespace game
