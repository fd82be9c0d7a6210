#pragma once

namespace game {
struct DropCfg;
struct ItemsCfg;
}   // namespace game

namespace game::battle {

enum class LevelDropType { Items = 1, Equip, Battle };

// One reward of a level: an item, or a drop of the battle. The id says which.
struct Reward {
    Reward() = default;
    Reward(int id, int num, bool isPassAward);

    int Id = 0;
    int Num = 0;
    bool IsPassAward = false;
    LevelDropType Type{};
    const game::ItemsCfg* ItemsCfg = nullptr;
    const game::DropCfg* DropCfg = nullptr;
};

}   // namespace game::battle
