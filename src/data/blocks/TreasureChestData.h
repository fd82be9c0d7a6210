#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Enum.h"
#include "engine/core/value/Record.h"

#include <cstdint>
#include <string>
#include <vector>

namespace game {

struct RankBoxCfg;

ENUM(ETreasureChestState, Empty, Normal, Countdown, Open)

// A chest won in battle. It opens when its countdown has ended.
struct TreasureChest {
    TreasureChest() = default;
    explicit TreasureChest(int cid);   // one more of this row

    int TotalTime = 0;           // seconds of countdown that are left to do
    int64_t OpenTimestamp = 0;   // the second at which a running countdown ends
    int AdCount = 0;
    int DiamondCount = 0;
    ETreasureChestState State = ETreasureChestState::Normal;
    int Cid = 0;
    std::string Uid;

    const RankBoxCfg* Config() const;   // null if the table no longer has the row
    bool operator==(const TreasureChest& other) const { return Uid == other.Uid; }
};
RECORD(TreasureChest, TotalTime, OpenTimestamp, AdCount, DiamondCount, State, Cid, Uid)

class TreasureChestData : public DataBlock {
public:
    TreasureChestData();
    Property<int> AdCount{this, "AdCount"};                                    // on the day AdDay
    Property<engine::OrderedMap<int, TreasureChest>> Chests{this, "Chests"};   // by slot
    Property<std::string> AdDay{this, "AdDay"};                                // yyyy-MM-dd at UTC+8
    Property<std::vector<int>> AutoOpenQueue{this, "AutoOpenQueue"};           // slots whose countdown comes next
};

}   // namespace game
