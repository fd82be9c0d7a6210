#pragma once

#include "data/record/DataBlock.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

// Goods whose bonus for the first purchase was granted.
class FirstPayData : public DataBlock {
public:
    FirstPayData();
    Property<std::vector<std::string>> IdList{this, "IdList"};

    void PutId(std::string id) { IdList.Edit().push_back(std::move(id)); }
    bool IsFirstPay(std::string_view id) const;
};

}   // namespace game
