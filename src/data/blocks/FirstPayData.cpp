#include "data/blocks/FirstPayData.h"

#include <algorithm>
#include "data/record/DBNameConfig.h"

namespace game {

FirstPayData::FirstPayData() : DataBlock(DBNameConfig::FirstPayDBName) {}

bool FirstPayData::IsFirstPay(std::string_view id) const {
    return std::ranges::find(IdList.Get(), id) == IdList->end();
}

}   // namespace game
