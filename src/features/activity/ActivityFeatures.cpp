/*
 * Binds three types of activity to their window, button state and stored data in one constant
 * table. Callers walk all rows through the span or look up one row by type. The rows hold plain
 * function pointers, so a data block is fetched at each call and not when the table is built.
 */
#include "features/activity/ActivityFeatures.h"

#include "data/blocks/ActiveFindTreasureData.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/blocks/EndlessGiftData.h"
#include "data/save/LocalDataManager.h"
#include "features/activity/gift/EndlessGiftTools.h"
#include "features/activity/gift/EndlessGiftWindow.h"
#include "features/activity/pass/ActiveSeasonPassWindow.h"
#include "features/activity/treasure/ActiveFindTreasureWindow.h"

#include <algorithm>

namespace game {

namespace {

// Without captures, each instantiation fits the table's plain function pointer. The return
// converts the block to its base.
template <class Block>
DataBlock& DataOf() {
    return GetData<Block>();
}

template <class Block>
IOperationActivityLife& LifeOf() {
    return GetData<Block>();
}

// The rows for the season pass and the treasure leave out the gift members and so keep the
// defaults: an empty map and a reset that does nothing.
const ActivityFeature features[] = {
    {.Type = EActivityType::EndlessGift,
     .Presenter = typeid(EndlessGiftPresenter),
     .GetBtnState = EndlessGiftTools::CheckEndlessGiftBtnState,
     .Data = DataOf<EndlessGiftData>,
     .Life = LifeOf<EndlessGiftData>,
     .GetGiftTimes = EndlessGiftTools::GetGiftTimes,
     .ResetGifts = [](int activityId) { GetData<EndlessGiftData>().ResetEndlessData(activityId); }},
    {.Type = EActivityType::SeasonPass,
     .Presenter = typeid(ActiveSeasonPassPresenter),
     .GetBtnState = ActiveSeasonPassTools::CheckSeasonBtnState,
     .Data = DataOf<ActiveSeasonPassData>,
     .Life = LifeOf<ActiveSeasonPassData>},
    {.Type = EActivityType::ActiveFindTreasure,
     .Presenter = typeid(ActiveFindTreasurePresenter),
     .GetBtnState = ActiveFindTreasureTool::CheckActiveFindTreasureBtnState,
     .Data = DataOf<ActiveFindTreasureData>,
     .Life = LifeOf<ActiveFindTreasureData>}};

}   // namespace

std::span<const ActivityFeature> ActivityFeatures() { return features; }

const ActivityFeature* FindActivityFeature(EActivityType type) {
    // The search runs over an array, so the result is a plain pointer, and its end stands for "not
    // found".
    const auto* found = std::ranges::find(features, type, &ActivityFeature::Type);
    return found == std::end(features) ? nullptr : found;
}

}   // namespace game
