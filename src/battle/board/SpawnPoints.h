#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/render/SpriteRenderer.h"

#include <span>
#include <string>
#include <vector>

namespace game::battle {

// For a scene whose heroes stand in rows and shoot straight ahead. While the pointer is down on a hero it shows how far
// he shoots, and a press on a monster marks it. It can also lay out the heroes' places. The maps don't use it.
class SpawnPoints : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> HeroAttackRangeFlag, HeroAttackRangeDottedLine;
    engine::Ref<engine::Node> HeroPoint, WallPoint, ArenaBossPoint;
    std::vector<engine::Ref<engine::Node>> MonsterPoint;   // three lanes
    engine::Ref<engine::Node> HeroFloor, OpponentFloor;    // copied for each place

    void OnFrame() override;
    void SetHeroAttackRangeFlag(bool show, const engine::Node* object);

    static engine::Vector3 HeroYOffset();

    // Nothing in the game calls these yet.

    // Lays out a grid that holds `count` heroes, up to 20.
    void GenFloorsPoint(int count, ECamp camp);
    // Also shows a floor on each place, and puts the heroes beyond the grid on one more row.
    void GenFloors(int count, std::span<const std::string> spriteNames, ECamp camp);
    const std::vector<engine::Vector3>& GetSpawnPoint(ECamp camp) { return SideOf(camp).Points; }
    engine::Vector3 GetMonsterPoint();   // somewhere on the next lane
    engine::Vector3 GetArenaBossPoint() const;
    engine::Vector3 GetWallPoint() const;
    engine::Node* GetOpponentPoint() const { return Object().Child("OpponentPoint"); }

private:
    struct Side {
        std::vector<engine::Vector3> Points;
        std::vector<engine::Ref<engine::Node>> Floors;
    };

    Side& SideOf(ECamp camp) { return camp == ECamp::Player ? _player : _opponent; }
    void OnPress(engine::Vector2 point);

    Side _player, _opponent;
    size_t _nextLane = 0;
};
AUTHORED(SpawnPoints, HeroAttackRangeFlag, HeroAttackRangeDottedLine, HeroPoint, WallPoint, ArenaBossPoint,
         MonsterPoint, HeroFloor, OpponentFloor)

}   // namespace game::battle
