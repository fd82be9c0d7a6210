#pragma once

#include "battle/entity/BaseComponent.h"
#include "battle/entity/buff/BuffDefine.h"
#include "engine/core/Recycling.h"

#include <memory>
#include <vector>

namespace game {
struct XBuffCfg;
}

namespace game::battle {

class BaseBuff;

// The buffs that an entity carries: it stacks, ticks and removes them. A buff may add or remove buffs from inside any
// of these calls.
class BuffComponent final : public BaseComponent {
public:
    using BuffList = engine::RecycledVector<std::shared_ptr<BaseBuff>>;

    void OnFixedUpdate() override;
    void OnRelease() override;

    // Adds a buff if its row's stacking rule allows it. The target is this component's entity.
    void AddBuff(int buffID, CombatEntity* target, CombatEntity* attacker, int skillInsId = 0);
    // Takes over a running buff whose mounter this entity has replaced.
    void Adopt(std::shared_ptr<BaseBuff> buff);

    void RemoveBuff(BaseBuff* buff);
    void RemoveBuffByID(int id);
    void RemoveBuffBySkillId(int buffId, int skillInsId);
    // Offers an event to every buff. AttributeChange comes with the attribute's id and its value.
    void CheckRemove(EBuffRemoveType removeType, int attrType = 0, int value = 0);
    void ClearDeathBuffs();
    void ClearBuffs();
    void Clear() { ClearBuffs(); }

    BuffList GetBuffsByRemoveType(EBuffRemoveType removeType) const;
    int CountBuffs(int id) const;
    bool CheckShareBuff() const;

    // Nothing in the game calls these yet.
    BuffList GetAllBuffs() const;
    BuffList GetBuffByID(int cfgID) const;
    BuffList GetBuffsByBuffType(BuffType buffType) const;

private:
    bool CanAddBuff(const XBuffCfg& buffCfg) const;
    bool MakeRoom(const XBuffCfg& buffCfg, const CombatEntity& target);
    template <class Visit>
    void ForEachBuff(Visit visit);
    template <class Test>
    BuffList BuffsWhere(Test test) const;

    // In the order of adding. A removed buff leaves a null entry until no walk is under way, so walks need no copy.
    BuffList _buffs;
    int _walks = 0;
};

}   // namespace game::battle
