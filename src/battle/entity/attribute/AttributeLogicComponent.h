#pragma once

#include "battle/entity/BaseComponent.h"
#include "battle/entity/attribute/AttrType.h"

namespace game::battle {

// Runs the regeneration that RecoverValue grants, and shows an attribute's effect while the attribute is not 0.
class AttributeLogicComponent final : public BaseComponent {
public:
    // Called for every accepted write, before its event. The effect is that of the attribute's row.
    void CheckAttrChange(AttrType type, int effectId, float oldValue, float newValue);
    void SetReliveState(bool isStartTimer);

    void OnRelease() override { SetReliveState(false); }
    void OnFixedUpdate() override;

    bool IsCanReLive = true;

private:
    void CheckReliveAttr(int recoverValue);
    void StartReliveTimer();

    static constexpr float _rebirthTime = 1;   // seconds between two heals
    int _rebirthValue = 0;                     // fixed when RecoverValue is written
    float _dealtTime = 0;
    bool _isStartReliveTime = false;
};

}   // namespace game::battle
