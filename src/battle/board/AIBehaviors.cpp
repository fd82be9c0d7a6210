/*
 * Starts a camp's behaviour tree, chosen by level; ActiveIndex disables the component while it
 * swaps the tree.
 */
#include "battle/board/AIBehaviors.h"

#include "battle/core/BaseBattle.h"
#include "engine/scene/Node.h"

namespace game::battle {

void AIBehaviors::OnCreated() {
    if (!BehaviorTree) BehaviorTree = Object().GetOrAdd<engine::BehaviorTree>();
}

void AIBehaviors::ActiveBehavior(ECamp camp, int level, BaseBattle& battle) {
    Camp = camp;
    // A negative level becomes huge in the cast, so one test rejects both ends.
    if (size_t(level) >= ExternalBehaviorTree.size()) return;
    _battle = battle;
    _aiInterface.emplace(camp, battle);
    ActiveIndex(level);
}

void AIBehaviors::ActiveIndex(int index) {
    Index = index;
    BehaviorTree->Disable();
    BehaviorTree->SetTree(ExternalBehaviorTree.at(size_t(index)));
    BehaviorTree->Enable();
}

}   // namespace game::battle
