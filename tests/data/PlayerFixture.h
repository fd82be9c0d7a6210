#pragma once

#include "data/save/LocalDataManager.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/SceneLoad.h"
#include "framework/ZaveDedi.h"
#include "framework/time/TimeManager.h"
#include "support/PlayerStore.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>

// A new player on an empty device, with tables of the test's own. Restart() ends the game and starts it again.
class PlayerFixture : public testing::Test {
protected:
    explicit PlayerFixture(std::initializer_list<std::pair<const std::string, std::string>> texts) : tables(texts) {
        Restart();
    }

    void Restart() {
        game.reset();
        game.emplace(folder.Path());
        EXPECT_TRUE(game->store.InitDB());
        SetNow(now);
    }

    void SetNow(int64_t seconds) {
        now = seconds;
        game::TimeManager::SetSeconds(now);
    }

    // The scene that the game plays in.
    void EnterScene(const std::string& name) {
        engine::AddWorldContent();
        engine::Assets::AddBuiltIn(name + ".scene.json", R"({"Name": ")" + name + R"("})");
        const engine::SceneLoad load = engine::LoadScene(name);
        ASSERT_TRUE(game->PlayUntil([&] { return load.IsDone(); }));
    }

    // Notes the numbers of these events as they come, for as long as the result lives.
    struct Heard {
        std::vector<engine::AnyEventId> Events;
        std::vector<engine::Subscription> Subscriptions;
    };
    static std::unique_ptr<Heard> Hear(std::initializer_list<engine::AnyEventId> events) {
        auto heard = std::make_unique<Heard>();
        for (const engine::AnyEventId event : events)
            heard->Subscriptions.push_back(
                game::ZaveDedi::EventMgr().Add(event, [event, list = &heard->Events] { list->push_back(event); }));
        return heard;
    }

    static constexpr int64_t day = 86'400;
    int64_t now = 20'811 * day + 3600;   // 2026-12-24, 01:00 UTC

    TempFolder folder;
    TestTables tables;
    std::optional<PlayerStore> game;
};
