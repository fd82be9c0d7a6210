/*
 * Runs the tasks of behaviour trees and copies them for a given tree. Run wakes a task once,
 * starts it if it isn't running and updates it, while the tree's generation numbers show whether
 * the run still counts. Task classes are looked up by name in a shared table.
 */
#include "engine/ai/BehaviorTask.h"

#include "engine/ai/BehaviorTree.h"
#include "engine/core/PerRun.h"
#include "engine/json/Json.h"

#include <map>

namespace engine {
namespace {

// Keys and pointers refer to the registered kinds, which must outlive the table.
PerRun<std::map<std::string_view, const BehaviorTaskKind*>> kinds;

}   // namespace

void ReadContent(ContentReader& reader, const Json& json, SharedFloat& value) {
    if (!json.is_string()) return ReadContent(reader, json, value.Constant);
    ReadContent(reader, json, value.Variable);
    // A misspelt variable is reported on reading; ValueOf would silently give 0.
    if (Child(Child(reader.Root(), "Variables"), value.Variable).is_null())
        reader.Expected("a number or the name of a variable", json);
}

TaskStatus BehaviorTask::Run() {
    // A task may disable or replace its own tree; nothing more of it runs then.
    const auto isDropped = [this] { return _tree->_generation != _tree->_runGeneration; };
    if (isDropped()) return TaskStatus::Running;
    Wake();
    if (!std::exchange(_isRunning, true)) OnStart();
    if (isDropped()) return TaskStatus::Running;
    const TaskStatus status = OnUpdate();
    // Only Running carries over; after any other result the next Run calls OnStart again.
    _isRunning = status == TaskStatus::Running;
    return status;
}

void BehaviorTask::Wake() {
    if (!std::exchange(_isAwake, true)) OnAwake();
}

Node& BehaviorTask::Object() const { return _tree->Object(); }

float BehaviorTask::ValueOf(const SharedFloat& field) const {
    return field.Variable.empty() ? field.Constant : float(_tree->Variable(field.Variable).value_or(0));
}

std::unique_ptr<BehaviorTask> BehaviorTask::CopyFor(BehaviorTree& tree) const {
    std::unique_ptr<BehaviorTask> copy = _kind->Make();
    copy->_kind = _kind;
    copy->_tree = &tree;
    if (const AuthoredFields* fields = _kind->Fields())
        fields->Copy(dynamic_cast<void*>(copy.get()), dynamic_cast<const void*>(this));
    for (const auto& child : _children) copy->_children.push_back(child->CopyFor(tree));
    return copy;
}

void BehaviorTask::Drop() {
    // _isAwake stays set, so a restart doesn't repeat OnAwake.
    _isRunning = false;
    for (const auto& child : _children) child->Drop();
}

const BehaviorTaskKind* BehaviorTasks::Find(std::string_view name) {
    const auto found = kinds->find(name);
    return found == kinds->end() ? nullptr : found->second;
}

void BehaviorTasks::Add(const BehaviorTaskKind& kind) { (*kinds)[kind.Name] = &kind; }

}   // namespace engine
