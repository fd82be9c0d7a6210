#include "ui_common/tools/OfferTexts.h"

#include "data/items/SimDataManager.h"
#include "framework/language/Text.h"
#include "framework/time/TimeManager.h"

#include <algorithm>

namespace game {

std::string RedIfShort(int number, bool isShort) {
    const std::string digits = std::to_string(number);
    return isShort ? "[color=#FF0000]" + digits + "[/color]" : digits;
}

std::string ItemPriceText(int itemId, int count) {
    return RedIfShort(count, SimDataManager::Ins().GetResItemNum(itemId) < count);
}

std::string DailyRefreshText() {
    const int minutes = std::max(TimeManager::GetSeconds2NextDay(), 0) / 60;
    return Text("SHOP_REFRESH_TIME", minutes / 60, minutes % 60);
}

}   // namespace game
