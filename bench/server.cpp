// The game server with a crowd: 200 players who save every five seconds are 40 saves a second.
#include "Ratio.h"

#include "data/save/SaveFormat.h"
#include "engine/json/JsonWriter.h"
#include "engine/storage/Files.h"
#include "server/GameServer.h"

#include <httplib.h>
#include <malloc.h>
#include <unistd.h>

#include <thread>

namespace {

constexpr int players = 200, clients = 40;
const std::string key(32, 'k');

std::vector<std::string> BatchesWith(const std::string& tableName) {
    std::vector<std::string> batches;
    for (int player = 0; player < players; ++player) {
        engine::JsonWriter batch;
        batch.BeginObject().Key("uid").Write("player" + std::to_string(player)).Key("data").BeginObject();
        for (int table = 0; table < 5; ++table)
            batch.Key(tableName + std::to_string(table)).Write(std::string(4000, 't'));
        batches.push_back(game::ToBatch(batch.EndObject().EndObject().Take(), key));
    }
    return batches;
}

void SendAll(const std::string& address, const std::vector<std::string>& batches) {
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
    bool isMet = false;
    {
        server::Settings settings;
        settings.Folder = folder;
        settings.DataKey = key;
        const server::GameServer server(std::move(settings));
        const std::vector<std::string> saved = BatchesWith("Table"), refused = BatchesWith("no table's name ");

        // The floor is what no server can avoid: reading all batches, and one write for each of a client's saves, since
        // a client sends the next one only after the answer. Each round times it anew, because the same disk takes one
        // millisecond for a synced write when it is idle, and ten when others use it.
        std::vector<double> ratios, times, heaps;
        for (int round = 0; round < 15; ++round) {
            const double together = bench::Median(1, 1, [&] { SendAll(server.Address(), saved); });
            const double reading = bench::Median(1, 1, [&] { SendAll(server.Address(), refused); });
            const double writing = bench::Median(1, players / clients, [&] {
                static_cast<void>(engine::WriteFile(folder / "floor", std::string(20'000, 'f')));
            });
            ratios.push_back(together / (reading + writing * players / clients));
            times.push_back(together);
            heaps.push_back(double(mallinfo2().uordblks) / 1e6);
        }
        const bool areTogether = bench::Report("200 players save at once", bench::Middle(ratios), 3,
                                               "x reading the batches and five writes");
        // Five times what such a crowd needs, on any machine.
        isMet = bench::Report("the time of that", bench::Middle(times) / 1e9, 1, "seconds") && areTogether;
        isMet &= bench::Report("memory gained by 5,600 requests", heaps.back() - heaps.front(), 0.5, "MB");
    }
    std::filesystem::remove_all(folder);
    return isMet ? 0 : 1;
}
