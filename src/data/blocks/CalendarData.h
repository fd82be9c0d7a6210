#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// A season that the player has joined at some time.
struct KnownSeason {
    int Id = 0;
    int64_t End = 0;   // in seconds since 1970
    bool IsSettled = false;
};
RECORD(KnownSeason, Id, End, IsSettled)

// What the player had in a pass or festival when it closed.
struct ClosedProgress {
    std::string Name;    // of the block that held it
    int PeriodId = 0;    // the season's row, or the activity's end
    std::string Block;   // its stored form
    engine::OrderedMap<int, int> Items = {};
    engine::OrderedMap<int, int> GiftTimes = {};
};
RECORD(ClosedProgress, Name, PeriodId, Block, Items, GiftTimes)

// What the game remembers of the calendar. The clock can have been ahead for a while, and a season or festival can be
// missing in the tables of a start. Neither may take anything from the player, or pay him twice:
//
// - A season that the player has joined is settled only once, after its own end (SeasonCalendar).
// - A pass or festival that closes is put aside. Should its time run again, the player goes on where he was.
// - The dates of the Diamond Card go back with the time, and return with it (MonthCardTool).
//
// Of each kind the last thirty are remembered.
class CalendarData : public DataBlock {
public:
    CalendarData();
    Property<engine::OrderedMap<std::string, std::vector<KnownSeason>>> Seasons{this, "Seasons"};   // by block
    Property<std::vector<ClosedProgress>> Closed{this, "Closed"};
    Property<int64_t> DiamondCardSetBack{this, "DiamondCardSetBack"};   // in seconds, since the time went back

    const KnownSeason* FindSeason(std::string_view block, int id) const;
    // Adds the season if it is new. Returns whether it is.
    bool NoteSeason(std::string_view block, const KnownSeason& season);

    void PutAside(ClosedProgress progress);
    // Returns nothing if the period was not put aside. Fills the block, and leaves the rest to the caller.
    std::optional<ClosedProgress> TakeBack(DataBlock& block, int periodId);
};

}   // namespace game
