#pragma once

#include "engine/ai/BehaviorTask.h"
#include "engine/core/event/Subscription.h"
#include "engine/scene/Component.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A tree as content describes it; see content/trees/README.md. Load it with Assets::Load<TreeData>("Trees/AIOpponent").
struct TreeData {
    using VariableMap = std::map<std::string, double, std::less<>>;

    VariableMap Variables;
    std::unique_ptr<const BehaviorTask> Root;   // never runs: each BehaviorTree runs its own copy

    // Returns null if the text is malformed, which is logged with its line.
    static std::shared_ptr<const TreeData> Read(std::string_view json, const std::string& file);
};
using TreePtr = std::shared_ptr<const TreeData>;

void ReadContent(ContentReader& reader, const Json& json, TreePtr& value);   // by address

// Runs a behaviour tree once a frame while it is enabled and its object is shown. Enabling starts at the root, and
// disabling drops the running tasks. A tree that has finished stays finished until it is enabled again.
class BehaviorTree : public Component {
public:
    TreePtr Tree;   // set by content; code calls SetTree

    // Starts a new instance of the tree, with its variables at their authored values. Null leaves it without one.
    void SetTree(TreePtr tree);
    void Enable();   // also restarts a tree that has finished
    void Disable() { SetEnabled(false); }
    bool IsRunning() const { return IsActive() && _root && !_isFinished; }

    // Variables keep their values while the tree is disabled. An unknown name returns nullopt or false.
    std::optional<double> Variable(std::string_view name) const;
    bool SetVariable(std::string_view name, double value);

    // Reaches the event nodes in the tree's next run. It is dropped if the tree isn't running.
    void SendEvent(std::string_view name);
    bool HasEvent(std::string_view name) const;   // during a run

    void OnCreated() override;
    void OnDisabled() override { DropTasks(); }

private:
    friend class BehaviorTask;

    void DropTasks();
    void Run();

    std::shared_ptr<BehaviorTask> _root;   // shared with a run in progress, since a task may replace the tree
    TreeData::VariableMap _variables;
    std::vector<std::string> _sentEvents, _events;
    int _generation = 0;   // changes whenever the running tasks are dropped
    int _runGeneration = 0;
    bool _isFinished = false;
    Subscription _runs;
};
AUTHORED(BehaviorTree, Tree)

}   // namespace engine
