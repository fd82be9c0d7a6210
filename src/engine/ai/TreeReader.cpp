// The built-in nodes of behaviour trees, and how trees are read from content.
#include "engine/ai/BehaviorTree.h"
#include "engine/core/Clock.h"
#include "engine/core/collection/StableSort.h"
#include "engine/json/Json.h"
#include "engine/math/Random.h"

namespace engine {
namespace {

// Runs its children in turn for as long as they return `GoesOn`.
template <TaskStatus GoesOn>
class Composite : public BehaviorTask {
public:
    // The list is rebuilt at each start, so a derived class may reorder it for one pass without
    // touching the authored order.
    void OnStart() override {
        _order.clear();
        for (const auto& child : Children()) _order.push_back(child.get());
        _next = 0;
    }
    // A child that is still running ends the loop without moving _next, so the next update resumes
    // at that child and not at the first. Without children the result is GoesOn: an empty Sequence
    // succeeds and an empty Selector fails.
    TaskStatus OnUpdate() override {
        for (; _next < _order.size(); ++_next)
            if (const TaskStatus status = _order[_next]->Run(); status != GoesOn) return status;
        return GoesOn;
    }

protected:
    std::vector<BehaviorTask*> _order;

private:
    size_t _next = 0;
};

class Sequence : public Composite<TaskStatus::Success> {};
class Selector : public Composite<TaskStatus::Failure> {};

// Tries its children from the highest priority to the lowest. The order is settled at the start
// and stays as it is while a child runs over several updates.
class PrioritySelector : public Selector {
public:
    void OnStart() override {
        Selector::OnStart();
        for (BehaviorTask* child : _order) child->Wake();
        // The sort is ascending, hence the minus: priorities 1, 5, 5 become -1, -5, -5, and the
        // two fives come first, in their authored order.
        StableSortBy(_order, [](const BehaviorTask* child) { return -child->GetPriority(); });
    }
};

class Repeat : public BehaviorTask {
public:
    int Times = 0;   // 0: for ever

    void OnStart() override { _done = 0; }
    // Runs the child once per update, so a child that ends at once can't hold up the frame. With
    // Times at 2, its first end raises _done to 1 and returns Running, and its second returns the
    // child's own status, be it success or failure.
    TaskStatus OnUpdate() override {
        const TaskStatus status = Children().front()->Run();
        return status != TaskStatus::Running && Times > 0 && ++_done >= Times ? status : TaskStatus::Running;
    }

private:
    int _done = 0;
};
AUTHORED(Repeat, Times)

class Not : public BehaviorTask {
public:
    TaskStatus OnUpdate() override {
        const TaskStatus status = Children().front()->Run();
        if (status == TaskStatus::Running) return status;
        return status == TaskStatus::Success ? TaskStatus::Failure : TaskStatus::Success;
    }
};

class Succeed : public BehaviorTask {
public:
    TaskStatus OnUpdate() override {
        return Children().front()->Run() == TaskStatus::Running ? TaskStatus::Running : TaskStatus::Success;
    }
};

class WaitTask : public BehaviorTask {
public:
    SharedFloat Wait;

    // The end is set a hair early, so a clock that falls short of it by a rounding error still
    // ends the wait in that frame.
    void OnStart() override { _end = Clock::Time() + double(ValueOf(Wait)) - 1e-6; }
    TaskStatus OnUpdate() override { return Clock::Time() >= _end ? TaskStatus::Success : TaskStatus::Running; }

private:
    double _end = 0;
};
AUTHORED(WaitTask, Wait)

class ChanceTask : public ConditionTask {
public:
    SharedFloat Chance;

    // A number is drawn only for chances between 0 and 1. Outside that range the answer is certain
    // and the shared random sequence isn't advanced.
    bool Check() override {
        const float chance = ValueOf(Chance);
        return chance >= 1 || (chance > 0 && SharedRandom().Unit() < chance);
    }
};
AUTHORED(ChanceTask, Chance)

class EventTask : public BehaviorTask {
public:
    std::string Event;

