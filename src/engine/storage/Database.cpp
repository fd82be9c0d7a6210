#include "engine/storage/Database.h"

#include "engine/core/Log.h"
#include "engine/core/collection/Reversed.h"
#include "engine/core/task/Post.h"
#include "engine/storage/Files.h"
#include "engine/storage/TableFile.h"

#include <map>
#include <set>

namespace engine {
namespace {

namespace fs = std::filesystem;

const Failure closedFailure{"the database is closed"};

// A file must not be opened twice by one process: closing one would end the locks of the other. The list lives for
// ever, since some databases are only closed while the process ends.
std::map<fs::path, Database*>& OpenDatabases() {
    static auto* databases = new std::map<fs::path, Database*>;
    return *databases;
}

bool IsTableName(std::string_view name) {
    return !name.empty() && name.size() <= TableFile::LongestName && name.find('\0') == name.npos;
}

}   // namespace

Result<std::unique_ptr<Database>> Database::Open(const fs::path& parent, std::string_view name) {
    if (!IsSafeFolderName(name)) return Failure{"the database folder has no proper name"};
    std::error_code error;
    fs::create_directories(parent / name, error);
    const fs::path folder = error ? fs::path() : fs::canonical(parent / name, error);
    if (error) return Failure{"cannot make the database folder: " + error.message()};
    if (OpenDatabases().contains(folder)) return Failure{"the database is already open"};

    auto file = TableFile::Open(folder);
    if (!file) return Failure{file.Error()};
    return std::unique_ptr<Database>(new Database(folder, std::move(*file)));
}

bool Database::Exists(const fs::path& parent, std::string_view name) {
    return IsSafeFolderName(name) && TableFile::Exists(parent / name);
}

Result<bool> Database::MoveAsideIfDamaged(const fs::path& parent, std::string_view name) {
    if (!Exists(parent, name)) return false;
    std::error_code error;
    if (OpenDatabases().contains(fs::weakly_canonical(parent / name, error))) return Failure{"the database is open"};
    return TableFile::MoveAsideIfDamaged(parent / name, TableFile::Tables::Made);
}

Result<> Database::RemoveFolder(const fs::path& parent, std::string_view name) {
    if (!IsSafeFolderName(name)) return Failure{"the database folder has no proper name"};
    std::error_code error;
    if (OpenDatabases().contains(fs::weakly_canonical(parent / name, error))) return Failure{"the database is open"};
    fs::remove_all(parent / name, error);
    if (error) return Failure{"cannot remove the database: " + error.message()};
    return {};
}

void Database::CloseAll() {
    while (!OpenDatabases().empty()) OpenDatabases().begin()->second->Close();
}

Database::Database(fs::path folder, std::unique_ptr<TableFile> file)
    : _folder(std::move(folder)), _file(std::move(file)) {
    OpenDatabases()[_folder] = this;
}

Database::~Database() { Close(); }

void Database::Close() {
    if (!_file) return;
    _worker.Wait();
    _file.reset();
    OpenDatabases().erase(_folder);
}

Result<std::optional<std::string>> Database::Get(std::string_view table, int32_t key) const {
    return Get(nullptr, table, key);
}
Result<std::vector<int32_t>> Database::Keys(std::string_view table) const { return Keys(nullptr, table); }
bool Database::HasTable(std::string_view table) const { return HasTable(nullptr, table); }

void Database::Write(ChangesPointer changes, CommitFunction ended) {
    if (!_file) return ended(closedFailure);
    {
        std::lock_guard lock(_mutex);
        _pending.push_back({std::move(changes), std::move(ended)});
    }
    _worker.Add([this] { WritePending(); });
}

// Writes all pending commits at once, since each write costs milliseconds. If that fails, each is written alone, so
// that one bad commit doesn't fail the others.
void Database::WritePending() {
    std::vector<const Changes*> waiting;
    {
        std::lock_guard lock(_mutex);
        for (const Pending& commit : _pending) waiting.push_back(commit.changes.get());
    }
    if (waiting.empty()) return;   // an earlier job has written them
    const Result<> together = _file->Write(waiting);
    for (const Changes* changes : waiting) {
        const Result<> result = together || waiting.size() == 1 ? together : _file->Write({changes});
        std::unique_lock lock(_mutex);
        const CommitFunction ended = std::move(_pending.front().ended);
        _pending.pop_front();
        lock.unlock();
        ended(result);
    }
}

Result<std::optional<std::string>> Database::Get(const ChangesPointer& own, std::string_view table, int32_t key) const {
    if (!_file) return closedFailure;
    if (!IsTableName(table)) return {};
    for (const auto& change : Reversed(Unwritten(own, table))) {
        const auto row = change->rows.find(key);
        if (row != change->rows.end()) return row->second;
        if (change->isCleared) return {};
    }
    return _file->Get(table, key);
}

Result<std::vector<int32_t>> Database::Keys(const ChangesPointer& own, std::string_view table) const {
    if (!_file) return closedFailure;
    if (!IsTableName(table)) return {};
    // Before the file is read: what gets written in between is then seen twice, not missed.
    const auto unwritten = Unwritten(own, table);
    auto written = _file->Keys(table);
    if (!written || unwritten.empty()) return written;

    std::set<int32_t> keys(written->begin(), written->end());
    for (const auto& change : unwritten) {
        if (change->isCleared) keys.clear();
        for (const auto& [key, text] : change->rows) text ? void(keys.insert(key)) : void(keys.erase(key));
    }
    return std::vector<int32_t>(keys.begin(), keys.end());
}

bool Database::HasTable(const ChangesPointer& own, std::string_view table) const {
    if (!_file || !IsTableName(table)) return false;
    for (const auto& change : Unwritten(own, table))
        if (change->isMade) return true;
    const Result<bool> isInFile = _file->HasTable(table);
    return isInFile && *isInFile;
}

// The changes that are not in the file yet, oldest first.
std::vector<std::shared_ptr<const TableChange>> Database::Unwritten(const ChangesPointer& own,
                                                                    std::string_view table) const {
    std::vector<std::shared_ptr<const TableChange>> found;
    const auto add = [&](const ChangesPointer& changes) {
        const auto change = changes->find(table);
        if (change != changes->end()) found.emplace_back(changes, &change->second);
    };
    {
        std::lock_guard lock(_mutex);
        for (const Pending& commit : _pending) add(commit.changes);
    }
    if (own) add(own);
    return found;
}

Result<> Transaction::Reserve(std::string_view table) {
    TableChange* change = Change(table);
    if (!change) return Failure{"a table has no proper name"};
    change->isMade = true;
    return {};
}

Result<> Transaction::Put(std::string_view table, int32_t key, std::string value) {
    TableChange* change = Change(table);
    if (!change) return Failure{"a table has no proper name"};
    change->isMade = true;
    change->rows[key] = std::move(value);
    return {};
}

void Transaction::RemoveRow(std::string_view table, int32_t key) {
    if (TableChange* change = Change(table)) change->rows[key] = std::nullopt;
}

void Transaction::ClearTable(std::string_view table) {
    TableChange* change = Change(table);
    if (!change) return;
    change->isCleared = true;
    change->rows.clear();
}

Result<std::optional<std::string>> Transaction::Get(std::string_view table, int32_t key) const {
    return _database.Get(_changes, table, key);
}
Result<std::vector<int32_t>> Transaction::Keys(std::string_view table) const { return _database.Keys(_changes, table); }
bool Transaction::HasTable(std::string_view table) const { return _database.HasTable(_changes, table); }

void Transaction::Commit(Database::CommitFunction done) {
    if (!done)
        done = [](const Result<>& result) {
            if (!result) Log(LogLevel::Warning, result.Error());
        };
    // The function is moved to the main thread, since its captures must be destroyed there.
    auto ended = [done = std::move(done)](const Result<>& result) mutable {
        Post([done = std::move(done), result] { done(result); });
    };
    _database.Write(std::exchange(_changes, std::make_shared<Changes>()), std::move(ended));
}

Result<> Transaction::CommitNow() {
    Result<> result;
    _database.Write(std::exchange(_changes, std::make_shared<Changes>()),
                    [&](const Result<>& ended) { result = ended; });
    _database._worker.Wait();
    return result;
}

TableChange* Transaction::Change(std::string_view table) {
    return IsTableName(table) ? &(*_changes)[std::string(table)] : nullptr;
}

}   // namespace engine
