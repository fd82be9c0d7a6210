#pragma once

#include "battle/board/AIInterface.h"
#include "engine/ai/BehaviorTree.h"

#include <optional>
#include <vector>

namespace game::battle {

// Joins the behaviour tree of its object to one camp of a battle.
class AIBehaviors : public engine::Component {
public:
    std::vector<engine::TreePtr> ExternalBehaviorTree;   // by level
    engine::Ref<engine::BehaviorTree> BehaviorTree;      // the object's own unless it is set
    ECamp Camp = ECamp::None;
    int Index = 0;   // of the tree that runs

    void OnCreated() override;

    // Starts the tree of that level, if there is one.
    void ActiveBehavior(ECamp camp, int level, BaseBattle& battle);
    void ActiveIndex(int index);

    // Returns null before ActiveBehavior, and once the battle is gone.
    battle::AIInterface* AIInterface() { return _battle ? &*_aiInterface : nullptr; }

private:
    engine::Ref<BaseBattle> _battle;
    std::optional<battle::AIInterface> _aiInterface;
};
AUTHORED(AIBehaviors, ExternalBehaviorTree, BehaviorTree)

}   // namespace game::battle
