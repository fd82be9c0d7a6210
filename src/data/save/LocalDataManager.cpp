#include "data/save/LocalDataManager.h"

#include "data/save/AppVersion.h"
#include "data/save/LegacyStore.h"
#include "data/save/SaveFormat.h"
#include "data/save/SaveParams.h"
#include "data/save/SaveToServerFlag.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Completion.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/storage/Database.h"
#include "framework/ZaveDedi.h"

#include <algorithm>
#include <cassert>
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
constexpr double longestPause = 60;    // between two attempts after a failure
constexpr int afterAllOthers = 1000;   // among the quit hooks

LocalDataManager* living = nullptr;

std::string AsideName(std::string_view table) { return "Unreadable_" + std::string(table); }

Result<bool> HasRows(const engine::Database& database, std::string_view table) {
    const auto keys = database.Keys(table);
    if (!keys) return Failure{keys.Error()};
    return !keys->empty();
}

// What the feature blocks have stored. The flag alone is no data: it may be written before the server's copy is there.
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

LocalDataManager::LocalDataManager() { living = this; }

LocalDataManager::~LocalDataManager() {
    Close();
    if (living == this) living = nullptr;
}

LocalDataManager& LocalDataManager::Ins() {
    assert(living);
    return *living;
}

// Opening

Result<> LocalDataManager::InitDB() {
    if (_database) return {};
    if (!_blocks.empty()) throw std::logic_error("the player's data was used before its store was opened");

    const auto open = [this]() -> Result<> {
        auto opened = engine::Database::Open(SaveParams::Ins().DataFolder, ZaveDedi::UID());
        if (!opened) return Failure{opened.Error()};
        _database = *std::move(opened);
        const Result<bool> exists = HasData(*_database);
        if (!exists) return Failure{exists.Error()};
        _checkDBExists = *exists;
        if (!*exists)
            if (const Result<bool> converted = ConvertV1ToV2(*_database); !converted) return Failure{converted.Error()};
        return CheckTables();
    };
    const Result<> result = open();
    if (!result) {
        _database.reset();
        Log(LogLevel::Error, "the player's data can't be opened: ", result.Error());
        return result;
    }
    StartFromStored();
    _quit = engine::App::QuitHooks().Add(afterAllOthers, [this] { Close(); });
    return result;
}

// Finds out now what can't be read, while the server's copy can still take its place.
Result<> LocalDataManager::CheckTables() {
    _unreadable.clear();
    for (const std::string_view table : DBNameConfig::GetAllDBNameList()) {
        const Result<bool> isAside = HasRows(*_database, AsideName(table));
        if (!isAside) return Failure{isAside.Error()};
        if (*isAside) _unreadable.emplace(table);

        const auto row = ReadLast(table);
        if (!row) return Failure{row.Error()};
        if (*row && (!(*row)->Text || !ParseJson(*(*row)->Text))) SetAside(table);
    }
    return {};
}

void LocalDataManager::SetAside(std::string_view table) {
    Log(LogLevel::Warning, "GetData Wrong ParseString == null: ", table, " was set aside");
    _unreadable.emplace(table);
    Transaction move(*_database);
    for (const int32_t key : *_database->Keys(table))
        if (auto text = *_database->Get(table, key))
            static_cast<void>(move.Put(AsideName(table), key, *std::move(text)));
    move.ClearTable(table);
    move.Commit();
}

void LocalDataManager::StartFromStored() {
    const Result<bool> isStored = HasRows(*_database, DBNameConfig::SaveToServerFlag);
    auto& flag = GetData<SaveToServerFlag>();
    _savedAppVer = isStored && *isStored ? GetVersion(flag.AppVersion.Get()) : "";
    if (_unreadable.erase(flag.Name())) flag.IsSaving = 1;   // nobody knows any more
    if (!_appVer.empty()) SetAppVer(_appVer);
}

void LocalDataManager::SetAppVer(const std::string& ver) {
    _appVer = ver;
    auto& flag = GetData<SaveToServerFlag>();
    if (ver != flag.AppVersion && IsNewVer(flag.AppVersion.Get(), ver)) flag.AppVersion = ver;
}

