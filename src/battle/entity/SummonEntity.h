#pragma once

#include "battle/entity/CombatEntity.h"

#include <optional>

namespace game {
struct XMonsterCfg;
}

namespace game::battle {

class HeroEntity;
class SummonAnimatorComponent;
class SummonMoveComponent;
class SummonStateComponent;

// A pooled fighter that belongs to a hero. It has only the attributes that its row lists; one listed as 0 is read from
// the hero.
class SummonEntity final : public CombatEntity {
public:
    explicit SummonEntity(BaseBattle& battle);
    ~SummonEntity() override;

    void OnInit(engine::Node& object, const XMonsterCfg& config);
    // The pool keeps all stars of a kind together, so each life brings its own row.
    void OnActive(const XMonsterCfg& config, engine::Vector3 position, HeroEntity* summoner);
    void OnRelease() override;

    bool IsDead() const override { return false; }   // it is released the moment it dies
    int GetAttValue(AttrType type) const override;
    float GetAttValueF(AttrType type) const override;
    int GetExtraAtkSpeedByPlayer() const;

    const XMonsterCfg* Config = nullptr;
    engine::Ref<HeroEntity> Summoner;
    SummonStateComponent* StateComponent = nullptr;
    battle::SummonAnimatorComponent* SummonAnimatorComponent = nullptr;
    SummonMoveComponent* MoveCom = nullptr;

private:
    void SetConfig(const XMonsterCfg& config);
    void InitConfig();
    std::optional<int> FindOwnAttribute(AttrType type) const;

    std::vector<std::pair<AttrType, int>> _ownAttributes;
};

}   // namespace game::battle
