/*
 * Runs three state machines step by step and compares the calls their states receive. States and
 * transitions write into one global string, which Take returns and empties. ZkStateMachine and
 * HFSM own their states through unique_ptr, whereas FiniteStateMachine works with states that
 * belong to the test. Entering, updating and switching are separate calls, and the tests fix what
 * happens when one comes before another.
 */
#include "framework/fsm/FiniteStateMachine.h"
#include "framework/fsm/HFSM.h"
#include "framework/fsm/ZkStateMachine.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

// Outlives each test, so a test has to empty it before it starts to compare.
std::string notes;
std::string Take() { return std::exchange(notes, {}); }

struct Way : ZkTransition {
    using ZkTransition::ZkTransition;
    bool isOpen = false, isReady = true;
    // The comma notes the question first and then answers with isOpen. isReady is a second gate,
    // asked for through OnCompleteCallBack.
    bool OnCheck() override { return notes += Name + "? ", isOpen; }
    bool OnCompleteCallBack() override { return isReady; }
};

struct State : ZkState {
    using ZkState::ZkState;
    // The base is called first, as PreState and NextState are checked later and these overrides do
    // not set them.
    void OnEnter(ZkState* prev) override { ZkState::OnEnter(prev), notes += "in:" + Name + " "; }
    void OnExit(ZkState* next) override { ZkState::OnExit(next), notes += "out:" + Name + " "; }
    void OnUpdate(float) override { notes += "step "; }
};

struct UnitStates : testing::Test {
    UnitStates() { Take(); }
    State& Add(const char* name) { return static_cast<State&>(machine.AddState(std::make_unique<State>(name))); }
    Way& Connect(const char* name, ZkState& from, ZkState* to) {
        auto way = std::make_unique<Way>(name, &from, to);
        // Taken before the move: the transition goes to its state, but stays at the same address.
        Way& added = *way;
        from.AddTransition(std::move(way));
        return added;
    }

    ZkStateMachine machine;
};

}   // namespace

TEST_F(UnitStates, EachStepLooksAtOneTransitionInTurn) {
    State &idle = Add("idle"), &march = Add("march");
    Connect("a", idle, &march);
    Way& b = Connect("b", idle, &march);
    Connect("c", idle, &march);
    machine.SetCurState(&idle);
    machine.OnUpdate(0.1f);
    EXPECT_EQ(Take(), "");   // not entered yet
    machine.OnEnter(nullptr);
    for (int i = 0; i < 5; ++i) machine.OnUpdate(0.1f);
    // The first step asks nothing, then each asks one transition before it updates the state: b,
    // c, a and b again. With three transitions, an open one may wait up to three steps for its
    // turn.
    EXPECT_EQ(Take(), "in:idle step b? step c? step a? step b? step ");
    // Five steps of 0.1 s. The update before OnEnter is not counted.
    EXPECT_FLOAT_EQ(idle.Timer(), 0.5f);

    b.isOpen = true;
    b.isReady = false;
    for (int i = 0; i < 4; ++i) machine.OnUpdate(0.1f);
    // Once b is open but not ready, the machine asks b again in each step and no longer updates
    // the state.
    EXPECT_EQ(Take(), "c? step a? step b? b? ");   // held until it is ready
    b.isReady = true;
    machine.OnUpdate(0.1f);
    EXPECT_EQ(Take(), "b? out:idle in:march ");
    EXPECT_EQ(march.PreState(), &idle);
    EXPECT_EQ(idle.NextState(), &march);
    machine.OnUpdate(0.1f);
    // march has no transitions, and in this step its update is not called either.
    EXPECT_EQ(Take(), "");   // nowhere to go
}

TEST_F(UnitStates, SwitchingLeavesAndEnters) {
    State &idle = Add("idle"), &dead = Add("dead");
    machine.SwitchState(&idle);
    machine.SwitchState(nullptr);
    machine.SwitchState(&dead);
    machine.SwitchState(&dead);
    // Null leaves idle without entering anything, so dead is entered with no exit before it.
    // Switching to the current state leaves and enters it again.
    EXPECT_EQ(Take(), "in:idle out:idle in:dead out:dead in:dead ");
    EXPECT_EQ(machine.GetStateWithName("dead"), &dead);
    dead.Tag = "end";
    EXPECT_EQ(machine.GetStateWithTag("end"), &dead);
    EXPECT_TRUE(machine.RemoveState(dead));
    // Removing the current state moves the machine to the one that is left, without any call to
    // OnExit or OnEnter.
    EXPECT_EQ(machine.CurState(), &idle);
    EXPECT_EQ(Take(), "");
}

TEST_F(UnitStates, AClearedMachineHasNoStateLeft) {
    machine.SwitchState(&Add("idle"));
    machine.Clear();
    // Clear destroys the states the machine owned, so the update must no longer reach the former
    // current one.
    machine.OnUpdate(0.1f);
    EXPECT_FALSE(machine.CurState() || machine.GetStateWithName("idle"));
}

TEST(FiniteStateMachine, ChangesOnlyOnceItWasStarted) {
    // The states are declared before the machine, which refers to them without owning them, and so
    // outlive it.
    struct Simple : BaseState {
        using BaseState::BaseState;
        void OnEnter(BaseState*) override { notes += "in:" + Name + " "; }
        void OnExit(BaseState*) override { notes += "out:" + Name + " "; }
    } day("day"), night("night");
    Take();
    FiniteStateMachine machine(day);
    machine.AddState(night);
    ExpectLog("状态night已存在， 无法添加");
    machine.AddState(night);

    // Before Start the old state is left but the new one is not entered yet; Start makes up for
    // that, which is why "in:night" comes first in the next check.
    machine.ChangeState(&night);
    EXPECT_EQ(Take(), "out:day ");
    machine.Start();
    const auto dawn = std::make_shared<BaseTransition>();
    dawn->FromState = &night;
    dawn->ToState = &day;
    night.AddTransition(dawn);
    ExpectLog("转换FromState必须是本状态");
    // dawn leads away from night, so day refuses it with a log line.
    day.AddTransition(dawn);
    machine.Pause();
    machine.OnUpdate();
    machine.Resume();
    // A plain BaseTransition lets the change through, so this update leads from night to day; Exit
    // then leaves day.
    machine.OnUpdate();
    machine.Exit();
    EXPECT_EQ(Take(), "in:night out:night in:day out:day ");

    EXPECT_EQ(machine.GetStateByName("night"), &night);
    machine.RemoveState(night);
    EXPECT_FALSE(machine.GetStateByName("night"));
    ExpectLog("状态night不存在");
    machine.RemoveState(night);
}

TEST(HFSM, StartsInItsStateAndNeverKeepsARemovedOne) {
    // Drops what earlier tests have left in the shared string.
    Take();
    HFSM machine("crab", std::make_unique<State>("hide"));
    machine.OnEnter(nullptr);
    EXPECT_EQ(Take(), "in:hide ");

    ZkState& hide = *machine.CurState();
    ZkState& walk = machine.AddState(std::make_unique<State>("walk"));
    // pinch was neither current nor default, so removing it changes neither.
    machine.RemoveState(machine.AddState(std::make_unique<State>("pinch")));
    EXPECT_EQ(machine.DefaultState(), &hide);
    // hide is both current and default. Both roles pass to walk, and the reference to hide must
    // not be used afterwards.
    machine.RemoveState(hide);
    EXPECT_EQ(machine.CurState(), &walk);
    EXPECT_EQ(machine.DefaultState(), &walk);
}
