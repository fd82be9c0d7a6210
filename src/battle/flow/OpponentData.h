#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/value/Record.h"

#include <string>
#include <string_view>
#include <vector>

// A snapshot of a side's heroes as they stand in a battle, in a compact form that can be stored or sent.
// Nothing in the game takes one yet.
namespace game::battle {

class CombatEntity;

struct OpponentHero {
    int HeroID = 0;
    int Quality = 0;
    EntityType Type{};
    std::vector<int> Skills, SpecialSkills, PassiveSkills;
    engine::OrderedMap<int, int> Attribute;   // by AttrType

    bool operator==(const OpponentHero&) const = default;
};
RECORD(OpponentHero, HeroID, Quality, Type, Skills, SpecialSkills, PassiveSkills, Attribute)

// The snapshot's body. The names of its fields are part of the stored form.
struct Oppoents {
    // With `maxHP` of 0 or more, that is stored as the hero's life instead of his own.
    OpponentHero& Add(CombatEntity& entity, int maxHP);
    const std::vector<OpponentHero>& GetAll() const { return _opponents; }
    int Count() const { return int(_opponents.size()); }
    void Clear() { _opponents.clear(); }
    std::string ToJSON() const;   // JSON, gzipped, in Base64

    std::vector<OpponentHero> _opponents;
    // Passing states, such as burning, frozen and shielded, which are left out.
    std::vector<int> _culledAttr = {35, 36, 37, 38, 39, 43, 44, 45, 46, 47, 100, 101};
};
RECORD(Oppoents, _opponents, _culledAttr)

// The snapshot with its owner's profile.
class OpponentData {
public:
    explicit OpponentData(std::string battleID) : BattleID(std::move(battleID)) {}

    OpponentHero& Add(CombatEntity& entity) { return Body.Add(entity, -1); }
    const std::vector<OpponentHero>& GetOpponents() const { return Body.GetAll(); }
    // Replaces the body with the one that ToJSON wrote. Throws std::runtime_error for bad Base64 or gzip data; anything
    // but a JSON object inside is logged and changes nothing.
    void Deserialize(std::string_view svrData);

    std::string BattleID;
    int Icon = 1107;
    std::string Username;
    int Frame = 2101;
    int Stars = 0, Rank = 0, CP = 0, WinCount = 0, AllWaveCount = 0;
    Oppoents Body;
};

}   // namespace game::battle
