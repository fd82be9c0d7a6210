/*
 * Ties a weapon to its hero, and reads its attributes, damage type and critical special from an
 * equipment row that may be missing.
 */
#include "battle/entity/Weapon.h"

#include "battle/core/XCommonTools.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/display/XBattleObjData.h"
#include "engine/scene/Node.h"
#include "tables/XEquipCfg.h"

namespace game::battle {

namespace {

constexpr int critSpecial = 2;   // the first number of an equipment's Special

}   // namespace

void Weapon::OnInit(HeroEntity& hero) {
    Hero = &hero;
    // Without display data EntityObj stays as it was; while it is null, Position gives the origin.
    if (const XBattleObjData* points = hero.GetBattleObjData()) EntityObj = points->HitPoint;
    IsActive = true;
}

engine::Vector3 Weapon::Position() const { return EntityObj ? EntityObj->Position() : engine::Vector3{}; }

void Weapon::UpdateAttribute() {
    // Comes first so that a repeated call doesn't add the row's values on top of the earlier ones.
    AttributeComponent.Reset();
    if (!EquipConfig) return;
    for (const KFValue& kfv : XCommonTools::FormatKFValue(EquipConfig->Attribute)) AttributeComponent.AddValue(kfv);
}

int Weapon::GetWeaponDamageType() const { return EquipConfig ? EquipConfig->DamageType : 0; }

std::pair<int, float> Weapon::GetXEquipSpecialCrit() const {
    if (!EquipConfig || EquipConfig->Special.size() < 3 || EquipConfig->Special[0] != critSpecial) return {};
    // The last number counts ten-thousandths: {2, 5, 2500} gives {5, 0.25}.
    return {EquipConfig->Special[1], float(EquipConfig->Special[2]) / 10000.f};
}

}   // namespace game::battle
