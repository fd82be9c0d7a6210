#pragma once

namespace game::battle {

// The style of a floating battle text.
enum class DamageTxtType {
    Normal,
    Hemophagia,   // healing and life steal
    Miss,
    ShieldHP,
    Seckill,   // a kill with one hit
    Crit,
    GreenText,   // a buff
    AtkSpeed,
    ParrotEnergy,
    CritRate,
};

}   // namespace game::battle
