#include "engine/storage/Database.h"

#include "engine/core/task/Loop.h"
#include "engine/core/task/Post.h"
#include "engine/storage/Files.h"
#include "support/ChildProcess.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>
#include <sched.h>
#include <sys/mman.h>
#include <sys/mount.h>
#include <sys/resource.h>

#include <atomic>
#include <csignal>
#include <fstream>
#include <random>
#include <thread>

using engine::Database;
using engine::Result;
using engine::Transaction;

namespace {

namespace fs = std::filesystem;
using Numbers = std::vector<int32_t>;

class DatabaseTest : public testing::Test {
protected:
    std::unique_ptr<Database> Open(std::string_view name = "player") {
        auto database = Database::Open(folder.Path(), name);
        if (!database) throw std::runtime_error(database.Error());
        return std::move(*database);
    }

    TempFolder folder;
};

}   // namespace

TEST_F(DatabaseTest, KeepsRowsByTableAndNumber) {
    {
        const auto database = Open();
        Transaction save(*database);
        for (const int32_t key : {7, -3, 0, INT32_MAX, INT32_MIN})
            ASSERT_TRUE(save.Put("Items_DB", key, std::to_string(key)));
        ASSERT_TRUE(save.Put("Items", 7, "another table"));
        ASSERT_TRUE(save.Put("Items", 8, ""));
        ASSERT_TRUE(save.Reserve("Empty"));
        ASSERT_TRUE(save.CommitNow());
    }
    const auto database = Open();
    EXPECT_EQ(*database->Keys("Items_DB"), (Numbers{INT32_MIN, -3, 0, 7, INT32_MAX}));
    EXPECT_EQ(*database->Get("Items_DB", -3), "-3");
    EXPECT_EQ(*database->Get("Items", 7), "another table");
    EXPECT_EQ(*database->Get("Items", 8), "");
    EXPECT_EQ(*database->Get("Items", 9), std::nullopt);
    EXPECT_TRUE(database->HasTable("Empty"));
    EXPECT_FALSE(database->HasTable("Ite"));
    EXPECT_EQ(*database->Keys("Ite"), Numbers{});
}

// The same steps are read back from the transaction, from commits that are still on their way, and from the file.
TEST_F(DatabaseTest, ReadsWhatWasWrittenWhereverItIs) {
    auto database = Open();
    const auto check = [](const auto& reader, const char* place) {
        EXPECT_EQ(*reader.Keys("Cleared"), (Numbers{2, 5})) << place;
        EXPECT_EQ(*reader.Get("Cleared", 1), std::nullopt) << place;
        EXPECT_EQ(*reader.Get("Cleared", 2), "new") << place;
        EXPECT_EQ(*reader.Keys("Thinned"), (Numbers{1, 3})) << place;
        EXPECT_TRUE(reader.HasTable("Cleared")) << place;
    };
    Transaction first(*database);
    for (const int32_t key : {1, 2, 3}) {
        ASSERT_TRUE(first.Put("Cleared", key, "old"));
        ASSERT_TRUE(first.Put("Thinned", key, "old"));
    }
    ASSERT_TRUE(first.CommitNow());

    Transaction second(*database);
    second.ClearTable("Cleared");
    ASSERT_TRUE(second.Put("Cleared", 5, "new"));
    ASSERT_TRUE(second.Put("Cleared", 2, "new"));
    second.RemoveRow("Thinned", 2);
    second.RemoveRow("Thinned", 9);
    check(second, "in the transaction");
    EXPECT_EQ(*database->Keys("Cleared"), (Numbers{1, 2, 3})) << "nobody else sees it before the commit";

    second.Commit();
    check(*database, "on its way");
    database.reset();
    database = Open();
    check(*database, "in the file");
}

TEST_F(DatabaseTest, WithoutCommitNothingChanges) {
    const auto database = Open();
    {
        Transaction given(*database);
        ASSERT_TRUE(given.Put("Items", 1, "lost"));
    }
    EXPECT_FALSE(database->HasTable("Items"));
}

