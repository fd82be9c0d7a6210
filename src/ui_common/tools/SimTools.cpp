#include "ui_common/tools/SimTools.h"

#include "data/blocks/TechnologyData.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/render/Camera.h"
#include "framework/define/GameConfig.h"
#include "framework/language/Text.h"
#include "framework/table/TableManager.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/MapTitleCfg.h"
#include "tables/QualityIconCfg.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game::SimTools {

std::string GetFloorQualityBgIcon(int quality) {
    const auto* icons = TableManager::Ins().GetTableData<QualityIconCfg>(quality);
    return icons ? std::string(icons->TypeIcon) : std::string();
}

std::string GetCircleQualityBgIcon(int quality) {
    const auto* icons = TableManager::Ins().GetTableData<QualityIconCfg>(quality);
    return icons ? std::string(icons->TypeBgIcon) : std::string();
}

std::string_view GetQualityTextColor(int quality) {
    constexpr std::string_view colors[] = {"f9e3c6", "8cff65", "33ccff", "fb49fb", "ffba00", "ff5353"};
    return quality >= 1 && quality <= 6 ? colors[quality - 1] : "FFFFFF";
}

std::string GetQualityKey(int quality) { return fmt::format("item_quality_{}", quality); }

std::string GetItemTips(const ItemsCfg& item) {
    const HeroCfg* hero = HeroTool::FindHeroCfgByChipId(item.ID);
    const bool isPlenty = hero ? SimDataManager::Ins().GetResItemNum(item.ID) >= HeroTool::GetRemainingChips(*hero)
                               : item.ID == GameConfig::ItemId::Gene && GetData<TechnologyData>().IsComplete();
    return Text(isPlenty ? "ITEM_PLENTY_TIPS" : item.TipsKey);
}

ChapterLevel GetBoxChapterLevel(int level) {
    for (const MapTitleCfg& chapter : TableManager::Ins().GetTable<MapTitleCfg>()) {
        const auto found = std::ranges::find(chapter.leveltype, level);
        if (found != chapter.leveltype.end()) return {chapter.ID, int(found - chapter.leveltype.begin()) + 1};
    }
    return {};
}

std::pair<int, int> SubResCheck(const ItemsStruct& cost) {
    const int held = SimDataManager::Ins().GetResItemNum(cost.Id);
    return {std::min(held, cost.Num), std::max(0, cost.Num - held)};
}

std::pair<std::vector<ItemsStruct>, std::vector<ItemsStruct>> SubResListCheck(const std::vector<ItemsStruct>& costs) {
    std::vector<ItemsStruct> payable, lacking;
    for (const ItemsStruct& cost : costs) {
        const auto [canPay, lacks] = SubResCheck(cost);
        payable.push_back(lacks > 0 ? ItemsStruct{.Id = cost.Id, .Num = canPay} : cost);
        if (lacks > 0) lacking.push_back({.Id = cost.Id, .Num = lacks});
    }
    return {payable, lacking};
}

engine::Vector3 OnCheckCameraEdge(engine::Vector3 newP) {
    using namespace GameConfig::CityScene2;
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return newP;
    const float t = (camera->Size - MinSize) / (MaxSize - MinSize);
    const auto bound = [t](float Bound::*side) { return std::lerp(MinSizeBound.*side, MaxSizeBound.*side, t); };
    // Not std::clamp: far enough out the bounds cross, and then the lower one wins.
    return {std::max(std::min(newP.x, bound(&Bound::Right)), bound(&Bound::Left)),
            std::max(std::min(newP.y, bound(&Bound::Top)), bound(&Bound::Bottom)), newP.z};
}

engine::Vector3 OnCheckRelicCameraEdge(engine::Vector3 newP) {
    const auto [lowest, highest] = GameConfig::Relic::CameraYRange;
    return {newP.x, std::clamp(newP.y, lowest, highest), newP.z};
}

}   // namespace game::SimTools
