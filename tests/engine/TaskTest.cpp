/*
 * Checks the coroutine tasks and the ways in which they end: by finishing, by an error, by the end
 * of their owner, by a cancelled token or by a completion. Tasks are spawned on a Life and write
 * letters into a text, so that its order shows when each part ran. Time is virtual and moves on
 * only when a test plays frames, 20 ms each unless told otherwise. The last test also uses real
 * worker threads.
 */
#include "engine/core/task/Task.h"

#include "engine/core/task/Completion.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Worker.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

#include <future>
#include <stdexcept>

using namespace engine;

namespace {

// Notes its name when it goes.
struct Farewell {
    std::string& notes;
    std::string name;
    ~Farewell() { notes += name; }
};

// The innermost of three nested tasks. It waits once before it throws, so the error travels up
// through tasks that are already suspended.
Task<int> Three(std::string& notes) {
    const Farewell farewell{notes, "3"};
    co_await NextFrame();
    throw std::runtime_error("too deep");
}
Task<int> Two(std::string& notes) {
    const Farewell farewell{notes, "2"};
    co_return co_await Three(notes);
}
Task<> One(std::string& notes) {
    const Farewell farewell{notes, "1"};
    co_await Two(notes);
}

// A cancelled token makes the delay throw, so the name is then not written. The name is taken by
// value because the task outlives the call.
Task<> Note(std::string& notes, double ms, std::string name, CancelToken token = {}) {
    co_await Delay(ms, token);
    notes += name;
}

class TaskTest : public testing::Test {
protected:
    Loop loop{Loop::Time::Virtual};
    std::string notes;

    void Frames(int count, double seconds = 0.02) {
        for (int i = 0; i < count; ++i) loop.Frame(seconds);
    }
};

}   // namespace

TEST_F(TaskTest, RunsToItsFirstWaitInsideTheCallAndWaitsEndInOrder) {
    const auto step = [](std::string& out) -> Task<> {
        out += "a";
        co_await NextFrame();
        out += "c";
    };
    Life life;
    Spawn(life, step(notes));
    // Written after the spawn, yet it follows the a: a task runs inside Spawn up to its first
    // wait.
    notes += "b";
    Spawn(life, Note(notes, 60, "e"));
    Spawn(life, Note(notes, 41, "f"));   // due in the same frame, but began later
    // Even a delay of 0 ends in the next frame and not inside the call.
    Spawn(life, Note(notes, 0, "d"));
    EXPECT_EQ(notes, "ab");
    Frames(1);
    EXPECT_EQ(notes, "abcd");
    Frames(1);
    EXPECT_EQ(notes, "abcd");
    Frames(1);
    // After three frames 60 ms have passed, which ends both the wait of 60 and that of 41. Among
    // waits due in the same frame the one that began first goes first.
    EXPECT_EQ(notes, "abcdef");
}

TEST_F(TaskTest, AnErrorComesUpThroughThreeLevelsAndIsLoggedOnce) {
    ExpectLog("too deep");
    Life life;
    Spawn(life, One(notes));
    Frames(2);
    // The innermost task is unwound first.
    EXPECT_EQ(notes, "321");
}

TEST_F(TaskTest, TheEndOfTheOwnerDestroysTheWholeChain) {
    {
        Life life;
        Spawn(life, One(notes));
        EXPECT_EQ(notes, "");
    }
    // All three are gone before a frame has passed. The order is left open here.
    EXPECT_EQ(notes.size(), 3u);
    // The wait that was pending would end now and must not wake a destroyed task.
    Frames(2);
}