TEST_F(DatabaseTest, ResultsArriveInALaterFrameInTheirOrder) {
    engine::Loop loop(engine::Loop::Time::Virtual);
    const auto database = Open();
    std::string arrived;
    for (const char name : {'a', 'b', 'c'}) {
        Transaction save(*database);
        ASSERT_TRUE(save.Put("Items", name, std::string(100'000, name)));
        save.Commit([&, name](const Result<>& result) { arrived += result ? name : '!'; });
    }
    database->Close();
    EXPECT_EQ(arrived, "");
    loop.Frame(0.01);
    EXPECT_EQ(arrived, "abc");
}

TEST_F(DatabaseTest, OneFolderIsOpenOnce) {
    const auto database = Open();
    const auto other = Open("other");
    EXPECT_EQ(Database::Open(folder.Path(), "player").Error(), "the database is already open");
    EXPECT_EQ(Database::RemoveFolder(folder.Path(), "player").Error(), "the database is open");

    Database::CloseAll();
    EXPECT_FALSE(database->Get("Items", 1));
    EXPECT_FALSE(Transaction(*database).CommitNow());
    EXPECT_TRUE(Database::Open(folder.Path(), "player"));
    EXPECT_TRUE(Database::Exists(folder.Path(), "player"));
    EXPECT_TRUE(Database::RemoveFolder(folder.Path(), "player"));
    EXPECT_FALSE(Database::Exists(folder.Path(), "player"));
    EXPECT_TRUE(Database::Exists(folder.Path(), "other"));
}

TEST_F(DatabaseTest, RefusesNamesThatLeadElsewhere) {
    std::ofstream(folder / "keep") << "x";
    for (const char* name : {"", ".", "..", "../up", "a/b", "/tmp", "a b", "名"}) {
        EXPECT_FALSE(Database::Open(folder.Path(), name)) << name;
        EXPECT_FALSE(Database::RemoveFolder(folder.Path(), name)) << name;
        EXPECT_FALSE(Database::Exists(folder.Path(), name)) << name;
    }
    EXPECT_TRUE(fs::exists(folder / "keep"));

    const auto database = Open();
    Transaction save(*database);
    for (const std::string& table : {std::string(), std::string("a\0b", 3), std::string(501, 't')}) {
        EXPECT_FALSE(save.Put(table, 1, "x"));
        EXPECT_EQ(*save.Get(table, 1), std::nullopt);
    }
    EXPECT_TRUE(save.Put(std::string(500, 't'), 1, "x"));
    EXPECT_TRUE(save.CommitNow());
}

TEST_F(DatabaseTest, AFolderWithoutRightsGivesAnErrorText) {
    std::ofstream(folder / "file") << "x";
    EXPECT_FALSE(Database::Open(folder / "file", "player"));

    fs::permissions(folder.Path(), fs::perms::owner_read | fs::perms::owner_exec);
    const auto openAsNobody = [&] {
        constexpr int nobody = 65534;
        EXPECT_TRUE(getuid() != 0 || setuid(nobody) == 0);
        EXPECT_EQ(Database::Open(folder.Path(), "player").Error(),
                  "cannot make the database folder: Permission denied");
        return int(HasFailure());
    };
    EXPECT_EQ(ChildProcess(openAsNobody).Wait(), 0);
    fs::permissions(folder.Path(), fs::perms::owner_all);
}

TEST_F(DatabaseTest, ADamagedFileGivesAnErrorText) {
    fs::create_directory(folder / "player");
    std::ofstream(folder / "player" / "data.mdb") << std::string(20'000, 'x');
    EXPECT_FALSE(Database::Open(folder.Path(), "player"));
}

// The check must never take a sound file for damaged, and what it lets through must have all its rows and take writes.
TEST_F(DatabaseTest, FlippedBitsAreFoundOrHarmless) {
    const fs::path file = folder / "player" / "data.mdb";
    const auto tableOf = [](size_t number) { return std::string(150, 't') + std::to_string(number); };
    constexpr size_t tables = 60;
    std::mt19937 random(5);
    const auto write = [&](size_t from, size_t to) {
        const auto database = Open();
        Transaction save(*database);
        for (size_t i = from; i < to; ++i) {
            save.ClearTable(tableOf(i));
            EXPECT_TRUE(save.Put(tableOf(i), 0, std::string(random() % (i % 8 == 0 ? 9000 : 600), 'v')));
        }
        EXPECT_TRUE(save.CommitNow());
    };
    for (size_t round = 0; round < 20; ++round) {
        write(round == 0 ? 0 : round * 2, round == 0 ? tables : round * 3);
        ASSERT_FALSE(*Database::MoveAsideIfDamaged(folder.Path(), "player")) << "round " << round;
    }

    const std::string sound = *engine::ReadFile(file);
    int found = 0;
    constexpr int rounds = 200;
    for (int round = 0; round < rounds; ++round) {
        std::string bytes = sound;
        for (int flips = 0; flips < 3;) {   // not in values or unused space: the structure is what can crash
            const size_t place = random() % bytes.size();
            if (place % 4096 > 160 && (bytes[place] == 'v' || bytes[place] == 't' || random() % 8 != 0)) continue;
            bytes[place] ^= char(1 << random() % 8);
            ++flips;
        }
        fs::remove_all(folder / "player");
        fs::create_directory(folder / "player");
        std::ofstream(file) << bytes;
        if (*Database::MoveAsideIfDamaged(folder.Path(), "player")) {
            ++found;
            continue;
        }
        {
            const auto database = Open();
            for (size_t i = 0; i < tables; ++i) ASSERT_EQ(database->Keys(tableOf(i))->size(), 1u) << "round " << round;
        }
        if (round % 5 == 0) write(0, tables);
    }
    EXPECT_GT(found, 0);
    EXPECT_LT(found, rounds);
}

TEST_F(DatabaseTest, AFullDiskGivesAnErrorTextAndLosesNothing) {
    const auto writeUntilFull = [&] {
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit limit{2 << 20, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
        auto database = Open();
        const auto fill = [&](Transaction& save, int32_t key, size_t size) {
            EXPECT_TRUE(save.Put("Items", key, std::string(size, 'x')));
        };
        const std::pair<int32_t, size_t> saves[] = {{0, 100'000}, {1, 3'000'000}, {2, 100'000}};
        for (const auto& [key, size] : saves) {
            Transaction save(*database);
            fill(save, key, size);
            save.Commit();
        }
        database.reset();
        database = Open();
        EXPECT_EQ(*database->Keys("Items"), (Numbers{0, 2})) << "none is lost with one that has no room";

        Transaction tooLarge(*database);
        fill(tooLarge, 3, 3'000'000);
        EXPECT_FALSE(tooLarge.CommitNow().Error().empty());
        limit.rlim_cur = RLIM_INFINITY;
        setrlimit(RLIMIT_FSIZE, &limit);
        fill(tooLarge, 3, 3'000'000);
        EXPECT_TRUE(tooLarge.CommitNow()) << "there is room again";
        return int(HasFailure());
    };
    EXPECT_EQ(ChildProcess(writeUntilFull).Wait(), 0);
}

// Whatever the last free page was needed for, the next start finds a sound database.
TEST_F(DatabaseTest, AFullDiskAtTheFirstStartDoesNoHarm) {
    constexpr int notAllowed = 77;
    const auto startOnFullDisk = [&] {
        if (unshare(CLONE_NEWNS) != 0 || mount("", "/", "", MS_REC | MS_PRIVATE, nullptr) != 0 ||
            mount("tmpfs", folder.Path().c_str(), "tmpfs", 0, "size=128k") != 0)
            return notAllowed;
        for (int freePages = 0; freePages < 8; ++freePages) {
            std::ofstream(folder / "filler") << std::string(4096 * (32 - freePages), 'x');
            const bool isOpened = bool(Database::Open(folder.Path(), "player"));
            EXPECT_TRUE(isOpened || freePages < 7);
            fs::remove(folder / "filler");
            EXPECT_TRUE(Database::Open(folder.Path(), "player")) << freePages << " pages were free";
            EXPECT_TRUE(Database::RemoveFolder(folder.Path(), "player"));
        }
        return int(HasFailure());
    };
    const int code = ChildProcess(startOnFullDisk).Wait();
    if (code == notAllowed) GTEST_SKIP() << "needs the right to mount";
    EXPECT_EQ(code, 0);
}

namespace {

// What the writer was doing, seen from outside.
struct Progress {
    std::atomic<int> begun;
    std::atomic<int> committed;
    std::atomic<bool> isOpen;
};

std::string RowOf(int version, int table) {
    return std::string(size_t(version * 7919 % 40'000 * table), char('a' + version % 26));
}

// Each version replaces all rows of the one before it.
void WriteVersion(Database& database, int version, Progress& progress) {
    progress.begun = version;
    Transaction save(database);
    for (int table = 0; table < 4; ++table) {
        const std::string name = "Table" + std::to_string(table);
        save.ClearTable(name);
        if (!save.Put(name, version, RowOf(version, table))) abort();
    }
    if (version % 3 != 0) return save.Commit();   // several on their way
    if (!save.CommitNow()) abort();
    progress.committed = version;
}

int VersionIn(const Database& database) {
    const auto keys = database.Keys("Table0");
    return keys->empty() ? 0 : keys->front();
}

void ExpectWhole(const Database& database, int version) {
    for (int table = 0; table < 4; ++table) {
        const std::string name = "Table" + std::to_string(table);
        ASSERT_EQ(*database.Keys(name), Numbers{version}) << name;
        ASSERT_EQ(*database.Get(name, version), RowOf(version, table)) << name;
    }
}

}   // namespace

TEST_F(DatabaseTest, SurvivesBeingKilledWhileItWrites) {
    auto* progress = static_cast<Progress*>(
        mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    std::mt19937 random(1);
    for (int killedInAWrite = 0; killedInAWrite < 200;) {
        progress->isOpen = false;
        ChildProcess writer([&] {
            const auto database = Open();
            progress->isOpen = true;
            for (int version = VersionIn(*database) + 1;; ++version) {
                WriteVersion(*database, version, *progress);
            }
            return 0;
        });
        // Every fourth may die while it opens. On a busy machine the others would never get further without this wait.
        const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(random() % 4 == 0 ? 0 : 5);
        while (!progress->isOpen && std::chrono::steady_clock::now() < patience)
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 10'000));
        writer.Kill();
        if (progress->begun == 0) continue;
        if (progress->begun > progress->committed) ++killedInAWrite;

        const auto database = Open();
        const int version = VersionIn(*database);
        ASSERT_GE(version, progress->committed);
        ASSERT_LE(version, progress->begun);
        if (version == 0) continue;
        ASSERT_NO_FATAL_FAILURE(ExpectWhole(*database, version));
    }
    munmap(progress, sizeof(Progress));
}
