#pragma once

namespace game {

struct ItemsCfg;

// An amount of one item.
struct ItemsStruct {
    const ItemsCfg* Config = nullptr;   // may be null: then look the row up by its id
    int Id = 0;
    int Num = 0;
};

}   // namespace game