TEST_F(TaskTest, ATaskThatEndsItsOwnOwnerStopsAtItsNextWait) {
    struct Owner {
        std::string& notes;
        Life life;
        Task<> Inner() {
            // Ends the life that this very task hangs on. The code up to the next wait still runs,
            // so the a is written, but nothing after the wait is.
            life.Renew();
            notes += "a";
            co_await NextFrame();
            notes += "never";
        }
        Task<> Outer(bool waitsFirst) {
            const Farewell farewell{notes, "b"};
            if (waitsFirst) co_await NextFrame();
            co_await Inner();
            notes += "never";
        }
    };
    Owner owner{notes, {}};
    Spawn(owner.life, owner.Outer(true));
    Frames(3);
    EXPECT_EQ(notes, "ab");
    Spawn(owner.life, owner.Outer(false));   // the life ends before the task is tied to it
    // The task is cleaned up inside Spawn, so its farewell is there without a frame.
    EXPECT_EQ(notes, "abab");
    Frames(3);
    EXPECT_EQ(notes, "abab");
}

TEST_F(TaskTest, FiveHundredWaitsEndInOneCancel) {
    struct Count {
        int cancelled = 0, guards = 0, later = 0;
    } count;
    // Each kind waits in its own way: for a time, for a condition, or in an inner task that has no
    // token itself and gets it from WithToken.
    const auto wait = [](Count& c, CancelToken token, int kind) -> Task<> {
        struct Guard {
            int& guards;
            ~Guard() { ++guards; }
        } guard{c.guards};
        try {
            if (kind == 0) co_await Delay(1e6, token);
            if (kind == 1) co_await Until([] { return false; }, token);
            if (kind == 2) co_await WithToken([]() -> Task<> { co_await NextFrame(), co_await Delay(1e6); }(), token);
        } catch (const Cancelled&) {
            ++c.cancelled;
        }
        const bool isOver = co_await Quiet(NextFrame(token));   // a wait on a cancelled token ends at once
        if (!isOver) ++c.later;
    };
    CancelSource source;
    Life life;
    for (int i = 0; i < 500; ++i) Spawn(life, wait(count, source.Token(), i % 3));
    Frames(3);
    source.Cancel();
    // Checked without another frame, so all 500 tasks must have run to their end inside Cancel.
    EXPECT_EQ(count.cancelled, 500);
    EXPECT_EQ(count.guards, 500);
    EXPECT_EQ(count.later, 500);
    // Makes the source usable again after a cancel.
    source.Fresh();
    EXPECT_FALSE(source.IsCancelled());
}

TEST_F(TaskTest, ASourceCanBeCancelledAfterATime) {
    CancelSource source;
    source.CancelAfter(100);
    Life life;
    Spawn(life, Note(notes, 50, "a", source.Token()));
    Spawn(life, Note(notes, 200, "b", source.Token()));
    // 80 ms: past the first delay of 50, before the cancel at 100.
    Frames(4);
    EXPECT_FALSE(source.IsCancelled());
    // 280 ms in all, so the second task would have written its letter at 200 had it not been
    // cancelled.
    Frames(10);
    EXPECT_TRUE(source.IsCancelled());
    EXPECT_EQ(notes, "a");
}

TEST_F(TaskTest, ATokenFromOutsideEndsTheRunningTaskAtItsNextWait) {
    CancelSource source;
    // Gets a copy of the source; cancelling the copy also cancels the token taken from the
    // original.
    const auto inner = [](CancelSource s, std::string& out) -> Task<> {
        co_await NextFrame();
        s.Cancel();
        out += "a";
        co_await NextFrame();
        out += "never";
    };
    Life life;
    Spawn(life, WithToken(inner(source, notes), source.Token()));
    Frames(3);
    EXPECT_EQ(notes, "a");
}

TEST_F(TaskTest, CompletionsEndTheirWaitersInsideTheCall) {
    const auto wait = [](Completion<int> completion, std::string& out) -> Task<> {
        try {
            out += std::to_string(co_await completion);
        } catch (const Cancelled&) {
            out += "cancelled";
        } catch (const std::exception& error) {
            out += error.what();
        }
    };
    Life life;
    Completion<int> first;
    Spawn(life, wait(first, notes));
    Spawn(life, wait(first, notes));
    first.Resolve(1);
    // The first result counts and later ones are ignored: both waiters have already written their
    // 1 when Resolve returns.
    first.Resolve(2);
    EXPECT_EQ(notes, "11");

    Completion<int> second;
    Spawn(life, wait(second, notes));
    second.Fail(std::make_exception_ptr(std::runtime_error("x")));
    EXPECT_EQ(notes, "11x");
}

