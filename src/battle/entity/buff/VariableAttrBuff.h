#pragma once

#include "battle/entity/buff/BaseBuff.h"
#include "engine/core/event/Subscription.h"

namespace game::battle {

// Keeps a bonus on one attribute in step with another attribute of its mounter. Each row of EffectParam is paired with
// a row of HelpParam, whose first entry is the attribute that it follows.
class VariableAttrBuff final : public BaseBuff {
public:
    using BaseBuff::BaseBuff;

    void OnGet() override;
    void OnAdd() override { Execute(); }

protected:
    void OnExecute() override;
    void OnRevert() override;

private:
    void UpdateAttr(AttrType listenedAttrType);
    float GetBonus(size_t index, CfgArray<int> row) const;

    std::vector<std::vector<int>> _drawnRows;   // a random row is drawn once
    std::vector<engine::Subscription> _listeners;
    bool _isUpdating = false;
};

}   // namespace game::battle
