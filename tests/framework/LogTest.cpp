/*
 * Follows a log line to the places where it can end up: a listener, a developer's HTTP address and
 * the picture on the screen. GameLog gathers what passes the channel filter of Debugger and the
 * switch of ZKLiteLog. The last test runs a whole headless program instead, because the exception
 * display has to be drawn and tapped away.
 */
#include "engine/core/Log.h"

#include "engine/app/Run.h"
#include "engine/app/Screen.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Task.h"
#include "engine/diagnostics/Gui.h"
#include "engine/input/InputScript.h"
#include "framework/log/Debugger.h"
#include "framework/log/ExceptionCatcher.h"
#include "framework/log/LogClient.h"
#include "framework/log/ZKLiteLog.h"
#include "support/ExpectLog.h"
#include "support/HttpPeer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

using namespace game;

namespace {

struct GameLog : testing::Test {
    std::string Take() { return std::exchange(lines, {}); }

    engine::Loop loop{engine::Loop::Time::Virtual};
    std::string lines;
    // Declared after lines and therefore destroyed before it, so that no late message is written
    // into a dead string.
    engine::LogListener listener{[this](engine::LogLevel, std::string_view line) { (lines += line) += ' '; }};
};

}   // namespace

TEST_F(GameLog, ShowsTheChannelOfTheBuild) {
    // With DEFAULT enabled all three channels come through, with LE just DEFAULT and LE, with NONE
    // nothing.
    const std::pair<LogKey, const char*> cases[] = {
        {LogKey::DEFAULT, "DEFAULT LA LE "}, {LogKey::LE, "DEFAULT LE "}, {LogKey::NONE, ""}};
    for (const auto& [enabled, shown] : cases) {
        Debugger::SetEnabledKey(enabled);
        // The key is both channel and message, so a line that gets through names its own channel.
        for (const LogKey key : {LogKey::DEFAULT, LogKey::LA, LogKey::LE}) Debugger::Log(key, key);
        EXPECT_EQ(Take(), shown);
        for (const LogKey key : {LogKey::DEFAULT, LogKey::LA, LogKey::LE}) Debugger::LogWarning(key, key);
        EXPECT_EQ(Take(), shown);
    }
}

TEST_F(GameLog, SwitchedOffItStillTellsErrors) {
    ExpectLog("broken");
    ZKLiteLog::SetIsShowLog(false);
    engine::Log(engine::LogLevel::Log, "a", 1, "b");
    engine::Log(engine::LogLevel::Warning, "careful");
    engine::Log(engine::LogLevel::Error, "broken");
    // The switch is not part of the fixture, so it has to be turned on again before the test ends.
    ZKLiteLog::SetIsShowLog(true);
    engine::Log(engine::LogLevel::Log, "a", 1, "b");
    // Of the first three calls only the error is left. The parts of a message are joined without
    // spaces: "a", 1, "b" become "a1b".
    EXPECT_EQ(Take(), "broken a1b ");
}

TEST_F(GameLog, SendsItsLinesToADeveloper) {
    HttpPeer peer;
    peer.Answer("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n", true);
    LogClient::Init(peer.Address("/log"), true);
    engine::Log(engine::LogLevel::Warning, "the crew is hungry");
    // The loop's time is virtual but the connection is real, so each round gives it one frame and
    // a real millisecond. After 5000 rounds the test gives up and the check below fails, instead
    // of hanging.
    for (int i = 0; i < 5000 && peer.Received().find("hungry") == std::string::npos; ++i) {
        loop.Frame(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_NE(peer.Received().find(R"("LogInfo":"the crew is hungry","StackTrace":"","LogType":"Warning")"),
              std::string::npos)
        << peer.Received();
    LogClient::OnDestory();
}

TEST(ExceptionCatcher, ShowsTheLastExceptionUntilItWasRead) {
    ExpectLog("leak");
    engine::RunOptions options;
    options.Headless = true;
    engine::Program program(options);
    ExceptionCatcher::Initialize();
    // One pixel inside the display tells whether it is there; without it the picture is black at
    // that place.
    const auto isShown = [] { return engine::Screen::Picture().At(540, 300) != engine::Black; };
    program.Frame();
    EXPECT_FALSE(isShown());
    // Nothing is thrown: a log line of level Exception is enough to bring up the display.
    engine::Log(engine::LogLevel::Exception, "a leak");
    program.Frame();
    EXPECT_TRUE(isShown());
    // The script advances with the program's frames, so they must go on until it is done. One more
    // frame then draws the picture without the display.
    const engine::Task<> tap = engine::PlayInputScript("tap 550 1680");   // the button at its lower edge
    while (!tap.IsDone()) program.Frame();
    program.Frame();
    EXPECT_FALSE(isShown());
}
