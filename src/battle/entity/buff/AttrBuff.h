#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/buff/BaseBuff.h"

namespace game::battle {

// A gain or a debuff: changes attributes once or on every interval, and takes the changes back when it ends.
class AttrBuff : public BaseBuff {
public:
    using BaseBuff::BaseBuff;

    void OnGet() override { PlayEffect(); }
    void OnAdd() override;

protected:
    void OnExecute() override;
    void OnRevert() override;
    bool IsExecutable() const override;

private:
    float GetHurtAddition() const;
    bool ApplyRow(size_t index);   // returns whether the later rows apply too
    void ShowDamage(AttrType attrType, EHurtType hurtType, int value);

    int _currApplyTimes = 0;
    float _hurtAddtion = 0;
};

// Changes its mounter's star level each time it applies, and then acts as an AttrBuff.
class SpecialBuff final : public AttrBuff {
public:
    using AttrBuff::AttrBuff;

protected:
    void OnExecute() override;
};

}   // namespace game::battle
