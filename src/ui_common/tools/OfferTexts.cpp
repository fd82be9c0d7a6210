#include "ui_common/tools/OfferTexts.h"

#include "data/items/SimDataManager.h"
#include "engine/ui/UiComponent.h"
#include "framework/define/PathDF.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "tables/ItemsCfg.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game {

std::string RedIfShort(int number, bool isShort) {
    const std::string digits = std::to_string(number);
    return isShort ? "[color=#FF0000]" + digits + "[/color]" : digits;
}

std::string ItemPriceText(int itemId, int count) {
    return RedIfShort(count, SimDataManager::Ins().GetResItemNum(itemId) < count);
}

void SetItemPrice(engine::UiComponent& button, int itemId, int count) {
    button.GetController("currency").SetPage("item");
    button.SetIcon(PathDF::Common + GetRow<ItemsCfg>(itemId).Icon);
    button.SetTitle(ItemPriceText(itemId, count));
}

void SetPriceText(engine::UiComponent& button, std::string_view text) {
    button.GetController("currency").SetPage("none");
    button.SetTitle(text);
}

std::string TimeLeftText(int64_t seconds) {
    return Text("Common_Left_Time") + CommonTools::GetRemainFormatTime(seconds);
}

std::string DailyRefreshText() {
    const int minutes = std::max(TimeManager::GetSeconds2NextDay(), 0) / 60;
    return Text("SHOP_REFRESH_TIME", minutes / 60, minutes % 60);
}

}   // namespace game
