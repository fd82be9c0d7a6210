#include "features/purchases/Goods.h"

#include "data/items/SimDataManager.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/BaseView.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "ui_common/rewards/DropBag.h"

#include <stdexcept>

using namespace game;

namespace goods {

Gain ItemGain(int itemId, int count) {
    return {"item " + std::to_string(itemId), [itemId] { return SimDataManager::Ins().GetResItemNum(itemId); }, count};
}

std::vector<Gain> BagGains(int bagId) {
    using namespace GameConfig::ResourceType;
    std::vector<Gain> gains;
    DropBag::Of(bagId).ForEachPossible([&](int id, int count) {
        const ItemsCfg* item = AllRows<ItemsCfg>().Find(id);
        if (item &&
            (item->Type == Currency || item->Type == Production || item->Type == BoxKey || item->Type == HeroChip))
            gains.push_back(ItemGain(id, count));
    });
    return gains;
}

void Click(const std::string& window, const std::string& part) {
    const BasePersenter* open = ZaveDedi::UIMgr().GetWindowWithName(window);
    if (!open) throw std::runtime_error(window + " is not open");
    Click(open->View().Part(part));
}

void Click(engine::UiObject& part) {
    if (BeforeClick) BeforeClick(part);
    part.FireClick();
}

}   // namespace goods
