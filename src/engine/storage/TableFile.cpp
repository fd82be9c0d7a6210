/*
 * Stores the rows of many tables in one LMDB tree, under keys that keep a table's rows together
 * and in number order. Write applies its whole list in a single transaction, while each read opens
 * a read-only one and copies its result out before that ends. The helpers pass LMDB's error codes
 * along, 0 for success, and the public methods turn them into a Failure. MoveAsideIfDamaged has to
 * run before Open, since it renames the file that Open would map.
 */
#include "engine/storage/TableFile.h"

#include "engine/core/Log.h"
#include "engine/storage/FileCheck.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr size_t numberSize = 4;
constexpr const char* fileName = "data.mdb";
constexpr const char* lockName = "lock.mdb";

// The zero byte ends the name, so that the prefix of table "a" doesn't match the rows of "ab". The
// name itself must not contain one.
std::string TableKey(std::string_view table) { return std::string(table) + '\0'; }

// Flipping the highest bit puts negative numbers first: -1 becomes 7F FF FF FF, 0 becomes 80 00 00
// 00 and 1 becomes 80 00 00 01. With a name of 500 bytes the key has 505, within LMDB's default
// limit of 511.
std::string RowKey(std::string_view table, int32_t number) {
    std::string key = TableKey(table);
    const uint32_t sorted = uint32_t(number) ^ 0x80000000u;
    for (int shift = 24; shift >= 0; shift -= 8) key += char(sorted >> shift);
    return key;
}

int32_t NumberOf(std::string_view rowKey) {
    uint32_t sorted = 0;
    // The cast matters where char is signed: byte 80 would otherwise widen to FFFFFF80 and spoil
    // the bits above it. The key must have at least four bytes.
    for (const char byte : rowKey.substr(rowKey.size() - numberSize)) sorted = sorted << 8 | uint8_t(byte);
    return int32_t(sorted ^ 0x80000000u);
}

// Nothing is copied, so the text must outlive the MDB_val.
MDB_val ToValue(std::string_view text) { return {text.size(), const_cast<char*>(text.data())}; }
// The view points into LMDB's memory and is valid only until the transaction ends or writes again.
std::string_view ToText(const MDB_val& value) { return {static_cast<const char*>(value.mv_data), value.mv_size}; }

Failure FailureOf(const char* what, int code) { return {std::string(what) + ": " + mdb_strerror(code)}; }

// Rolled back unless it is committed.
class DiskTransaction {
public:
    DiskTransaction(MDB_env* environment, unsigned flags)
        : _code(mdb_txn_begin(environment, nullptr, flags, &_transaction)) {}
    ~DiskTransaction() {
        if (_transaction) mdb_txn_abort(_transaction);
    }
    DiskTransaction(const DiskTransaction&) = delete;
    DiskTransaction& operator=(const DiskTransaction&) = delete;

    int Code() const { return _code; }
    MDB_txn* Get() const { return _transaction; }
    // LMDB frees the transaction even when the commit fails, so the pointer is cleared first and
    // the destructor doesn't abort it again.
    int Commit() { return mdb_txn_commit(std::exchange(_transaction, nullptr)); }

private:
    // Must stay before _code: members are initialized in this order, and the nullptr would
    // otherwise wipe the handle that mdb_txn_begin stored.
    MDB_txn* _transaction = nullptr;
    int _code;
};

using Cursor = std::unique_ptr<MDB_cursor, decltype(&mdb_cursor_close)>;

