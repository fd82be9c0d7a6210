#pragma once

#include "battle/board/PathFloors.h"
#include "battle/entity/MapSystemBase.h"
#include "engine/core/Clock.h"

#include <map>

namespace game {
struct XMapCfg;
}

namespace game::battle {

class BattleEffectComponent;
class HPAction;
class Mapconfig;

// The map of the player's battle. Loading chooses it and puts it into the scene; when the fight begins, the boards,
// floors and monster paths are built from it.
class MapSystem final : public MapSystemBase {
public:
    // Throws if the map, or the scene's object "Bg", is missing.
    engine::Task<> OnLoading() override;
    void OnBeginBattle() override;
    void OnUpdate() override;

    int MapID() const { return _mapID; }
    Mapconfig* MapConfig() const { return _mapConfig.Get(); }   // null until the map has loaded

    engine::Vector2 HeroSpawnPos() const override;
    engine::Vector2 EnemySpawnPos() const override;
    const MonsterPath* GetMovePath(ECamp camp, int pathId) const override;
    engine::Vector2 GetDiePoint(ECamp camp) const override;
    void PlayBornAnimation(ECamp camp) override;

    std::vector<TileConfig*> GetMapTileConfig(ECamp camp) { return GetTileBlocksByCamp(camp).GetMapTileConfig(); }
    std::vector<TileFloor*> GetMapFloorBlocks(ECamp camp) { return FloorsOf(camp).GetFloorBlocks(); }

    void RoundResetFloorBlocks();   // at the end of each turn
    // Chooses new sentinel cells for a side that has brought the sentinel hero. Any other has none.
    void InitSentinelTile(ECamp camp);

    // Nothing in the game calls these yet.
    HPAction* PlayerHPAction() const;
    HPAction* EnemyHPAction() const;

private:
    using Paths = std::map<int, MonsterPath>;   // by path id

    PathFloors& FloorsOf(ECamp camp) { return camp == ECamp::Player ? _playerFloors : _opponentFloors; }
    int ChooseMap() const;
    Paths PreparePaths(ECamp half, engine::Vector2 start) const;
    void UpdateBlockPriority();
    void ShowInvitations();

    int _mapID = 0;
    const XMapCfg* _curMapCfg = nullptr;
    engine::Ref<engine::Node> _mapObj;
    engine::Ref<Mapconfig> _mapConfig;
    engine::Ref<BattleEffectComponent> _battleEffectComponent;
    Paths _playerToPaths, _enemyToPaths;   // of the player's monsters, and of the opponent's
    PathFloors _playerFloors{ECamp::Player}, _opponentFloors{ECamp::Opponent};
    engine::Ticker _invitationClock{0.1f};
};

}   // namespace game::battle
