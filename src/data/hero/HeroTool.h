#pragma once

namespace game {

struct HeroCfg;

// What a hero is worth at a level, outside of battles.
namespace HeroTool {

struct HpAndAtk {
    int Hp = 0, Atk = 0;
};
HpAndAtk GetHpAndAtk(const HeroCfg& hero, int level);

}   // namespace HeroTool

}   // namespace game