// Calls `visit` with the cursor at each row of the table, in order, until it returns an error code.
template <class Visit>
int WalkRows(MDB_txn* transaction, MDB_dbi tree, std::string_view table, Visit visit) {
    MDB_cursor* opened = nullptr;
    if (const int code = mdb_cursor_open(transaction, tree, &opened)) return code;
    const Cursor cursor(opened, &mdb_cursor_close);

    const std::string prefix = TableKey(table);
    MDB_val key = ToValue(prefix);
    MDB_val value{};
    // Finds the first key not below the prefix, which may belong to a later table. From here on,
    // key points into the database.
    int code = mdb_cursor_get(opened, &key, &value, MDB_SET_RANGE);
    while (code == 0 && ToText(key).starts_with(prefix)) {
        // The table's own key equals the prefix and is passed over, so visit gets rows only.
        if (key.mv_size > prefix.size()) code = visit(opened, ToText(key));
        // After a visit that deleted the row, MDB_NEXT gives the row that followed it, so none is
        // skipped.
        if (code == 0) code = mdb_cursor_get(opened, &key, &value, MDB_NEXT);
    }
    return code == MDB_NOTFOUND ? 0 : code;
}

int PutText(MDB_txn* transaction, MDB_dbi tree, std::string_view key, std::string_view text) {
    MDB_val name = ToValue(key);
    MDB_val value = ToValue(text);
    return mdb_put(transaction, tree, &name, &value, 0);
}

// Touches nothing when the table is there: every page that changes is written anew.
int MakeTable(MDB_txn* transaction, MDB_dbi tree, std::string_view table) {
    const std::string key = TableKey(table);
    MDB_val name = ToValue(key);
    MDB_val value{};
    const int code = mdb_put(transaction, tree, &name, &value, MDB_NOOVERWRITE);
    return code == MDB_KEYEXIST ? 0 : code;
}

int RemoveKey(MDB_txn* transaction, MDB_dbi tree, std::string_view key) {
    MDB_val name = ToValue(key);
    const int code = mdb_del(transaction, tree, &name, nullptr);
    return code == MDB_NOTFOUND ? 0 : code;
}

int Apply(MDB_txn* transaction, MDB_dbi tree, std::string_view table, const TableChange& change) {
    int code = 0;
    // Clearing comes first so that the rows of the same change survive it. The table's own key
    // stays.
    if (change.isCleared)
        code = WalkRows(transaction, tree, table, [](MDB_cursor* row, auto) { return mdb_cursor_del(row, 0); });
    if (code == 0 && change.isMade) code = MakeTable(transaction, tree, table);
    for (const auto& [number, text] : change.rows) {
        if (code != 0) break;
        const std::string key = RowKey(table, number);
        // A row without text is a removal, and removing a missing row is no error.
        code = text ? PutText(transaction, tree, key, *text) : RemoveKey(transaction, tree, key);
    }
    return code;
}

int ApplyAll(MDB_txn* transaction, MDB_dbi tree, const Changes& changes) {
    int code = 0;
    for (const auto& [table, change] : changes)
        if (code == 0) code = Apply(transaction, tree, table, change);
    return code;
}

// The locks are written through mapped memory, where a full disk would be a crash: their room is taken beforehand.
int ReserveLockFile(const fs::path& folder) {
    constexpr off_t size = 8192;
    const int file = open((folder / lockName).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return errno;
    // Returns its error instead of setting errno.
    const int code = posix_fallocate(file, 0, size);
    close(file);
    return code;
}

int OpenTree(MDB_env* environment, const fs::path& folder, MDB_dbi& tree) {
    int code = mdb_env_set_mapsize(environment, TableFile::MostBytes);
    if (code == 0) code = mdb_env_open(environment, folder.c_str(), 0, 0600);
    // A reader that was killed would keep its old pages in use for ever.
    if (code == 0) code = mdb_reader_check(environment, nullptr);
    if (code != 0) return code;

    DiskTransaction transaction(environment, 0);
    code = transaction.Code();
    if (code == 0) code = mdb_dbi_open(transaction.Get(), nullptr, 0, &tree);
    // The handle in tree outlives this transaction only if it is committed.
    return code == 0 ? transaction.Commit() : code;
}

}   // namespace

