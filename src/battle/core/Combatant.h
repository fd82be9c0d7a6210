#pragma once

#include "battle/core/TableDraws.h"
#include "engine/core/Ref.h"
#include "engine/core/collection/OrderedMap.h"

#include <memory>
#include <string>
#include <vector>

namespace game {
struct HeroData;
}   // namespace game

namespace game::battle {

// The owner id of the local player's side.
inline constexpr int LocalPlayerInsID = 88;

// Pirates, sea monsters and a captain. No entry is null, and each has a row in the hero table.
using LineUp = std::vector<std::shared_ptr<HeroData>>;
using AttributeValues = engine::OrderedMap<int, float>;   // by AttrType

// Whoever owns one side of a battle: his profile, line-up and hearts.
struct Combatant {
    bool State() const { return HP > 0; }   // still in the fight

    // The match history is newest first.
    void InsertMatchInsID(int index, int content);
    std::vector<int> GetMatchInsID(int maxNum) const;

    std::shared_ptr<HeroData> GetHeroData(int cid) const;   // null if not in the line-up
    // The heroes of one HeroCamp, or with `isExclude` all the others.
    LineUp GetHeroDataByCampType(int filterType, bool isExclude = false) const;

    int BattleRank = 0;   // the final place in an auto-chess lobby
    int InsID = 0;        // the owner id of the side's entities
    int MaxHP = 0;
    int HP = 0;
    int Icon = 0;
    std::string Uname;
    int Frame = 0;
    int Cup = 0;
    int Rank = 0;   // the row of ArenaRankCfg, or of AutoChessRankCfg in auto-chess
    int Cp = 0;
    std::string Frid;
    LineUp DressHeros;
    engine::OrderedMap<int, AttributeValues> Attr;   // from the server, by Cid; only known attributes, all finite
    std::vector<int> MatchInsID;
    int Area = 0;
    engine::OrderedMap<std::string, AttributeValues> AttributeComponentDict;   // by Uid; the opponent systems fill it
};

class CombatEntity;

// Where a hero stands.
struct HeroLocationData {
    int BlockIndex = 0;
    engine::Ref<CombatEntity> Data;
    int Lv = 0;   // his star level
};

// A combatant with what steers a computer side in auto-chess. The local player's record is one too.
class Opponent : public Combatant {
public:
    // Where each hero stood, by cell index.
    using HeroLocations = engine::OrderedMap<int, HeroLocationData>;

    int LevelUp = 0;   // the captain's upgrade rate in 1/10,000
    int AiLuckLevel = 0;

    // Nothing in the game calls these yet.
    void UpdateHeroLocationList(HeroLocations list) { _heroLocationList = std::move(list); }
    const HeroLocations& GetHeroLocationList() const { return _heroLocationList; }
    // What the opponent's row of AutoChessRankCfg says. The pool is drawn from the ladder's ranks instead.
    WeightRows AIRandomHeroWeight() const;
    WeightRows AIRandomMonsterWeight() const;
    WeightRows AIRandomCaptainWeight() const;
    WeightRows AIStrategy() const;

private:
    HeroLocations _heroLocationList;
};

// The ladder opponent as the windows show him. The search writes it before the battle scene loads.
struct ShownOpponent {
    static ShownOpponent& Ins();

    int OpponentCup = 0;
    std::string OpponentName;
    int OpponentAvatarId = 0;   // PlayerIconCfg
    int OpponentFrameId = 0;
};

}   // namespace game::battle
