/*
 * Wraps AIInterface in small tasks that behaviour trees run as their nodes. WithInterface finds
 * the AIBehaviors on the tree's object, and Action and Condition fetch the interface from it
 * whenever they run. Once the battle is gone, an action therefore does nothing and a condition
 * fails. The concrete tasks supply little more than Act or Ask, and many conditions only bind Asks
 * to one method; RegisterAITasks then makes them known to the engine.
 */
#include "battle/board/AITasks.h"

#include "battle/board/AIBehaviors.h"
#include "battle/core/BaseBattle.h"
#include "engine/ai/BehaviorTask.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "engine/text/Format.h"

// The trees name these classes.
namespace game::battle::ai {

template <class Task>
class WithInterface : public Task {
public:
    // Object comes from the template parameter, so `this->` delays its lookup and `template` marks
    // Get as a member template; without them this doesn't compile.
    void OnAwake() override { _behaviors = this->Object().template Get<AIBehaviors>(); }

protected:
    // Fetched on each use and not stored, because the pointer turns null when the battle goes.
    AIInterface* Interface() const { return _behaviors ? _behaviors->AIInterface() : nullptr; }

private:
    engine::Ref<AIBehaviors> _behaviors;
};

class Action : public WithInterface<engine::ActionTask> {
    virtual void Act(AIInterface& ai) = 0;
    // Side battles can't be seen, so their moves are logged. {0} is the battle and {1} the camp.
    virtual const char* LogText() const { return nullptr; }

    // Final, so that no task can leave out the null test or the log. The text is written before
    // Act and so tells what was tried, not whether it worked.
    void OnStart() final {
        AIInterface* ai = Interface();
        if (!ai) return;
        if (LogText() && ai->IsAutoChess())
            engine::Log(engine::LogLevel::Log,
                        engine::Format(LogText(), ai->Battle.GetDescription(), engine::NameOf(ai->Camp)));
        Act(*ai);
    }
};

class Condition : public WithInterface<engine::ConditionTask> {
    virtual bool Ask(const AIInterface& ai) const = 0;

    // A missing interface gives false even for a condition that negates its question, such as
    // CheckReserveCoinForCaptain.
    bool Check() final { return Interface() && Ask(*Interface()); }
};

// The method is a template argument, so a new question needs only one line below, as long as the
// method is const, takes nothing and returns bool.
template <bool (AIInterface::*Question)() const>
class Asks : public Condition {
    bool Ask(const AIInterface& ai) const override { return (ai.*Question)(); }
};

template <int... Turns>
class IsTurnOneOf : public Condition {
    // Folds into a chain of comparisons: for <1, 5> it is turn == 1 || turn == 5.
    bool Ask(const AIInterface& ai) const override { return ((ai.GetCurrentTurn() == Turns) || ...); }
};

// Lets a tree name a condition that fails each time it is checked.
class Never : public Condition {
    bool Ask(const AIInterface&) const override { return false; }
};

class CreateHeroByPos : public Action {
    void Act(AIInterface& ai) override { ai.CreateHero(false); }
    const char* LogText() const override { return "---{0} {1} 召唤英雄+位置策略"; }
};

// Passes true for a random block, where CombineHeroByPos passes false.
class CombineHero : public Action {
    void Act(AIInterface& ai) override { ai.CompoundHero(true); }
};

class CombineHeroByPos : public Action {
    void Act(AIInterface& ai) override { ai.CompoundHero(false); }
    const char* LogText() const override { return "--- {0} {1} 合成英雄+位置策略"; }
};

class ChangeHeroFull : public Action {
    void Act(AIInterface& ai) override { ai.ChangeHeroOfFull(); }
    const char* LogText() const override { return "---{0} {1} 置换英雄:格子满"; }
};

class ChangeHeroQuality : public Action {
    void Act(AIInterface& ai) override { ai.ChangeHeroOfNotFull(); }
    const char* LogText() const override { return "---{0} {1} 置换英雄：品质"; }
};

class UpgradeCaptain : public Action {
    void Act(AIInterface& ai) override { ai.UpgradeCaptain(); }
    const char* LogText() const override { return "---{0} {1} 升级船长"; }
};

class ReleaseCaptainSkill : public Action {
    void Act(AIInterface& ai) override { ai.DoCaptainSkill(); }
};

class SendEmoji : public Action {
public:
    engine::SharedFloat Priority;

private:
    void Act(AIInterface& ai) override { ai.SendEmoji(); }
    const char* LogText() const override { return "---{0} {1} 发表情"; }
    // Reads the shared value at each call, so a change counts the next time the priority is asked.
    float GetPriority() const override { return ValueOf(Priority); }
};
AUTHORED(SendEmoji, Priority)

class OpponentSurrender : public Action {
    void Act(AIInterface& ai) override {
        // Written for every kind of battle, and also when OpponentSurrender then declines, as it
        // does in auto-chess.
        engine::Log(engine::LogLevel::Log, "--- 投降");
        ai.OpponentSurrender();
    }
};

// Classes and not aliases, since an alias would bring no class name of its own for a tree to use.
class CheckCreateHero : public Asks<&AIInterface::CheckIsCanCreateHero> {};
class CheckHeroCombine : public Asks<&AIInterface::CheckHeroCombine> {};
class CheckBlockFull : public Asks<&AIInterface::CheckBlockFull> {};
class CheckChangeHeroMaxNum : public Asks<&AIInterface::CheckChangeHeroConditionOfFull> {};
class CheckChangeHeroQuality : public Asks<&AIInterface::CheckChangeHeroConditionOfNotFull> {};
class CheckUpgradeCaptain : public Asks<&AIInterface::CheckUpgradeCaptain> {};
class CheckCaptainSkill : public Asks<&AIInterface::CheckCaptainSkill> {};
class HurtLastTurn : public Asks<&AIInterface::BeHurtLastTurn> {};
class CheckSelfTurn : public Asks<&AIInterface::CheckSelfTurn> {};
// Turn 5 passes this check alone, turn 7 only the next one, and turn 15 both.
class CheckTurnCount : public IsTurnOneOf<1, 5, 10, 15, 20> {};
class CheckAttackTurnCount : public IsTurnOneOf<7, 9, 11, 13, 15, 17, 19> {};
class CheckSelectSkill : public Never {};
class CheckRoundShowTime : public Never {};

// Succeeds while the silver is not needed for a captain level.
class CheckReserveCoinForCaptain : public Condition {
    bool Ask(const AIInterface& ai) const override { return !ai.CheckUpgradeCaptain(); }
};

}   // namespace game::battle::ai

void game::battle::RegisterAITasks() {
    using namespace ai;
    // A new task must be added to these lists too; defining its class doesn't make it known. The
    // shared bases stay out, as they are only derived from.
    engine::BehaviorTasks::Add<CreateHeroByPos, CombineHero, CombineHeroByPos, ChangeHeroFull, ChangeHeroQuality,
                               UpgradeCaptain, ReleaseCaptainSkill, SendEmoji, OpponentSurrender>();
    engine::BehaviorTasks::Add<CheckCreateHero, CheckHeroCombine, CheckBlockFull, CheckChangeHeroMaxNum,
                               CheckChangeHeroQuality, CheckUpgradeCaptain, CheckReserveCoinForCaptain,
                               CheckCaptainSkill, HurtLastTurn, CheckSelfTurn, CheckTurnCount, CheckAttackTurnCount,
                               CheckSelectSkill, CheckRoundShowTime>();
}