Result<std::unique_ptr<TableFile>> TableFile::Open(const fs::path& folder) {
    // Asked before LMDB creates the file, because a failed Open may delete only a file that it
    // made itself.
    const bool isNew = !Exists(folder);
    MDB_env* created = nullptr;
    int code = mdb_env_create(&created);
    std::unique_ptr<TableFile> file(new TableFile(Environment(created, &mdb_env_close)));
    if (code == 0) code = ReserveLockFile(folder);
    if (code == 0) code = OpenTree(created, folder, file->_tree);
    if (code == 0) return file;

    // Closes the environment before its file is removed.
    file.reset();
    std::error_code ignored;
    if (isNew) fs::remove(folder / fileName, ignored);   // a half-written header could never be opened again
    return FailureOf("cannot open the database", code);
}

bool TableFile::Exists(const fs::path& folder) {
    std::error_code error;
    const auto size = fs::file_size(folder / fileName, error);
    return !error && size > 0;
}

Result<bool> TableFile::MoveAsideIfDamaged(const fs::path& folder, Tables tables) {
    std::string lastTable;
    const auto isProperKey = [&](std::string_view key) {
        // Includes the zero byte. Without one, find returns npos, npos + 1 wraps to 0, and the
        // empty table makes the key improper.
        const std::string_view table = key.substr(0, key.find('\0') + 1);
        // Keys come in ascending order, so a table's own key arrives just before its rows, and
        // lastTable still names it when they are tested.
        if (table.size() == key.size()) lastTable = table;
        const bool isRow = key.size() == table.size() + numberSize;
        return !table.empty() && (key == table || (isRow && (tables == Tables::NotMade || table == lastTable)));
    };
    if (!IsLmdbFileDamaged(folder / fileName, isProperKey)) return false;

    std::error_code error;
    fs::path aside;
    for (int number = 1; aside.empty() || fs::exists(aside, error); ++number)
        aside = folder / ("damaged-" + std::to_string(number) + ".mdb");
    fs::rename(folder / fileName, aside, error);
    if (error) return Failure{"cannot move the damaged database aside: " + error.message()};
    fs::remove(folder / lockName, error);   // another program may still use it with the old file
    Log(LogLevel::Warning, "a damaged database was moved aside as ", aside.filename().string());
    return true;
}

Result<> TableFile::Write(const std::vector<const Changes*>& list) {
    DiskTransaction transaction(_environment.get(), 0);
    int code = transaction.Code();
    for (const Changes* changes : list)
        if (code == 0) code = ApplyAll(transaction.Get(), _tree, *changes);
    if (code == 0) code = transaction.Commit();
    if (code != 0) return FailureOf("cannot write to the database", code);
    return {};
}

Result<std::optional<std::string>> TableFile::Get(std::string_view table, int32_t number) const {
    return Find(RowKey(table, number));
}

// The numbers come out ascending, as the keys are sorted. An unknown table gives an empty list,
// not a failure.
Result<std::vector<int32_t>> TableFile::Keys(std::string_view table) const {
    const DiskTransaction transaction(_environment.get(), MDB_RDONLY);
    std::vector<int32_t> numbers;
    int code = transaction.Code();
    if (code == 0)
        code = WalkRows(transaction.Get(), _tree, table, [&](MDB_cursor*, std::string_view key) {
            numbers.push_back(NumberOf(key));
            return 0;
        });
    if (code != 0) return FailureOf("cannot read from the database", code);
    return numbers;
}

// Looks for the table's own key, so rows alone don't make a table exist.
Result<bool> TableFile::HasTable(std::string_view table) const {
    const auto found = Find(TableKey(table));
    if (!found) return Failure{found.Error()};
    return found->has_value();
}

Result<std::optional<std::string>> TableFile::Find(std::string_view key) const {
    const DiskTransaction transaction(_environment.get(), MDB_RDONLY);
    MDB_val name = ToValue(key);
    MDB_val value{};
    int code = transaction.Code();
    if (code == 0) code = mdb_get(transaction.Get(), _tree, &name, &value);
    if (code == MDB_NOTFOUND) return std::optional<std::string>();
    if (code != 0) return FailureOf("cannot read from the database", code);
    // The text is copied while the transaction is still open, as value means nothing after it.
    return std::optional<std::string>(ToText(value));
}

}   // namespace engine
