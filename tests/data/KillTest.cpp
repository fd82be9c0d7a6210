#include "data/items/ItemsData.h"
#include "data/player/PlayerDB.h"
#include "framework/define/GameConfig.h"
#include "support/ChildProcess.h"
#include "support/PlayerStore.h"
#include "support/ServerProcess.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <gtest/gtest.h>

#include <sys/mman.h>

#include <array>
#include <atomic>
#include <random>

using game::GetData;
using game::ItemsData;
using game::PlayerDB;
namespace ItemId = game::GameConfig::ItemId;

namespace {

constexpr int players = 4, killsEach = 50;

// What a player did, seen from outside. Each step is a battle that earns 10 gold; after every seventh, 30 gold buy a
// ticket.
struct Report {
    std::atomic<int> moments;
    std::array<double, 1 << 16> time;
    std::array<int, 1 << 16> steps;
    int stepsAtStart;
    double longestWrite;
    std::atomic<bool> isPlaying, isSaveDue, isWrong;

    int LastStep() const { return moments > 0 ? steps[size_t(moments - 1)] : stepsAtStart; }
    void Add(double now, int stepsDone) {
        const int place = moments;
        time[size_t(place)] = now;
        steps[size_t(place)] = stepsDone;
        moments = place + 1;
    }
    int StepsBefore(double end) const {
        int found = stepsAtStart;
        for (int i = 0; i < moments && time[size_t(i)] < end; ++i) found = steps[size_t(i)];
        return found;
    }
};

void Step() {
    const int steps = ++GetData<PlayerDB>().CompleteTimes;
    GetData<ItemsData>().AddItem(ItemId::Gold, 10, "");
    if (steps % 7 != 0) return;
    GetData<ItemsData>().SubItem(ItemId::Gold, 30, "");
    GetData<ItemsData>().AddItem(ItemId::Ticket, 1, "");
}

// The data is a moment that there was: nothing is paid for and missing, or there and not paid for.
int StepsOfASoundMoment() {
    const int steps = GetData<PlayerDB>().CompleteTimes;
    EXPECT_EQ(GetData<ItemsData>().GetNumById(ItemId::Gold), 2500 + 10 * steps - 30 * (steps / 7));
    EXPECT_EQ(GetData<ItemsData>().GetNumById(ItemId::Ticket), steps / 7);
    return steps;
}

void StartUp(PlayerStore& player) {
    EXPECT_TRUE(player.store.InitDB());
    if (!player.store.CheckDBExists()) {
        EXPECT_TRUE(player.Wait(player.channel.LoadData()).Ok);
    } else if (player.store.CheckSaving()) {
        player.channel.SaveAllToServer();
    }
    player.channel.Start();
}

// Checks what the last kill left, and plays until the next one.
int PlayUntilKilled(PlayerStore& player, Report& report) {
    StartUp(player);
    const int steps = StepsOfASoundMoment();
    if (report.moments > 0) {
        const double end = report.time[size_t(report.moments - 1)];
        EXPECT_LE(steps, report.LastStep()) << "gained";
        EXPECT_GE(steps, report.StepsBefore(end - 1.1 - 2 * report.longestWrite)) << "lost";
    }
    report.isWrong = testing::Test::HasFailure();
    if (report.isWrong) return 1;

    report.stepsAtStart = steps;
    report.moments = 0;
    report.longestWrite = 0;
    report.isPlaying = true;
    for (double written = 0;;) {
        const double now = engine::Clock::UnscaledTime();
        if (!player.store.IsWriting()) written = now;
        report.longestWrite = std::max(report.longestWrite, now - written);
        Step();
        report.Add(now, GetData<PlayerDB>().CompleteTimes);   // the next frame may write it
        report.isSaveDue = now - report.time[0] > 1.1 + 2 * report.longestWrite;
        player.Frame();
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
}

void WaitFor(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition() && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::microseconds(200));
}

// Plays on one phone that is killed again and again; tablets and a last look tell what the server has.
void PlayOnDyingPhone(const std::string& user, const std::filesystem::path& folder, const std::string& server) {
    void* memory = mmap(nullptr, sizeof(Report), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(memory, MAP_FAILED);
    auto& report = *new (memory) Report();

    std::seed_seq seed(user.begin(), user.end());
    std::mt19937 random(seed);
    int played = 0;
    for (int kill = 0; kill < killsEach && !testing::Test::HasFailure(); ++kill) {
        {
            ChildProcess phone([&] {
                PlayerStore player(folder / "phone", server, user);
                return PlayUntilKilled(player, report);
            });
            // Every fourth may die while it starts, however slow the machine is.
            if (kill % 4 != 0) WaitFor([&] { return report.isPlaying || report.isWrong; });
            // And some live long enough for a save to be due.
            if (kill % 10 == 1) WaitFor([&] { return report.isSaveDue || report.isWrong; });
            std::this_thread::sleep_for(std::chrono::milliseconds(random() % 60));
            phone.Kill();
        }
        ASSERT_FALSE(report.isWrong) << "after kill " << kill;
        played += report.isPlaying.exchange(false);
        report.isSaveDue = false;
        if (kill % 10 != 0) continue;
        ChildProcess tablet([&] {
            PlayerStore player(folder / ("tablet" + std::to_string(kill)), server, user);
            StartUp(player);
            EXPECT_LE(StepsOfASoundMoment(), report.LastStep()) << "the server is ahead";
            return int(testing::Test::HasFailure());
        });
        EXPECT_EQ(tablet.Wait(), 0);
    }
    EXPECT_GT(played, killsEach / 2);

    std::vector<game::SavedText> onPhone, onTablet;
    {
        PlayerStore player(folder / "phone", server, user);
        StartUp(player);
        EXPECT_GT(StepsOfASoundMoment(), 0);
        EXPECT_TRUE(player.PlayUntil([&] { return !player.store.CheckSaving(); }));
        onPhone = player.store.StoredTexts();
    }
    {
        PlayerStore player(folder / "tablet", server, user);
        StartUp(player);
        onTablet = player.store.StoredTexts();
    }
    ASSERT_EQ(onPhone.size(), onTablet.size());
    for (size_t i = 0; i < onPhone.size(); ++i) EXPECT_EQ(onPhone[i].Json, onTablet[i].Json);
}

}   // namespace

TEST(Kill, AtAnyMomentCostsAtMostTheLastSecond) {
    const TestTables tables{{"Items", "ID\nint\n100001\n100003\n"},
                            {"Global", "ID^Key^Num\nint^string^string[][]\n1^R7DefaultDifficultyPoint^7\n"}};
    TempFolder folder;
    const ServerProcess server(folder / "server", {"--fault", "/api/data/saveData status 500 every 3"});
    std::vector<std::unique_ptr<ChildProcess>> playing;
    for (int i = 0; i < players; ++i) {
        const std::string user = "player" + std::to_string(i);
        playing.push_back(std::make_unique<ChildProcess>([&] {
            PlayOnDyingPhone(user, folder / user, server.Address());
            return int(HasFailure());
        }));
    }
    for (const auto& player : playing) EXPECT_EQ(player->Wait(), 0);
}