void LocalDataManager::Close() {
    if (!_database) return;
    for (DataBlock* block : std::exchange(_writing, {}))
        block->OnPropertyChanged();   // how that ended is not known yet
    _life.Renew();
    Transaction save(*_database);
    Fill(save);
    if (const Result<> result = save.CommitNow(); !result)
        Log(LogLevel::Error, "the last changes are lost: ", result.Error());
    _writing.clear();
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

DataBlock& LocalDataManager::Load(std::type_index type, MakeBlock make) {
    std::unique_ptr<DataBlock> block = make();
    const std::string name = block->Name();
    if (GetDataBlockByName(name)) throw std::logic_error("two kinds of blocks are stored as " + name);

    const auto row = _database ? ReadLast(name) : std::optional<Row>();
    if (!row) throw std::runtime_error(row.Error());
    const std::optional<Json> stored = *row && (*row)->Text ? ParseJson(*(*row)->Text) : std::nullopt;
    const bool isRead = stored && block->Read(*stored);
    if (isRead) {
        block->Ver = (*row)->Ver;
    } else {
        if (*row) SetAside(name);
        block = make();
        block->Ver = std::max(block->GetCompatibleVer(), 0);   // nothing old in it
    }
    DataBlock& added = Add(type, std::move(block));
    if (isRead) Migrate(added, *stored);
    added.OnLoaded();
    return added;
}

DataBlock& LocalDataManager::Add(std::type_index type, std::unique_ptr<DataBlock> block) {
    if (_unreadable.contains(block->Name())) block->SetNeedSaveToServer(false);
    block->StartWatch();
    _blocksByType[type] = block.get();
    return *_blocks.emplace_back(std::move(block));
}

void LocalDataManager::Migrate(DataBlock& block, const Json& stored) {
    if (block.Ver >= block.GetCompatibleVer()) return;
    if (!block.OnCompatible(stored, block.Ver))
        return Log(LogLevel::Warning, "兼容老数据失败 OnCompatible: ", block.Name());
    block.Ver = block.GetCompatibleVer();
}

// The row with the highest number: a migrated block leaves its old one behind.
Result<std::optional<LocalDataManager::Row>> LocalDataManager::ReadLast(std::string_view table) const {
    const auto keys = _database->Keys(table);
    if (!keys) return Failure{keys.Error()};
    if (keys->empty()) return std::optional<Row>();
    const auto text = _database->Get(table, keys->back());
    if (!text) return Failure{text.Error()};
    return std::optional(Row{keys->back(), FromRow(text->value_or(""), SaveParams::Ins().DataKey)});
}

// Writing

void LocalDataManager::OnUpdate() {
    if (!_isEnabled || !_database || IsWriting() || Clock::UnscaledTime() < _pausesUntil) return;
    const bool isDue = std::ranges::any_of(_blocks, [](const auto& block) {
        return block->CheckNeedSave() && block->Enabled() &&
               Clock::UnscaledTime() - block->GetTimeStamp() > quietSeconds;
    });
    if (isDue) Spawn(_life, Save());
}

void LocalDataManager::CheckSave() {
    if (IsWriting()) {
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
    const std::vector<DataBlock*> blocks = std::exchange(_writing, {});
    if (result) {
        _pause = 0;
        if (_saved && !texts.empty()) _saved(std::move(texts));
    } else {
        for (DataBlock* block : blocks) block->OnPropertyChanged();
        _pause = std::clamp(2 * _pause, quietSeconds, longestPause);
        _pausesUntil = Clock::UnscaledTime() + _pause;
        Log(LogLevel::Warning, "the player's data could not be written and is tried again: ", result.Error());
    }
    if (std::exchange(_isSaveWanted, false)) CheckSave();
}

// Takes up all changes and gives the texts that the server gets.
std::vector<SavedText> LocalDataManager::Fill(Transaction& save) {
    std::vector<SavedText> texts;
    for (const auto& block : _blocks) {
        if (!block->CheckNeedSave() || !block->Enabled()) continue;
        std::string json = TextOf(*block);
        block->ResetNeedSave();
        if (json.empty()) continue;
        if (block->CheckNeedSaveToServer()) texts.push_back({block->Name(), json});
        static_cast<void>(save.Put(block->Name(), block->Ver, ToRow(std::move(json), SaveParams::Ins().DataKey)));
        _writing.push_back(block.get());
    }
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

void LocalDataManager::PutFlag(Transaction& save, int isSaving) {
    auto& flag = GetData<SaveToServerFlag>();
    flag.StopWatch();
    flag.IsSaving = isSaving;
    flag.StartWatch();
    static_cast<void>(save.Put(flag.Name(), flag.Ver, ToRow(flag.ToJSON(), SaveParams::Ins().DataKey)));
}

std::vector<SavedText> LocalDataManager::StoredTexts() const {
    std::vector<SavedText> texts;
    for (const std::string_view table : DBNameConfig::GetAllDBNameList()) {
        if (_unreadable.contains(std::string(table))) continue;
        const auto row = ReadLast(table);
        if (row && *row && (*row)->Text) texts.push_back({std::string(table), *(*row)->Text});
    }
    return texts;
}

void LocalDataManager::ResaveData(const std::vector<std::string>& tables) {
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

    const auto isWanted = [&](std::string_view table) {
        return import == Import::Everything || _unreadable.contains(std::string(table));
    };
    Transaction replace(*_database);
    for (const std::string_view table : DBNameConfig::GetAllDBNameList()) {
        if (!isWanted(table)) continue;
        replace.ClearTable(table);
        replace.ClearTable(AsideName(table));
    }
    if (import == Import::Everything) replace.ClearTable(DBNameConfig::SaveToServerFlag);
    for (const auto& [table, value] : data.items()) {
        if (!isWanted(table)) continue;
        // Tables whose names start with "ts" hold a number.
        const std::string text = value.is_string() ? value.get<std::string>() : engine::ToJsonText(value);
        if (text.empty()) continue;
        const std::optional<Json> block = ParseJson(text);
        if (!block && text.starts_with('{')) co_return Failure{"the server's copy of " + table + " can't be read"};
        const int ver = block ? engine::Get<int>(*block, "Ver") : 0;
        replace.ClearTable(table);
        if (auto put = replace.Put(table, ver, ToRow(text, SaveParams::Ins().DataKey)); !put) co_return put;
    }

    _blocks.clear();
    _blocksByType.clear();
    engine::Completion<Result<>> written;
    replace.Commit([written](const Result<>& result) mutable { written.Resolve(result); });
    const Result<> result = co_await written;
    if (result) _unreadable.clear();
    StartFromStored();
    if (result && import == Import::Everything) SetAllUploaded();
    co_return result;
}

}   // namespace game
