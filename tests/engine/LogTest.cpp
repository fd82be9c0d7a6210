/*
 * Checks that log lines are joined from their parts and reach a LogListener while it lives, and
 * that an error inside a listener stays away from the code that logs.
 */
#include "engine/core/Log.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using engine::LogLevel;

TEST(Log, JoinsValuesAndReachesListenersWhileTheyLive) {
    std::string heard;
    {
        const engine::LogListener listener([&](LogLevel, std::string_view line) { heard.append(line).append("|"); });
        // A null text adds nothing, and no separators are put between the parts.
        engine::Log(LogLevel::Log, "code ", 7, static_cast<const char*>(nullptr), " 重试");
        engine::SetLogLevel(LogLevel::Log, false);
        engine::Log(LogLevel::Log, "silent");
        // The setting isn't tied to the listener, so it must be switched back for later lines.
        engine::SetLogLevel(LogLevel::Log, true);
    }
    engine::Log(LogLevel::Log, "nobody listens");
    EXPECT_EQ(heard, "code 7 重试|");
}

TEST(Log, AFailingListenerDoesNotFailTheCaller) {
    // An int is no std::exception, so the log has to catch everything.
    const engine::LogListener listener([](LogLevel, std::string_view) { throw 1; });
    EXPECT_NO_THROW(engine::Log(LogLevel::Log, "line"));
}
