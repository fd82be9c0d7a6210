#pragma once

#include "framework/table/TableManager.h"

#include <initializer_list>
#include <string>

// The config tables of this build, for use before the game starts.
game::TableReader TablesOfThisBuild();

// The same as the game's own. A test may put its own text in the place of some:
//
//     TestTables tables{{"Hero", "ID^HeroName\nint^string\n7^Octopus\n"}};
class TestTables : public game::TableManager {
public:
    TestTables(std::initializer_list<std::pair<const std::string, std::string>> texts = {});
};
