#include "framework/tool/TaskQueue.h"

#include "engine/core/task/Loop.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <stdexcept>
#include <thread>

using namespace game;

namespace {

struct TaskQueueTest : testing::Test {
    bool Play(const engine::Task<>& task) {
        for (int i = 0; i < 10'000 && !task.IsDone(); ++i) {
            loop.Frame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return task.IsDone();
    }

    engine::Loop loop{engine::Loop::Time::Virtual};
    std::atomic<int> running = 0, most = 0, done = 0;
    TaskQueue::Job job = [this](std::stop_token) {
        const int now = ++running;
        for (int known = most; now > known && !most.compare_exchange_weak(known, now);) continue;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        --running;
        ++done;
    };
};

}   // namespace

TEST_F(TaskQueueTest, RunsSomeAtOnceUntilNoneIsLeft) {
    ExpectLog("torn sail");
    TaskQueue queue(2, 6);
    const TaskQueue::Job failing = [](std::stop_token) { throw std::runtime_error("torn sail"); };
    EXPECT_TRUE(queue.Queue(failing));
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(queue.Queue(job));
    EXPECT_FALSE(queue.Queue(job));
    EXPECT_EQ(queue.GetQueueCount(), 6u);
    EXPECT_TRUE(Play(queue.Process()));
    EXPECT_EQ(done, 5);
    EXPECT_LE(most, 2);
    EXPECT_EQ(queue.GetRunningCount(), 0u);
}

TEST_F(TaskQueueTest, CancelledJobsNeverStartOrEndSoon) {
    TaskQueue queue(1, 10);
    const TaskQueue::Job endless = [](std::stop_token token) {
        while (!token.stop_requested()) std::this_thread::yield();
    };
    queue.Queue(endless);
    queue.Queue(job)->request_stop();
    queue.Queue(job);
    const engine::Task<> process = queue.Process();
    loop.Frame(0.01);
    EXPECT_EQ(queue.GetRunningCount(), 1u);
    queue.Cancel();
    EXPECT_EQ(queue.GetQueueCount(), 0u);
    EXPECT_TRUE(Play(process));
    EXPECT_EQ(done, 0);
    EXPECT_TRUE(queue.Process().IsDone());
}

TEST_F(TaskQueueTest, ADelayedCancelSparesLaterJobs) {
    TaskQueue queue(1, 10);
    const auto endless = queue.Queue([](std::stop_token token) {
        while (!token.stop_requested()) std::this_thread::yield();
    });
    queue.Queue(job);
    const engine::Task<> process = queue.Process();
    queue.Cancel(100);
    EXPECT_EQ(queue.GetQueueCount(), 0u);
    queue.Queue(job);
    loop.Frame(0.05);
    EXPECT_FALSE(endless->stop_requested());
    EXPECT_TRUE(Play(process));
    EXPECT_EQ(done, 1);
}

TEST_F(TaskQueueTest, InTheBackgroundOnlyItsOwnFailureIsReported) {
    int failures = 0;
    TaskQueue working(1, 5), stuck(0, 5);
    for (TaskQueue* queue : {&working, &stuck}) {
        queue->Queue(job);
        queue->ProcessBackground([&](const std::exception&) { ++failures; });
    }
    EXPECT_EQ(working.GetRunningCount(), 1u);
    EXPECT_TRUE(Play(working.Process()));
    EXPECT_EQ(done, 1);
    EXPECT_EQ(failures, 1);
}
