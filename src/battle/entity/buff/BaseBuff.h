#pragma once

#include "battle/entity/attribute/AttrType.h"
#include "battle/entity/buff/BuffDefine.h"
#include "engine/core/Recycling.h"
#include "engine/core/Ref.h"
#include "framework/table/CfgArray.h"

#include <memory>
#include <vector>

namespace game {
struct XBuffCfg;
}

namespace game::battle {

class BaseEffectNode;
class CombatEntity;

// A timed or conditional change that a caster (the Attacker) puts on an entity (the Mounter), made from a row of
// XBuff.csv. It is shared, because its own application can remove it from its BuffComponent.
class BaseBuff : public std::enable_shared_from_this<BaseBuff> {
public:
    BaseBuff(const XBuffCfg& config, CombatEntity& mounter, CombatEntity* attacker, int skillInsId);
    virtual ~BaseBuff();

    virtual void OnGet() {}   // before the component stores it
    virtual void OnAdd() {}   // right after that
    void OnFixedUpdate();
    // Ends the buff if this is the event that its row names. The other two describe an AttributeChange.
    void CheckRemove(EBuffRemoveType removeType, int attrType, int value);
    void Finish();   // removes it from its mounter
    void Revert();   // takes its changes back, once
    void StopEffect();

    const XBuffCfg& Config() const { return _config; }

    const int InsID;
    const int ID;
    const int SkillInsId;     // whatever the caller gave to tell its buffs apart, usually a skill's InsID
    CombatEntity* Attacker;   // may be null. A buff outlasts its caster and goes on reading his attributes
    CombatEntity* Mounter;
    bool IsActive = false;   // it ticks

protected:
    // What one row of EffectParam has done to one attribute.
    struct Change {
        size_t Row;
        AttrType Attribute;
        float Amount;
    };

    void Execute();
    virtual void OnExecute() {}
    virtual void OnRevert() {}
    virtual bool IsExecutable() const;

    // The columns that cards can change come from the caster's side.
    CfgArray<CfgArray<int>> EffectRows() const;
    CfgArray<CfgArray<int>> HelpRows() const;
    bool DoRowsMatch() const;
    // Returns the row, or for RandomAttr one drawn from the caster's attributes, which is then kept in `drawn`.
    CfgArray<int> CheckRandomParam(CfgArray<int> row, std::vector<int>& drawn) const;
    bool IsFrostResisted(AttrType attribute) const;

    Change& ChangeOf(size_t row, AttrType attribute);
    void RevertAttribute(float share);   // life and shield are never taken back
    bool IsReverted() const { return _isReverted; }
    bool CheckIntervals() const { return _intervalMs > 10; }
    void PlayEffect();

private:
    bool IsArriveAt(int attrType, int value) const;
    float GetDurationMs() const;

    const XBuffCfg& _config;
    const XBuffCfg& _sideConfig;
    // Whole milliseconds, so that a buff of three intervals applies three times.
    const float _durationMs;
    const int _intervalMs;
    int _sinceApplicationMs = 0, _ageMs = 0;
    bool _isReverted = false;
    engine::RecycledVector<Change> _changeValue;
    engine::Ref<BaseEffectNode> _effectNode;
};

}   // namespace game::battle
