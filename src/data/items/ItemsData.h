#pragma once

#include "data/record/DataBlock.h"

#include <cstdint>
#include <string_view>

namespace game {

// The player's item counts. Change them through SimDataManager, which also sends the events.
class ItemsData : public DataBlock {
public:
    ItemsData();   // with what a new player starts with

    // The counts in their stored form: a row for each item that was ever read.
    Property<engine::OrderedMap<int, int64_t>> ItemsDic{this, "ItemsDic"};
    Property<int> EncryptFlag{this, "EncryptFlag"};   // 1; otherwise an old save with plain counts

    int GetNumById(int id);

    // All return the new count. Gold and diamonds are reported with the reason, unless it is empty.
    int AddItem(int id, int num, std::string_view reason);
    // Takes nothing when there are fewer.
    int SubItem(int id, int num, std::string_view reason);
    void ResetItemNum(int id, int num);

    void OnLoaded() override { ConvertItemsDic(); }

private:
    void ConvertItemsDic();
    int Change(int id, int before, int64_t change, std::string_view reason);
};

}   // namespace game
