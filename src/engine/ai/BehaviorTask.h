#pragma once

#include "engine/core/value/TypeName.h"
#include "engine/scene/Authored.h"

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class BehaviorTree;
class Node;
struct BehaviorTaskKind;

enum class TaskStatus { Failure = 1, Success = 2, Running = 3 };

// A task's field that content sets to a number, or to the name of one of the tree's variables.
struct SharedFloat {
    float Constant = 0;
    std::string Variable;
};
void ReadContent(ContentReader& reader, const Json& json, SharedFloat& value);

// A node of a behaviour tree. The game derives its own from ActionTask and ConditionTask, and may list their fields
// with AUTHORED:
//     class SendEmoji : public ActionTask {
//     public:
//         SharedFloat Priority;
//         void OnAwake() override { _ai = Object().Get<AIBehaviors>(); }
//         void OnStart() override { … }
//         float GetPriority() const override { return ValueOf(Priority); }
//     };
//     AUTHORED(SendEmoji, Priority)
//     BehaviorTasks::Add<SendEmoji>();
class BehaviorTask {
public:
    virtual ~BehaviorTask() = default;

    virtual void OnAwake() {}   // once, before its first start
    virtual void OnStart() {}   // each time the tree reaches it
    virtual TaskStatus OnUpdate() = 0;
    virtual float GetPriority() const { return 0; }

    // Starts the task unless it is running, then updates it.
    TaskStatus Run();
    void Wake();   // runs OnAwake unless it has run

protected:
    BehaviorTree& Tree() const { return *_tree; }
    Node& Object() const;   // the tree's scene object
    float ValueOf(const SharedFloat& field) const;
    const std::vector<std::unique_ptr<BehaviorTask>>& Children() const { return _children; }

private:
    friend class BehaviorTree;
    friend class TreeReader;

    std::unique_ptr<BehaviorTask> CopyFor(BehaviorTree& tree) const;
    void Drop();

    const BehaviorTaskKind* _kind = nullptr;
    BehaviorTree* _tree = nullptr;
    std::vector<std::unique_ptr<BehaviorTask>> _children;
    bool _isAwake = false;
    bool _isRunning = false;
};

// Does its work in OnStart, and succeeds.
class ActionTask : public BehaviorTask {
public:
    TaskStatus OnUpdate() override { return TaskStatus::Success; }
};

// Succeeds if Check returns true.
class ConditionTask : public BehaviorTask {
public:
    virtual bool Check() = 0;
    TaskStatus OnUpdate() override { return Check() ? TaskStatus::Success : TaskStatus::Failure; }
};

struct BehaviorTaskKind {
    std::string_view Name;
    std::unique_ptr<BehaviorTask> (*Make)();
    const AuthoredFields* (*Fields)();   // returns null if the class lists none
};

template <class T>
inline constexpr BehaviorTaskKind TaskKindOf{NameOf<T>(),
                                             []() -> std::unique_ptr<BehaviorTask> { return std::make_unique<T>(); },
                                             []() -> const AuthoredFields* {
                                                 if constexpr (Authored<T>)
                                                     return &AuthoredFieldsOf(static_cast<const T*>(nullptr));
                                                 else
                                                     return nullptr;
                                             }};

// The task classes that trees can name. The game registers its own at the start of a run.
class BehaviorTasks {
public:
    template <std::derived_from<BehaviorTask>... T>
    static void Add() {
        (Add(TaskKindOf<T>), ...);
    }
    static const BehaviorTaskKind* Find(std::string_view name);

private:
    static void Add(const BehaviorTaskKind& kind);
};

}   // namespace engine
