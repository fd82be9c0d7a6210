#include "data/save/SaveFormat.h"
#include "engine/json/Json.h"
#include "support/ServerProcess.h"
#include "support/SignedClient.h"
#include "support/TempFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace {

constexpr int players = 200, threads = 20;
constexpr int savesEach = 5;   // a crowd that saves every five seconds is as busy as this for 25 seconds

std::string Name(int player) { return "player" + std::to_string(player); }

// Saves until the server has said that it has the number, as the game does.
void Save(const std::string& address, int player, int number) {
    const std::string text = fmt::format(R"({{"Number":{},"Filling":"{}"}})", number, std::string(2000, 'x'));
    const std::string batch =
        fmt::format(R"({{"uid":"{}","data":{{"Season_DB":{}}}}})", Name(player), engine::ToJsonText(text));
    const std::string body = game::ToBatch(batch, ServerProcess::DataKey);
    while (true) {
        const auto answer = httplib::Client(address).Post("/api/data/saveData", body, "text/plain");
        if (answer && answer->body.starts_with(R"({"code":0)")) return;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

int SavedNumber(const std::string& address, const std::string& player) {
    const auto answer = httplib::Client(address).Get("/api/data/loadData?uid=" + player);
    const auto reply = engine::ParseJson(answer->body).value();
    const auto snapshot = game::FromBatch(engine::Get<std::string>(reply, "data"), ServerProcess::DataKey);
    const auto tables = engine::ParseJson(snapshot.value_or("{}")).value();
    const auto text = engine::Get<std::string>(engine::Child(tables, "data"), "Season_DB");
    return engine::Get<int>(engine::ParseJson(text).value_or(engine::Json()), "Number");
}

}   // namespace

TEST(CrowdTest, KillingTheServerCostsNobodyASave) {
    TempFolder folder;
    ServerProcess server(folder.Path());
    std::atomic<int> confirmed = 0;
    std::vector<std::thread> crowd;
    for (int thread = 0; thread < threads; ++thread) {
        crowd.emplace_back([&, thread] {
            for (int number = 1; number <= savesEach; ++number)
                for (int player = thread; player < players; player += threads) {
                    Save(server.Address(), player, number);
                    ++confirmed;
                }
        });
    }
    for (const int moment : {players, 3 * players}) {
        while (confirmed < moment) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        server.Kill();
        server.Start();
    }
    for (std::thread& thread : crowd) thread.join();
    server.Kill();
    server.Start();
    for (int player = 0; player < players; ++player) EXPECT_EQ(SavedNumber(server.Address(), Name(player)), savesEach);
}

TEST(CrowdTest, ServersThatShareAFolderAreOneWorld) {
    TempFolder folder;
    const ServerProcess one(folder.Path()), other(folder.Path());
    const auto addPoints = [](const ServerProcess& server, const std::string& player) {
        SignedClient client(server.Address(), player, ServerProcess::AppKey);
        for (int battle = 0; battle < 30; ++battle) {
            const auto answer =
                client.Post("/api/auto_chess/upd",
                            {{"tag", "7"}, {"rank_value", "1"}, {"check_time", player + std::to_string(battle)}});
            ASSERT_EQ(answer->status, 200);
        }
    };
    std::vector<std::thread> crowd;
    for (const char* player : {"1", "2", "3", "4"}) crowd.emplace_back(addPoints, std::cref(one), player);
    crowd.emplace_back(addPoints, std::cref(other), "5");
    for (std::thread& player : crowd) player.join();
    SignedClient client(one.Address(), "1", ServerProcess::AppKey);
    const auto boards = engine::ParseJson(client.Get("/api/auto_chess/list", {{"tag", "7"}})->body).value();
    const engine::Json& list = engine::Child(engine::Child(boards, "data"), "rank_list");
    ASSERT_EQ(list.size(), 5u);
    for (const engine::Json& place : list) EXPECT_EQ(engine::Get<int>(place, "rank_value"), 30);
}