    // Only events of the current run count. One that arrives while the tree is busy at another
    // node isn't kept until this node is reached.
    TaskStatus OnUpdate() override { return Tree().HasEvent(Event) ? TaskStatus::Success : TaskStatus::Running; }
};
AUTHORED(EventTask, Event)

// The kind of value that follows the key of a built-in node.
enum class Holds { Children, Child, Field };

struct BuiltIn {
    std::string_view key;
    const BehaviorTaskKind& kind;
    Holds holds;
};
// With Holds::Field the key is also the name of an authored field of the task, so {"Wait": 2} both
// picks WaitTask and fills its Wait.
const BuiltIn builtIns[] = {{"Sequence", TaskKindOf<Sequence>, Holds::Children},
                            {"Selector", TaskKindOf<Selector>, Holds::Children},
                            {"PrioritySelector", TaskKindOf<PrioritySelector>, Holds::Children},
                            {"Repeat", TaskKindOf<Repeat>, Holds::Child},
                            {"Not", TaskKindOf<Not>, Holds::Child},
                            {"Succeed", TaskKindOf<Succeed>, Holds::Child},
                            {"Wait", TaskKindOf<WaitTask>, Holds::Field},
                            {"Chance", TaskKindOf<ChanceTask>, Holds::Field},
                            {"Event", TaskKindOf<EventTask>, Holds::Field}};

}   // namespace

// Turns a node and everything below it into tasks. A node is a text that names a task, an object
// that names it under "Is", or an object with the key of a built-in node.
class TreeReader {
public:
    // Returns null if the node or one below it is unknown.
    static std::unique_ptr<BehaviorTask> Read(ContentReader& reader, const Json& json) {
        const Json& name = json.is_string() ? json : Child(json, "Is");
        const BuiltIn* builtIn = nullptr;
        // Built-in keys count only if there is no "Is". If several are present, the last one in
        // the table wins.
        for (const BuiltIn& known : builtIns)
            if (name.is_null() && !Child(json, known.key).is_null()) builtIn = &known;
        const BehaviorTaskKind* kind = builtIn ? &builtIn->kind : nullptr;
        if (name.is_string()) kind = BehaviorTasks::Find(name.get_ref<const std::string&>());
        if (!kind) {
            reader.Expected("a known node or task", json);
            return nullptr;
        }
        std::unique_ptr<BehaviorTask> task = kind->Make();
        task->_kind = kind;
        if (json.is_string()) return task;

        // A child that can't be read makes this node null in the end, but reading goes on, so that
        // one load reports the faults in its siblings too.
        bool isWhole = true;
        const auto addChild = [&](const Json& child) {
            isWhole &= task->_children.emplace_back(Read(reader, child)) != nullptr;
        };
        for (const auto& [key, value] : json.items()) {
            // Fields are tried before the node's own key, which is how Holds::Field nodes get
            // their value. The cast to void* gives the start of the most derived object, not of
            // its BehaviorTask part.
            const AuthoredField* field = kind->Fields() ? kind->Fields()->Find(key) : nullptr;
            if (field)
                field->Read(reader, value, field->In(dynamic_cast<void*>(task.get())));
            else if (builtIn && key == builtIn->key && builtIn->holds == Holds::Child)
                addChild(value);
            else if (builtIn && key == builtIn->key)
                reader.ForEach(value, addChild);
            else if (key != "Is" && key != "Note")
                reader.Expected("a known field instead of " + key, value);
        }
        return isWhole ? std::move(task) : nullptr;
    }
};

// An unknown field is reported and the tree still loads, but a missing or unknown node at any
// depth makes the whole result null.
TreePtr TreeData::Read(std::string_view json, const std::string& file) {
    ContentReader reader(json, file);
    if (reader.Root().is_null()) return nullptr;
    auto tree = std::make_shared<TreeData>();
    for (const auto& [name, value] : Child(reader.Root(), "Variables").items())
        ReadContent(reader, value, tree->Variables[name]);
    tree->Root = TreeReader::Read(reader, Child(reader.Root(), "Root"));
    return tree->Root ? tree : nullptr;
}

}   // namespace engine
