#pragma once

#include "battle/entity/BattleBlock.h"
#include "engine/core/value/Enum.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {
class SpriteRenderer;
}

namespace game {
struct SkillCfg;
}

namespace game::battle {

class MonsterEntity;

// On a corner, the first word is the direction of arrival and the second that of departure.
ENUM(TileFloorDirectionType, Up = 1, Down, Left, Right, UpLeft, UpRight, DownLeft, DownRight, RightUp, RightDown,
     LeftUp, LeftDown)

// A buff that lies on a tile for some turns.
struct TileFloorBuff {
    int BuffID = 0;
    int TargetRace = 0;   // 0: any
    int StartRound = 0, DurationRound = 0;
    int EffectGroup = 0;   // the fight row of the sea monster that laid it
    int EffectLevel = 0;   // that monster's star
};

// A tile of a monster path. A monster with a ChangeFloor skill leaves a buff on it, which the monsters of its side
// have while they are on the tile. Arrows blink on it meanwhile.
class TileFloor : public engine::Component {
public:
    int Index = 0;
    int PathOrder = -1;   // its position along the path
    GridPos CellPos;
    TileFloorDirectionType DirectionType{};   // 0 until the board is built
    ECamp Camp = ECamp::None;                 // whose half it lies on

    void OnCreated() override;
    void OnFrame() override;
    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;

    // Takes a copy of the template "TileFloorSpeedUpShow", once the direction is known.
    void InitShow(engine::Node& display);
    // Removes the buffs whose last turn has ended.
    void RoundReset();

    void AddTileFloorBuff(const SkillCfg& skill, MonsterEntity& monster);
    void RemoveTileFloorBuff(int effectGroup);
    const std::vector<TileFloorBuff>& Buffs() const { return _tileFloorBuffs; }

    void SpeedUpShow();
    void SpeedUpHide();

    // Nothing in the game calls this yet.
    void RemoveAllTileFloorBuff();

private:
    bool IsCorner() const { return DirectionType >= TileFloorDirectionType::UpLeft; }
    void CastTileFloorBuff(const TileFloorBuff& buff, MonsterEntity& monster) const;
    void RemoveMonsterBuff(MonsterEntity& monster, int effectGroup) const;

    std::vector<TileFloorBuff> _tileFloorBuffs;
    bool _isSpeedUp = false;
    engine::Node* _tileFloorShow = nullptr;
    std::vector<engine::SpriteRenderer*> _arrows;
};
AUTHORED(TileFloor, Index, PathOrder)

}   // namespace game::battle
