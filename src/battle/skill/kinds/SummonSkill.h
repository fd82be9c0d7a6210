#pragma once

#include "battle/skill/CollisionSkill.h"

namespace game::battle {

class MonsterEntity;

// Base of the kinds that put monsters on the board. They need no target.
class SummonSkill : public CollisionSkill {
public:
    using CollisionSkill::CollisionSkill;

    bool CanRelease() override { return CheckReleaseStateAndCD(); }
    engine::Task<> DoSkill(EntityRef target) override;

protected:
    engine::Task<> Execute() override;
    virtual void DoSummon() = 0;
    virtual void AfterSummon();

    bool HasParams(size_t count) const;   // logs the error if TypeParams is shorter
    int IntParam(size_t index) const;
    engine::Vector3 GetOrigin() const;   // the owner's position, or where he stood at the start if he has died
    MonsterEntity& CreateMonster(int monsterId, engine::Vector3 position) const;
    // Makes a monster with the attributes of its own row and puts it on the board. Those that the row gives as 0 come
    // from the owner, if that is a pirate or a monster.
    MonsterEntity& SummonFromRow(int monsterId, engine::Vector3 position, std::span<const float> powerUp = {}) const;
    // The monster stays hidden until its row's SummonEffect, thrown from the owner, has landed on it.
    void ShowSummonEffect(MonsterEntity& monster) const;

private:
    engine::Vector3 _summonPos;
};

}   // namespace game::battle
