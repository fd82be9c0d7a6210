#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Result.h"
#include "engine/core/task/WorkerQueue.h"
#include "engine/storage/Changes.h"

#include <cstdint>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class TableFile;

// Tables in a folder on the device. A row is a string, stored under its table's name and a number.
//
// Rows are written through a Transaction. No frame waits for the disk: a database thread writes the commits in order,
// while reads already return the committed data. Main thread only.
//
//     Result<std::unique_ptr<Database>> opened = Database::Open(dataFolder, "player7");
//     if (!opened) return Log(LogLevel::Error, opened.Error());
//     Transaction save(**opened);
//     if (save.Put("Items_DB", 2, json)) save.Commit();
class Database {
public:
    using CommitFunction = Callback<void(const Result<>&)>;

    // Makes the folder `name` below `parent` when it is missing. The name holds letters, digits, "-" and "_" only. A
    // folder can be open once.
    static Result<std::unique_ptr<Database>> Open(const std::filesystem::path& parent, std::string_view name);
    static bool Exists(const std::filesystem::path& parent, std::string_view name);
    // Call it before Open, which may crash on a damaged file. Returns whether the file was damaged; it then stays in
    // the folder under another name, and Open starts an empty database.
    static Result<bool> MoveAsideIfDamaged(const std::filesystem::path& parent, std::string_view name);
    // Deletes the database and its folder. Don't call it while the database is open.
    static Result<> RemoveFolder(const std::filesystem::path& parent, std::string_view name);
    // For the end of the program.
    static void CloseAll();

    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Waits until all commits are on the disk. Every later call reports a failure.
    void Close();

    // A missing row is not a failure.
    Result<std::optional<std::string>> Get(std::string_view table, int32_t key) const;
    // Ascending.
    Result<std::vector<int32_t>> Keys(std::string_view table) const;
    bool HasTable(std::string_view table) const;

private:
    friend class Transaction;
    using ChangesPointer = std::shared_ptr<const Changes>;
    struct Pending {
        ChangesPointer changes;
        CommitFunction ended;
    };

    Database(std::filesystem::path folder, std::unique_ptr<TableFile> file);

    // `ended` is called by the writing thread.
    void Write(ChangesPointer changes, CommitFunction ended);
    void WritePending();

    // `own` are changes that only one transaction sees so far.
    Result<std::optional<std::string>> Get(const ChangesPointer& own, std::string_view table, int32_t key) const;
    Result<std::vector<int32_t>> Keys(const ChangesPointer& own, std::string_view table) const;
    bool HasTable(const ChangesPointer& own, std::string_view table) const;
    std::vector<std::shared_ptr<const TableChange>> Unwritten(const ChangesPointer& own, std::string_view table) const;

    std::filesystem::path _folder;
    std::unique_ptr<TableFile> _file;   // null once closed
    mutable std::mutex _mutex;          // guards _pending
    std::deque<Pending> _pending;       // committed, not yet in the file; oldest first
    WorkerQueue _worker;
};

// Changes that take effect together or not at all. Reads through the transaction see them at once, other reads after
// the commit. Without a commit nothing changes.
class Transaction {
public:
    explicit Transaction(Database& database) : _database(database) {}
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    // Makes the table when it is missing.
    Result<> Reserve(std::string_view table);
    // Inserts or replaces the row. A table name has 1 to 500 bytes, none of them zero; another one is refused.
    Result<> Put(std::string_view table, int32_t key, std::string value);
    void RemoveRow(std::string_view table, int32_t key);
    void ClearTable(std::string_view table);

    Result<std::optional<std::string>> Get(std::string_view table, int32_t key) const;
    Result<std::vector<int32_t>> Keys(std::string_view table) const;
    bool HasTable(std::string_view table) const;

    // `done` is called in a later frame, once the data survives a kill or could not be written. Without it, a failure
    // is logged. The transaction is empty afterwards.
    void Commit(Database::CommitFunction done = {});
    // The same, waiting for the disk.
    Result<> CommitNow();

private:
    TableChange* Change(std::string_view table);

    Database& _database;
    std::shared_ptr<Changes> _changes = std::make_shared<Changes>();
};

}   // namespace engine
