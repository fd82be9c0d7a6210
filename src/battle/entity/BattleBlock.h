#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/EntityRef.h"
#include "engine/math/Vector.h"

#include <compare>
#include <vector>

namespace engine {
class Node;
}

namespace game::battle {

class BaseBattle;
class BaseEffectNode;
class HeroEntity;
class TileBlocks;
class TileConfig;

// A position on the grid of a half of the map; x runs to the right and y up.
struct GridPos {
    int x = 0, y = 0;

    friend auto operator<=>(GridPos, GridPos) = default;
};

// A buff that a hero gives to the cells next to his.
struct BlockBuffSkill {
    int BuffID = 0;
    EntityRef heroEntity;   // the giver
    int Star = 0;
    int SkillInsID = 0;
    int EffectID = 0;   // shown on the cell; 0 for no effect
};

// A cell of a board, on which one hero can stand. It keeps the cell's looks and its neighbours' buffs in step with
// that hero. A template cell belongs to no board: set IsTemplate and Camp, and hand it to EntityManager::CreateHero.
class BattleBlock {
public:
    BattleBlock(BaseBattle& battle, bool visibility) : Battle(&battle), Visibility(visibility) {}

    void Reset();

    bool IsFull() const { return HeroEntity != nullptr; }
    // The hero is one that could merge at all, given a partner.
    bool IsCanSynthesis() const;
    bool IsSameHero(const BattleBlock& other) const;
    bool IsLocked() const;   // the hero has the Lock attribute

    // They destroy the hero. Synthesis returns whether there was one.
    bool Synthesis();
    void RemoveHero(int playerInsID);
    // Takes the hero's object off the board; the hero stays registered.
    void Removeobj(bool destroy);

    void UpdateStartLvSprite();
    void HideStarLvSprite();
    void UpdateSynthesisCanState(bool show);
    void UpdateFrostbiteState(bool show);

    // Works out which buffs the neighbours give, and hands them to the hero if they have changed.
    void UpdateBuff();
    void ExcuteBuff();

    void InitSentinel();
    void ClearSentinel();
    void UpdateSentinelState();

    battle::TileConfig* TileConfig() const;   // null for a template cell

    BaseBattle* Battle;
    bool Visibility;   // whether a hero created here is shown
    bool IsTemplate = false;
    ECamp Camp = ECamp::None;
    int Index = 0;
    engine::Vector2 Pos;
    battle::HeroEntity* HeroEntity = nullptr;
    engine::Ref<engine::Node> Tile;
    GridPos Coordinate;
    int Priority = 0;   // the smallest is the best place
    bool IsSentinel = false;
    bool IsMerging = false;   // a partner is flying here; the cell takes no other operation until he has landed

private:
    const battle::TileConfig* Images() const;
    TileBlocks& Board() const;
    bool HoldsSentinelHero() const;
    void ForgetHero();
    void ShowLand(int star);
    std::vector<BlockBuffSkill> GatherBuffs() const;
    void ShowBuffEffects(const std::vector<BlockBuffSkill>& buffs);

    std::vector<BlockBuffSkill> _bsList;
    std::vector<engine::Ref<BaseEffectNode>> _eftList;
};

}   // namespace game::battle
