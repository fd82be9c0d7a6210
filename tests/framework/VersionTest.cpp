#include "framework/version/VersionManager.h"

#include "engine/core/task/Post.h"
#include "framework/FrameworkRun.h"
#include "framework/RegisterFramework.h"
#include "framework/ui/UIManager.h"
#include "framework/window/NetworkPromptWindow.h"
#include "support/ExpectLog.h"
#include "support/HttpPeer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <thread>

using namespace game;

namespace {

std::string Answer(const std::string& status, const std::string& body) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

class VersionTest : public testing::Test {
protected:
    VersionTest() {
        RegisterFramework();
        setenv("R7_VERSION_FILE", peer.Address("/r7/version").c_str(), true);
    }
    ~VersionTest() override { unsetenv("R7_VERSION_FILE"); }

    void PlayUntil(const std::function<bool()>& condition) {
        for (int i = 0; i < 5000 && !condition(); ++i) {
            run.Frames(1);
            if (engine::OutsideWork::IsAnyOpen()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(condition());
    }
    bool Check() {
        const auto ask = [](std::optional<bool>* same) -> engine::Task<> {
            *same = co_await VersionManager::CheckVersion();
        };
        std::optional<bool> same;
        Spawn(life, ask(&same));
        PlayUntil([&] { return same.has_value(); });
        return same.value_or(false);
    }

    FrameworkRun run;
    HttpPeer peer;
    engine::Life life;
};

}   // namespace

TEST_F(VersionTest, OnlyTheSameVersionPlays) {
    peer.Answer(Answer("200 OK", "1.0.0"), true);
    EXPECT_TRUE(Check());
    peer.Answer(Answer("200 OK", "1.0.0\n"), true);
    EXPECT_FALSE(Check());
    peer.Answer(Answer("200 OK", "1.0.1"), true);
    EXPECT_FALSE(Check());
    setenv("R7_VERSION_FILE", "", true);
    EXPECT_TRUE(Check());
}

TEST_F(VersionTest, AsksThePlayerToTryAgain) {
    ExpectLog("500");
    peer.Answer(Answer("500 Internal Server Error", "1.0.0"), true);
    const engine::Task<bool> check = VersionManager::CheckVersion();
    const auto prompt = [] { return ZaveDedi::UIMgr().GetWindow<NetworkPromptWinPresenter>(); };
    PlayUntil([&] { return prompt() != nullptr; });
    run.Frames(60);
    EXPECT_FALSE(check.IsDone());
    peer.Answer(Answer("200 OK", "1.0.0"), true);
    prompt()->Close();
    PlayUntil([&] { return check.IsDone(); });
}
