#include "data/hero/HeroTool.h"

#include "tables/HeroCfg.h"

namespace game::HeroTool {

HpAndAtk GetHpAndAtk(const HeroCfg& hero, int level) {
    constexpr int maxHp = 3, basicAtk = 17;   // attribute, start value, growth per level
    HpAndAtk worth;
    for (const auto& attribute : hero.Attribute) {
        const int value = attribute[1] + (level - 1) * attribute[2];
        if (attribute[0] == maxHp) worth.Hp = value;
        if (attribute[0] == basicAtk) worth.Atk = value;
    }
    return worth;
}

}   // namespace game::HeroTool
