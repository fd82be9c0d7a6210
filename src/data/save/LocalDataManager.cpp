/*
 * Loads feature blocks from a per-user database at first use, gathers their changes into one
 * transaction, and hands the resulting texts to the saved function once the write has ended,
 * whether or not it succeeded. InitDB has to run before the first block is requested, and SyncToDB
 * before any block but the flag is. Tables that can't be read go through AsideRows, with
 * _unreadable as the shared list that keeps them from being uploaded. _writing holds the blocks of
 * the write under way, and _device records whether the disk has kept up.
 */
#include "data/save/LocalDataManager.h"

#include "data/record/DBNameConfig.h"
#include "data/save/AppVersion.h"
#include "data/save/AsideRows.h"
#include "data/save/LegacyStore.h"
#include "data/save/SaveFormat.h"
#include "data/save/SaveParams.h"
#include "data/save/SaveToServerFlag.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/task/Completion.h"
#include "engine/json/Json.h"
#include "engine/storage/Database.h"
#include "framework/ZaveDedi.h"

#include <algorithm>
#include <cassert>
#include <fstream>
#include <stdexcept>

namespace game {
namespace {

using engine::Clock;
using engine::Failure;
using engine::Json;
using engine::Log;
using engine::LogLevel;
using engine::ParseJson;
using engine::Result;
using engine::Task;
using engine::Transaction;

constexpr double quietSeconds = 1;     // from a change to its writing
constexpr double longestPause = 5;     // between two attempts after a failure
constexpr int afterAllOthers = 1000;   // among the quit hooks

LocalDataManager* localInstance = nullptr;

// An empty file, because that can still be created on a full disk.
std::filesystem::path ServerIsAheadMark() { return SaveParams::Ins().DataFolder / ZaveDedi::UID() / "server-is-ahead"; }

void RemoveServerIsAheadMark() {
    std::error_code ignored;
    std::filesystem::remove(ServerIsAheadMark(), ignored);
}

Result<bool> HasRows(const engine::Database& database, std::string_view table) {
    const auto keys = database.Keys(table);
    if (!keys) return Failure{keys.Error()};
    return !keys->empty();
}

// Whether any feature block is stored. The flag doesn't count, since it may be written before the server's copy
// arrives.
Result<bool> HasData(const engine::Database& database) {
    for (const std::string_view table : DBNameConfig::GetAllDBNameList()) {
        const Result<bool> has = HasRows(database, table);
        if (!has || *has) return has;
    }
    return false;
}

// Empty when the block refers back to itself: a mistake that must not keep the others from being written.
std::string TextOf(const DataBlock& block) {
    try {
        return block.ToJSON();
    } catch (...) {
        engine::LogCurrentError("writing a data block");
        return {};
    }
}

}   // namespace

LocalDataManager::LocalDataManager() { localInstance = this; }

LocalDataManager::~LocalDataManager() {
    Close();
    if (localInstance == this) localInstance = nullptr;
}

LocalDataManager& LocalDataManager::Ins() {
    assert(localInstance);
    return *localInstance;
}

// Opening

Result<> LocalDataManager::InitDB() {
    if (_database) return {};
    // Without a database, Load hands out new blocks, and these would then stay in use instead of
    // the stored rows. Close keeps _blocks as well, so a store that was opened and closed can't be
    // opened again through the same object.
    if (!_blocks.empty()) throw std::logic_error("the player's data was used before its store was opened");

    const Result<> result = Open();
    if (!result) {
        // Open returns its failures before it loads the first block, so InitDB can simply be
        // called again. With _database left set, that call would report success at once.
        _database.reset();
        Log(LogLevel::Error, "the player's data can't be opened: ", result.Error());
        return result;
    }
    _quit = engine::App::QuitHooks().Add(afterAllOthers, [this] { Close(); });
    return result;
}

Result<> LocalDataManager::Open() {
    const std::filesystem::path& folder = SaveParams::Ins().DataFolder;
    if (folder.empty()) return Failure{"there is no data folder"};
    const Result<bool> isDamaged = engine::Database::MoveAsideIfDamaged(folder, ZaveDedi::UID());
    if (!isDamaged) return Failure{isDamaged.Error()};
    _wasDamaged |= *isDamaged;
    auto opened = engine::Database::Open(folder, ZaveDedi::UID());
    if (!opened) return Failure{opened.Error()};
    _database = *std::move(opened);

    // This is taken before the import from the old store, so imported data alone leaves
    // _checkDBExists false.
    const Result<bool> exists = HasData(*_database);
    if (!exists) return Failure{exists.Error()};
    if (!*exists)
        if (const Result<bool> converted = ConvertV1ToV2(*_database); !converted) return Failure{converted.Error()};
    const Result<bool> isRestored = CheckTables();
    if (!isRestored) return Failure{isRestored.Error()};
    std::error_code ignored;
    _checkDBExists = (*exists || *isRestored) && !std::filesystem::exists(ServerIsAheadMark(), ignored);

    StartFromStored();
    if (*isRestored) {   // the server may hold what was played in between
        Transaction note(*_database);
        PutFlag(note, 1);
        note.Commit();
    }
    return {};
}

// Finds unreadable tables now, while the server's copy can still replace them. Returns whether rows that an earlier run
// set aside could be restored.
Result<bool> LocalDataManager::CheckTables() {
    _unreadable.clear();
    bool isRestored = false, isChanged = false;
    Transaction changes(*_database);
    for (const std::string_view table : DBNameConfig::GetAllDBNameList()) {
        const auto row = ReadLast(table);
        if (!row) return Failure{row.Error()};
        const bool isReadable = *row && (*row)->Text && ParseJson(*(*row)->Text);
        AsideRows aside(changes, table);
        if (*row && !isReadable) {
            Log(LogLevel::Warning, "GetData Wrong ParseString == null: ", table, " was set aside");
            aside.SetAside(AsideRows::Reason::Unreadable);
            isChanged = true;
        }
        // Restore replaces the table's rows, so it is tried only where nothing readable stands. It
        // also ends the waiting, which is why AwaitsServer is asked afterwards: what still waits
        // goes into _unreadable, including tables set aside by an earlier run.
        if (!isReadable && aside.Restore()) isRestored = true;
        if (aside.AwaitsServer()) _unreadable.emplace(table);
    }
    if (isChanged || isRestored)
        if (const Result<> written = changes.CommitNow(); !written) return Failure{written.Error()};
    return isRestored;
}

void LocalDataManager::SetAside(std::string_view table, bool isUnfit) {
    Log(LogLevel::Warning, "GetData Wrong ParseString == null: ", table, " was set aside");
    _unreadable.emplace(table);
    Transaction move(*_database);
    AsideRows(move, table).SetAside(isUnfit ? AsideRows::Reason::Unfit : AsideRows::Reason::Unreadable);
    move.Commit();
}

void LocalDataManager::StartFromStored() {
    const Result<bool> isStored = HasRows(*_database, DBNameConfig::SaveToServerFlag);
    auto& flag = GetData<SaveToServerFlag>();
    _savedAppVer = isStored && *isStored ? GetVersion(flag.AppVersion.Get()) : "";
    if (_unreadable.erase(flag.Name())) flag.IsSaving = 1;   // the old value is unknown
    if (!_appVer.empty()) SetAppVer(_appVer);
}

void LocalDataManager::SetAppVer(const std::string& ver) {
    _appVer = ver;
    auto& flag = GetData<SaveToServerFlag>();
    // Between two full versions, only a higher major or minor part counts: with 1.4.1 stored,
    // 1.4.2 leaves it alone and 1.5.0 replaces it.
    if (ver != flag.AppVersion && IsNewVer(flag.AppVersion.Get(), ver)) flag.AppVersion = ver;
}

void LocalDataManager::Close() {
    if (!_database) return;
    if (const Result<> result = WriteNow(); !result && _device != Device::BehindTheServer) {
        Log(LogLevel::Error, "the last changes are lost: ", result.Error());
        if (engine::App::IsQuitting()) engine::App::Quit(1);
    }
    _database.reset();
    _quit.End();
    Log(LogLevel::Log, "the player's data is closed");
}

Result<> LocalDataManager::CleanLocalData() {
    Close();
    Log(LogLevel::Warning, "-------------CleanLocalData-------------");
    return engine::Database::RemoveFolder(SaveParams::Ins().DataFolder, ZaveDedi::UID());
}

// Reading

DataBlock* LocalDataManager::GetDataBlockByName(std::string_view name) const {
    const auto found = std::ranges::find_if(_blocks, [&](const auto& block) { return block->Name() == name; });
    return found == _blocks.end() ? nullptr : found->get();
}

DataBlock& LocalDataManager::FindOrLoad(std::type_index type, MakeBlock make) {
    const auto found = _blocksByType.find(type);
    return found != _blocksByType.end() ? *found->second : Load(type, make);
}

// Tries the stored row first, then the fallback if a server copy failed, and ends with a new block
// if neither can be read. Only then is the block registered and migrated, and OnLoaded comes last.
DataBlock& LocalDataManager::Load(std::type_index type, MakeBlock make) {
    std::unique_ptr<DataBlock> block = make();
    const std::string name = block->Name();
    if (GetDataBlockByName(name)) throw std::logic_error("two kinds of blocks are stored as " + name);

    std::optional<Row> row;
    std::optional<Json> stored;
    const auto read = [&] {
        const auto last = _database ? ReadLast(name) : std::optional<Row>();
        // A database error is thrown instead of being treated as an unreadable row; otherwise a
        // new block would take the place of data that is still stored.
        if (!last) throw std::runtime_error(last.Error());
        row = *last;
        stored = row && row->Text ? ParseJson(*row->Text) : std::nullopt;
        if (stored && block->Read(*stored)) return true;
        // A failed Read may have filled part of the block, so a new one is made. The parsed JSON
        // is kept, because its presence later tells unfit from unreadable.
        if (stored) block = make();
        return false;
    };
    bool isRead = read();

    // If the server's copy of a block that was set aside fails as well, the progress made since then replaces it.
    bool isServerUnfit = false;
    if (_database) {
        Transaction changes(*_database);
        if (AsideRows aside(changes, name); aside.HasFallback()) {
            isServerUnfit = !isRead;
            isServerUnfit ? aside.FallBack() : aside.DropFallback();
            changes.Commit();
        }
    }
    if (isServerUnfit) {
        Log(LogLevel::Warning, "the server's copy of ", name, " can't be read either");
        _hasLostData = true;
        isRead = read();
    }

    // This has to come before Add, which looks the name up in _unreadable to keep the new block
    // from being uploaded over the server's copy.
    if (!isRead && row) SetAside(name, stored.has_value());
    block->Ver = isRead ? row->Ver : std::max(block->GetCompatibleVer(), 0);   // a new block has nothing to migrate
    DataBlock& added = Add(type, std::move(block));
    if (isRead) Migrate(added, *stored);
    if (isServerUnfit) added.OnPropertyChanged();
    added.OnLoaded();
    return added;
}

DataBlock& LocalDataManager::Add(std::type_index type, std::unique_ptr<DataBlock> block) {
    if (_unreadable.contains(block->Name())) block->SetNeedSaveToServer(false);
    block->StartWatch();
    _blocksByType[type] = block.get();
    // The block lives behind a unique_ptr, so references handed out stay valid when _blocks grows.
    // They end when SyncToDB clears the list.
    return *_blocks.emplace_back(std::move(block));
}

void LocalDataManager::Migrate(DataBlock& block, const Json& stored) {
    if (block.Ver >= block.GetCompatibleVer()) return;
    if (!block.OnCompatible(stored, block.Ver))
        return Log(LogLevel::Warning, "兼容老数据失败 OnCompatible: ", block.Name());
    // Ver is also the row's number. With row 2 stored and a compatible version of 3, the next
    // write goes to row 3, and ReadLast then picks that one. If OnCompatible fails, Ver stays 2
    // and the migration is tried again at the next load.
    block.Ver = block.GetCompatibleVer();
}

// The row with the highest number: a migrated block leaves its old one behind.
Result<std::optional<LocalDataManager::Row>> LocalDataManager::ReadLast(std::string_view table) const {
    const auto keys = _database->Keys(table);
    if (!keys) return Failure{keys.Error()};
    if (keys->empty()) return std::optional<Row>();
    const auto text = _database->Get(table, keys->back());
    if (!text) return Failure{text.Error()};
    // The last key is the highest only because Keys lists them in ascending order. Text that can't
    // be deciphered gives a row without Text, whereas a failing database gives a Failure; callers
    // treat the two differently.
    return std::optional(Row{keys->back(), FromRow(text->value_or(""), SaveParams::Ins().DataKey)});
}

// Writing

void LocalDataManager::OnUpdate() {
    if (!_isEnabled || !_database || IsWriting() || Clock::UnscaledTime() < _pausesUntil) return;
    // One block that has been quiet for long enough starts the write, and Fill then takes every
    // enabled block with changes, even one changed a moment ago. Writing just the quiet ones could
    // store one half of a purchase.
    const bool isDue = std::ranges::any_of(_blocks, [](const auto& block) {
        return block->CheckNeedSave() && block->Enabled() &&
               Clock::UnscaledTime() - block->GetTimeStamp() > quietSeconds;
    });
    if (isDue) Spawn(_life, Save());
}

void LocalDataManager::CheckSave() {
    if (IsWriting()) {
        // A second Save now would mix its blocks into _writing, which EndWrite empties as a whole.
        // The request is kept, and Save repeats CheckSave when it ends.
        _isSaveWanted = true;
    } else if (_database) {
        Spawn(_life, Save());
    }
}

Task<> LocalDataManager::Save() {
    Transaction save(*_database);
    std::vector<SavedText> texts = Fill(save);
    if (_writing.empty()) co_return;

    engine::Completion<Result<>> written;
    save.Commit([written](const Result<>& result) mutable { written.Resolve(result); });
    const Result<> result = co_await written;
    EndWrite(result, std::move(texts));
    if (std::exchange(_isSaveWanted, false)) CheckSave();
}

Result<> LocalDataManager::WriteNow() {
    if (!_database) return {};
    // Fill cleared the change mark of these blocks when their write began, so without a new mark
    // the Fill below would leave them out.
    for (DataBlock* block : std::exchange(_writing, {}))
        block->OnPropertyChanged();   // it isn't known yet whether that write succeeds
    _life.Renew();
    Transaction save(*_database);
    std::vector<SavedText> texts = Fill(save);
    const Result<> result = save.CommitNow();
    if (!_writing.empty()) EndWrite(result, std::move(texts));
    return result;
}

void LocalDataManager::EndWrite(const Result<>& result, std::vector<SavedText> texts) {
    const std::vector<DataBlock*> blocks = std::exchange(_writing, {});
    if (result) {
        _pause = 0;
        if (_device == Device::BehindTheServer) RemoveServerIsAheadMark();
        _device = Device::Current;
    } else {
        for (DataBlock* block : blocks) block->OnPropertyChanged();
        // The pause starts at 1 second and doubles up to the limit, which gives waits of 1, 2, 4,
        // 5 and again 5 seconds. It holds back OnUpdate only; CheckSave and WriteNow don't look at
        // it.
        _pause = std::clamp(2 * _pause, quietSeconds, longestPause);
        _pausesUntil = Clock::UnscaledTime() + _pause;
        if (_device == Device::Current) {
            _device = Device::Behind;
            Log(LogLevel::Warning, "the player's data could not be written and is tried again: ", result.Error());
        }
    }
    if (_saved && !texts.empty()) _saved(std::move(texts));
}

// Collects all changes and returns the strings to send to the server.
std::vector<SavedText> LocalDataManager::Fill(Transaction& save) {
    std::vector<SavedText> texts;
    for (const auto& block : _blocks) {
        if (!block->CheckNeedSave() || !block->Enabled()) continue;
        std::string json = TextOf(*block);
        // The mark is reset even when the text is empty, so a block that can't be turned into JSON
        // is tried again only after its next change, not at every update.
        block->ResetNeedSave();
        if (json.empty()) continue;
        if (block->CheckNeedSaveToServer()) texts.push_back({block->Name(), json});
        static_cast<void>(save.Put(block->Name(), block->Ver, ToRow(std::move(json), SaveParams::Ins().DataKey)));
        _writing.push_back(block.get());
    }
    // The flag goes into the same transaction as the data, so that both reach the disk together
    // and a later run knows of the outstanding upload. PutFlag stands after the loop because its
    // GetData may append to _blocks, which would invalidate the iteration.
    if (!texts.empty()) PutFlag(save, 1);
    return texts;
}

// The server channel

bool LocalDataManager::CheckSaving() { return GetData<SaveToServerFlag>().IsSaving == 1; }

void LocalDataManager::SetAllUploaded() {
    if (!_database || IsWriting() || !CheckSaving()) return;   // what is being written is not uploaded yet
    Transaction save(*_database);
    PutFlag(save, 0);
    save.Commit();
}

void LocalDataManager::SetServerIsAhead() {
    // The state changes only if the mark could be created. Without it the next start wouldn't
    // learn that the server is ahead, so the store stays Behind and a failed write in Close is
    // still reported as a loss.
    if (_device == Device::Behind && std::ofstream(ServerIsAheadMark()).is_open()) _device = Device::BehindTheServer;
}

void LocalDataManager::PutFlag(Transaction& save, int isSaving) {
    auto& flag = GetData<SaveToServerFlag>();
    // The watch is off so that setting the flag doesn't count as a change, which would call for
    // yet another write.
    flag.StopWatch();
    flag.IsSaving = isSaving;
    flag.StartWatch();
    static_cast<void>(save.Put(flag.Name(), flag.Ver, ToRow(flag.ToJSON(), SaveParams::Ins().DataKey)));
}

std::vector<std::string> LocalDataManager::StoredTables() const {
    std::vector<std::string> tables;
    if (!_database) return tables;
    for (const std::string_view table : DBNameConfig::GetAllDBNameList()) {
        const Result<bool> isStored = HasRows(*_database, table);
        if (isStored && *isStored && !_unreadable.contains(std::string(table))) tables.emplace_back(table);
    }
    return tables;
}

std::vector<SavedText> LocalDataManager::StoredTexts() const {
    std::vector<SavedText> texts;
    for (const std::string& table : StoredTables()) {
        const DataBlock* block = GetDataBlockByName(table);
        if (block && block->CheckNeedSave() && HasFailedWrite()) {   // the row is older than what the server has
            texts.push_back({table, TextOf(*block)});
        } else if (const auto row = ReadLast(table); row && *row && (*row)->Text) {
            texts.push_back({table, *(*row)->Text});
        }
    }
    return texts;
}

void LocalDataManager::ResaveData(const std::vector<std::string>& tables) {
    // Tables without a loaded block have nothing to mark as changed, so their stored text goes
    // straight to the saved function. If A and B are named and only A is loaded, B is sent from
    // its row, while A is marked and passes through Save.
    std::vector<SavedText> unused = StoredTexts();
    std::erase_if(unused, [&](const SavedText& text) {
        return GetDataBlockByName(text.Table) || std::ranges::find(tables, text.Table) == tables.end();
    });
    if (_saved && !unused.empty()) _saved(std::move(unused));
    for (const std::string& table : tables)
        if (DataBlock* block = GetDataBlockByName(table)) block->OnPropertyChanged();
    CheckSave();
}

Task<Result<>> LocalDataManager::SyncToDB(Json data, Import import) {
    while (IsWriting()) co_await engine::NextFrame();
    const bool isFlagOnly =
        std::ranges::all_of(_blocks, [](const auto& block) { return block->Name() == DBNameConfig::SaveToServerFlag; });
    if (!_database || !isFlagOnly) co_return Failure{"the player's data is in use"};

    Transaction replace(*_database);
    const Result<std::set<std::string>> missing = PutServerCopy(replace, data, import);
    if (!missing) co_return Failure{missing.Error()};
    for (const std::string& table : *missing) AsideRows(replace, table).StopAwaiting();
    if (import == Import::Unreadable && !missing->empty()) PutFlag(replace, 1);   // upload the progress made since

    // The blocks go only after PutFlag, which needs the flag block, and clearing them ends every
    // reference to it. StartFromStored loads it again below, after a failed write too.
    _blocks.clear();
    _blocksByType.clear();
    engine::Completion<Result<>> written;
    replace.Commit([written](const Result<>& result) mutable { written.Resolve(result); });
    const Result<> result = co_await written;
    if (result) {
        _hasLostData |= !missing->empty() || (_wasDamaged && data.empty());
        _unreadable.clear();
        RemoveServerIsAheadMark();   // also that of an earlier run
        _device = Device::Current;
    } else if (_device == Device::Current) {
        _device = Device::Behind;
    }
    StartFromStored();
    if (result && import == Import::Everything) SetAllUploaded();
    co_return result;
}

Result<std::set<std::string>> LocalDataManager::PutServerCopy(Transaction& replace, const Json& data, Import import) {
    const bool isEverything = import == Import::Everything, hasOwnData = !StoredTables().empty();
    if (isEverything) {
        for (const std::string_view table : DBNameConfig::GetAllDBNameList()) replace.ClearTable(table);
        replace.ClearTable(DBNameConfig::SaveToServerFlag);
    }
    std::set<std::string> missing = _unreadable;
    for (const auto& [table, value] : data.items()) {
        if (!isEverything && !_unreadable.contains(table)) continue;
        const std::string text = value.is_string() ? value.get<std::string>() : engine::ToJsonText(value);
        if (text.empty()) continue;
        const std::optional<Json> block = ParseJson(text);
        // Tables whose names start with "ts" hold a number.
        if (!block && (text.starts_with('{') || !isEverything)) {
            // In a full import, a broken copy stops everything if the device has data that could
            // be lost. Without such data, or when only unreadable tables are replaced, the table
            // is merely reported as missing and the rest goes on.
            if (isEverything && hasOwnData) return Failure{"the server's copy of " + table + " can't be read"};
            missing.insert(table);
            continue;
        }
        // This has to come before ClearTable, because YieldToServer copies the rows that the table
        // holds at this point to the fallback.
        if (missing.erase(table)) AsideRows(replace, table).YieldToServer();
        const int ver = block ? engine::Get<int>(*block, "Ver") : 0;
        // An old row with a higher number would win over the copy: with row 5 left in place and a
        // copy whose Ver is 3, ReadLast would return row 5.
        replace.ClearTable(table);
        if (auto put = replace.Put(table, ver, ToRow(text, SaveParams::Ins().DataKey)); !put)
            return Failure{put.Error()};
    }
    return missing;
}

}   // namespace game
