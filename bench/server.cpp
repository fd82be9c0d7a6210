// The game server with a crowd: 200 players who save every five seconds are 40 saves a second.
#include "Ratio.h"

#include "data/save/SaveFormat.h"
#include "engine/json/JsonWriter.h"
#include "engine/storage/Files.h"
#include "server/GameServer.h"

#include <httplib.h>
#include <unistd.h>

#include <thread>

namespace {

constexpr int players = 200, clients = 40;
const std::string key(32, 'k');

std::string BatchOf(int player) {
    engine::JsonWriter batch;
    batch.BeginObject().Key("uid").Write("player" + std::to_string(player)).Key("data").BeginObject();
    for (int table = 0; table < 5; ++table) batch.Key("Table" + std::to_string(table)).Write(std::string(4000, 't'));
    return game::ToBatch(batch.EndObject().EndObject().Take(), key);
}

void SaveAll(const std::string& address, const std::vector<std::string>& batches) {
    std::vector<std::thread> threads;
    for (size_t client = 0; client < clients; ++client) {
        threads.emplace_back([&, client] {
            for (size_t player = client; player < batches.size(); player += clients)
                httplib::Client(address).Post("/api/data/saveData", batches[player], "text/plain");
        });
    }
    for (std::thread& thread : threads) thread.join();
}

}   // namespace

int main() {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
    bool isFast = false;
    {
        server::Settings settings;
        settings.Folder = folder;
        settings.DataKey = key;
        const server::GameServer server(std::move(settings));
        std::vector<std::string> batches;
        for (int player = 0; player < players; ++player) batches.push_back(BatchOf(player));

        const double together = bench::Median(9, 1, [&] { SaveAll(server.Address(), batches); });
        const double onDisk = bench::Median(
            25, 1, [&] { static_cast<void>(engine::WriteFile(folder / "floor", std::string(20'000, 'f'))); });
        isFast = bench::Report("200 players save at once", together / onDisk, 60, "x one file synced to the disk");
        std::printf("     %.0f saves a second\n", players / (together / 1e9));
    }
    std::filesystem::remove_all(folder);
    return isFast ? 0 : 1;
}
