#pragma once

#include "data/hero/HeroData.h"
#include "data/record/DataBlock.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace game {

// What opponents see of a player. The server sends it to them.
struct Friend {
    std::optional<std::string> Id;
    std::optional<std::string> Nickname;
    int Avatar = 0;
    int AvatarFrame = 0;
    int Cup = 0;
    int Rank = 0;
    int AutoChessCup = 0;
    int Cp = 0;                                          // strength
    std::vector<std::shared_ptr<HeroData>> DressHeros;   // the deployed ones, shared with the roster
    std::optional<std::string> MatchAttr;                // their attributes as a JSON text
    std::optional<std::string> V;                        // version of the game

    bool operator==(const Friend& other) const { return this == &other || (Id && Id == other.Id); }
};
RECORD(Friend, Id, Nickname, Avatar, AvatarFrame, Cup, Rank, AutoChessCup, Cp, DressHeros, MatchAttr, V)

// The player's own profile.
class SelfData : public DataBlock {
public:
    SelfData();
    Property<Friend> Data{this, "Data"};
};

}   // namespace game
