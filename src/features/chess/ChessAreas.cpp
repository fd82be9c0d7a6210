/*
 * Reads the chess areas from their table and puts their names and icons on a world map. The
 * ascending order of the ids ties an area to its island, so FillMap and FindIsland both go through
 * Ids().
 */
#include "features/chess/ChessAreas.h"

#include "engine/ui/UiComponent.h"
#include "framework/define/PathDF.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "tables/AutoChessAreaCfg.h"

#include <algorithm>

namespace game::ChessAreas {

using engine::UiComponent;

std::vector<int> Ids() {
    std::vector<int> ids;
    for (const AutoChessAreaCfg& area : AllRows<AutoChessAreaCfg>()) ids.push_back(area.ID);
    std::ranges::sort(ids);
    return ids;
}

std::string NameOf(int areaId) {
    const auto* area = FindRow<AutoChessAreaCfg>(areaId);
    return area ? Text(area->Language) : "";
}

std::string IconOf(int areaId) {
    const auto* area = FindRow<AutoChessAreaCfg>(areaId);
    return area ? PathDF::Common + area->Icon : "";
}

void FillMap(UiComponent& map, int highlightedId) {
    for (const int id : Ids()) {
        UiComponent* island = FindIsland(map, id);
        if (!island) continue;
        island->SetTitle(NameOf(id));
        island->SetIcon(IconOf(id));
        island->GetController("state").SetIndex(id == highlightedId);
    }
}

// The island's number is the area's place among the sorted ids, not the id itself: with ids 3, 5
// and 9, area 5 is "n2". Adding a lower id therefore shifts the islands after it.
UiComponent* FindIsland(UiComponent& map, int areaId) {
    const std::vector<int> ids = Ids();
    const auto found = std::ranges::find(ids, areaId);
    return found == ids.end() ? nullptr : map.Child<UiComponent>(engine::Format("n{0}", found - ids.begin() + 1));
}

}   // namespace game::ChessAreas
