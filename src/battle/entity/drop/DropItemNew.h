#pragma once

#include "battle/entity/attribute/AttrType.h"
#include "engine/math/Vector.h"
#include "engine/scene/Component.h"

#include <string>

namespace game::battle {

class MonsterEntity;

struct DropItemNewInfo {
    battle::AttrType AttrType{};   // what the drop adds Value to
    float Value = 0;
    engine::Vector3 Position = {};
    std::string ChildName = {};   // the child of the template that is shown
    std::string Animation = {};   // looped on that child; may be empty
    int RoundCD = 0;              // turn ends that it survives
    int ActiveEffect = 0;         // shown when it is placed
    int ExecuteEffect = 0;        // shown when it is taken
};

// A pooled pickup on the path, such as a pearl. The first living monster that touches it gets its bonus.
class DropItemNew final : public engine::Component {
public:
    void Init(const DropItemNewInfo& info);
    void OnRelease() { _enable = false; }
    void RoundCheck();   // at the end of each turn
    void Execute(MonsterEntity& monster);

    void OnTriggerEnter(engine::Collider& other) override;

    DropItemNewInfo Info;

private:
    void Release();

    bool _enable = false;
    int _round = 0;
};

}   // namespace game::battle
