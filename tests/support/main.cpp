/*
 * Runs the tests and fails a test whose logged errors differ from those it announced. A log
 * listener hands lines to Hear, which ticks off an expectation or stores the line as unexpected.
 * LogWatch clears both lists when a test starts and turns what is left into failures when it ends.
 * One mutex guards the two lists.
 */
#include "support/ExcuseLog.h"
#include "support/ExpectLog.h"
#include "support/TempFolder.h"

#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <string>
#include <vector>

namespace {

struct Expected {
    std::string part;
    bool seen = false;
};
std::mutex mutex;
std::vector<Expected> expected;
std::vector<std::string> unexpected;

void Hear(engine::LogLevel level, std::string_view line) {
    if (level < engine::LogLevel::Error) return;
    std::lock_guard lock(mutex);
    Expected* match = nullptr;
    // An entry not yet seen wins over a seen one, so two equal expectations need two lines. A
    // third such line lands on a seen entry and still passes.
    for (Expected& e : expected)
        if (line.find(e.part) != std::string_view::npos && (!match || match->seen)) match = &e;
    if (match)
        match->seen = true;
    else
        unexpected.emplace_back(line);
}

class LogWatch : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        std::lock_guard lock(mutex);
        expected.clear();
        unexpected.clear();
    }

    void OnTestEnd(const testing::TestInfo&) override {
        std::lock_guard lock(mutex);
        for (const std::string& line : unexpected) ADD_FAILURE() << "error line nobody expected: " << line;
        for (const Expected& e : expected)
            if (!e.seen) ADD_FAILURE() << "expected error line never came: " << e.part;
    }
};

}   // namespace

void ExpectLog(std::string part) {
    std::lock_guard lock(mutex);
    expected.push_back({std::move(part)});
}

// Works on lines already heard: it drops each stored copy that equals the whole line, where
// ExpectLog takes a part in advance.
void ExcuseLog(const std::string& line) {
    std::lock_guard lock(mutex);
    std::erase(unexpected, line);
}

int main(int argc, char** argv) {
    std::filesystem::current_path(R7_SOURCES);   // fixtures and content are named from there
    const TempFolder home;                       // of a run that names no folder
    setenv("XDG_DATA_HOME", home.Path().c_str(), true);
    setenv("LC_ALL", "C", true);   // the game starts in English
    testing::InitGoogleTest(&argc, argv);
    // The listener list owns the watch. End events run in reverse order, so its failures are added
    // before the default printer reports the result.
    testing::UnitTest::GetInstance()->listeners().Append(new LogWatch);
    const engine::LogListener listener(Hear);
    const int result = RUN_ALL_TESTS();
    // Without this, a filter that selects nothing could end as a success.
    if (testing::UnitTest::GetInstance()->test_to_run_count() > 0 || GTEST_FLAG_GET(list_tests)) return result;
    std::puts("No test fits the filter.");
    return 1;
}