TEST_F(TaskTest, ACompletionThatNobodyCanResolveAnyMoreCancelsItsWaiters) {
    // Takes a pointer, because a copy inside the waiting task would itself be one that could still
    // resolve it.
    const auto wait = [](Completion<>* completion, std::string& out) -> Task<> {
        const bool isResolved = co_await Quiet(*completion);
        if (!isResolved) out += "cancelled";
    };
    Life life;
    auto completion = std::make_unique<Completion<>>();
    Spawn(life, wait(completion.get(), notes));
    completion.reset();
    EXPECT_EQ(notes, "cancelled");
}

TEST_F(TaskTest, AllWaitsForEachAndRaisesTheFirstError) {
    // Static, so that the lambda below can use it without a capture.
    static const auto fail = [](double ms, const char* what) -> Task<> {
        co_await Delay(ms);
        throw std::runtime_error(what);
    };
    const auto all = [](std::string& out) -> Task<> {
        try {
            co_await All(fail(60, "first"), fail(20, "second"), Note(out, 100, "last,"));
        } catch (const std::exception& error) {
            out += error.what();
        }
    };
    Life life;
    Spawn(life, all(notes));
    Frames(4);
    // Both errors have happened by 80 ms, but All holds them back until the last task ends at 100.
    EXPECT_EQ(notes, "");
    Frames(1);
    // The first error is the first in the order of the arguments: the second task failed earlier,
    // at 20 ms.
    EXPECT_EQ(notes, "last,first");
}

TEST_F(TaskTest, AKeptTaskServesSeveralAndTellsThemWhenItIsDestroyed) {
    const auto make = []() -> Task<std::string> {
        co_await Delay(20);
        co_return "x";
    };
    const auto wait = [](Task<std::string>& task, std::string& out) -> Task<> {
        // Quiet tells whether the task finished instead of throwing. Only then is its value
        // fetched with another wait, which a destroyed task could not give.
        const bool isDone = co_await Quiet(task);
        if (isDone)
            out += co_await task;
        else
            out += "gone";
    };
    Life life;
    Task<std::string> kept = make();
    Spawn(life, wait(kept, notes));
    Spawn(life, wait(kept, notes));
    Frames(1);
    EXPECT_EQ(notes, "xx");
    kept = make();
    Spawn(life, wait(kept, notes));
    // Destroys the task while another still waits for it; that one is told so and goes on.
    kept = {};
    Frames(1);
    EXPECT_EQ(notes, "xxgone");
}

TEST_F(TaskTest, GameTimeStandsStillWithTheTimeScaleRealTimeDoesNot) {
    Clock::SetTimeScale(0);
    Life life;
    const auto real = [](std::string& out) -> Task<> {
        co_await DelayReal(100);
        out += "real";
    };
    Spawn(life, Note(notes, 20, "game"));
    Spawn(life, real(notes));
    // 200 ms of real time and none of game time.
    Frames(10);
    EXPECT_EQ(notes, "real");
    Clock::SetTimeScale(1);
    Frames(1);
    EXPECT_EQ(notes, "realgame");
}

TEST_F(TaskTest, ALongJobHoldsUpNoOtherOne) {
    std::promise<void> end;
    // Blocks its thread until the promise is fulfilled. The shared future can be copied along with
    // the job.
    const auto waitForEnd = [ended = end.get_future().share()] { ended.wait(); };
    const Task<> longJob = Worker(waitForEnd);
    for (int i = 0; i < 3; ++i) {
        const Task<> shortJob = Worker([] {});
        // Threads need real time, which the virtual loop does not give them, so each turn sleeps
        // for 1 ms. The limit of 3000 turns keeps a stuck job from hanging the test.
        for (int ms = 0; ms < 3000 && !shortJob.IsDone(); ++ms) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Frames(1);
        }
        EXPECT_TRUE(shortJob.IsDone());
    }
    EXPECT_FALSE(longJob.IsDone());
    // Lets the long job go, now that it has been seen running past all the short ones.
    end.set_value();
}
