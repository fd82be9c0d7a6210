/*
 * Keeps a copy of the tree's tasks for this component and steps it from the loop. Dropping tasks
 * is deferred: DropTasks only raises a generation number, and the next Run compares it with the
 * generation it last ran and drops the old tasks before it runs the root. Events are double
 * buffered, so one sent between two runs, or during a run, is seen throughout the following run
 * and then forgotten.
 */
#include "engine/ai/BehaviorTree.h"

#include "engine/assets/Assets.h"
#include "engine/core/Errors.h"
#include "engine/core/task/Loop.h"

#include <algorithm>

namespace engine {

void ReadContent(ContentReader& reader, const Json& json, TreePtr& value) {
    std::string address;
    ReadContent(reader, json, address);
    value = Assets::Load<TreeData>(address).Share();
    if (!value) reader.Expected("the address of a behaviour tree", json);
}

void BehaviorTree::SetTree(TreePtr tree) {
    Tree = std::move(tree);
    _root = Tree ? Tree->Root->CopyFor(*this) : nullptr;
    _variables = Tree ? Tree->Variables : TreeData::VariableMap();
    DropTasks();
}

void BehaviorTree::Enable() {
    SetEnabled(true);
    if (_isFinished) DropTasks();
}

std::optional<double> BehaviorTree::Variable(std::string_view name) const {
    const auto found = _variables.find(name);
    return found == _variables.end() ? std::nullopt : std::optional(found->second);
}

bool BehaviorTree::SetVariable(std::string_view name, double value) {
    const auto found = _variables.find(name);
    if (found != _variables.end()) found->second = value;
    return found != _variables.end();
}

void BehaviorTree::SendEvent(std::string_view name) {
    if (IsRunning()) _sentEvents.emplace_back(name);
}

bool BehaviorTree::HasEvent(std::string_view name) const { return std::ranges::find(_events, name) != _events.end(); }

void BehaviorTree::OnCreated() {
    SetTree(Tree);
    _runs = Loop::At(Step::Trees).Add([this] { Run(); });
}

void BehaviorTree::DropTasks() {
    ++_generation;
    _isFinished = false;
    _sentEvents.clear();
}

void BehaviorTree::Run() {
    if (!IsRunning()) return;
    const std::shared_ptr<BehaviorTask> root = _root;
    if (std::exchange(_runGeneration, _generation) != _generation) root->Drop();
    _events.swap(_sentEvents);
    _sentEvents.clear();
    try {
        const TaskStatus status = root->Run();
        // A task may replace or disable the tree during this run. The generations then differ, and
        // the status of the old run must not mark the new one as finished.
        _isFinished = status != TaskStatus::Running && _generation == _runGeneration;
    } catch (...) {
        LogCurrentError("a behaviour task");
        DropTasks();
    }
}

}   // namespace engine
