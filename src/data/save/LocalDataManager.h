#pragma once

#include "data/record/DataBlock.h"
#include "engine/app/Host.h"
#include "engine/core/Callback.h"
#include "engine/core/Result.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"

#include <concepts>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace engine {
class Database;
class Transaction;
}   // namespace engine

namespace game {

class SaveToServerFlag;

struct SavedText {
    std::string Table;
    std::string Json;
};

// Keeps the player's data on the device.
//
// A little over a second after a change, all changed blocks are written together. The device therefore always holds a
// state that the player has seen: nothing is paid for and missing, or owned and not paid for. The data is then sent to
// the server, see ServerDataManager.
class LocalDataManager : public engine::Module {
public:
    LocalDataManager();
    ~LocalDataManager() override;
    static LocalDataManager& Ins();   // the current one

    // Opens the data of SaveParams::UID, before the first block is read. After a failure nothing is read or written; it
    // can be tried again. A damaged file is moved aside, and the store starts empty.
    engine::Result<> InitDB();
    // Whether the device already held current data of this player. If not, the server's copy comes first.
    bool CheckDBExists() const { return _checkDBExists; }
    // Tables whose content could not be read. It was set aside and the server's copy is left alone, until
    // ServerDataManager::LoadUnreadable fetches that.
    const std::set<std::string>& UnreadableTables() const { return _unreadable; }
    // Whether this run moved a damaged file aside.
    bool WasDamaged() const { return _wasDamaged; }
    // Whether this run gave up on something that could not be read, because the server has no usable copy either.
    bool HasLostData() const { return _hasLostData; }

    // The live block of the run, loaded at its first use; a new one when nothing is stored.
    template <std::derived_from<DataBlock> T>
    T& GetData() {
        return static_cast<T&>(FindOrLoad(typeid(T), [] { return std::unique_ptr<DataBlock>(new T()); }));
    }
    // Returns null when it was not used yet.
    DataBlock* GetDataBlockByName(std::string_view name) const;

    // Off at first, and during a fight. Changes made meanwhile are written afterwards.
    void SetEnabled(bool value) { _isEnabled = value; }
    void OnUpdate() override;
    // Writes all changes now, even while the store is off.
    void CheckSave();
    bool IsWriting() const { return !_writing.empty(); }
    // Whether the last write failed. It is tried again every few seconds, and the server gets the changes anyway.
    bool HasFailedWrite() const { return _device != Device::Current; }
    // Writes all changes and waits for the disk.
    engine::Result<> WriteNow();

    // Writes what is left and waits for the disk. The store does it by itself when the program quits.
    void Close();
    // Closes the store and deletes what the device holds of this player.
    engine::Result<> CleanLocalData();

    // The version of the running game, and the major and minor part of the highest one that had played with this data
    // before; empty for a new player.
    void SetAppVer(const std::string& ver);
    const std::string& GetSavedAppVer() const { return _savedAppVer; }

    // For the server channel.

    using SavedFunction = engine::Callback<void(std::vector<SavedText>)>;
    void SetSavedFunction(SavedFunction saved) { _saved = std::move(saved); }
    // Whether the server may lack something, also from an earlier run. Noted together with the data itself.
    bool CheckSaving();
    void SetAllUploaded();
    // The server has changes that could not be written here: unless a write succeeds, the next start loads its copy.
    void SetServerIsAhead();
    // The names of StoredTexts.
    std::vector<std::string> StoredTables() const;
    // Every table as it is stored, without those that the server must not get.
    std::vector<SavedText> StoredTexts() const;
    // Writes and uploads the named tables again.
    void ResaveData(const std::vector<std::string>& tables);
    // Replaces everything stored here, or only the unreadable tables, with the server's copy (table name to JSON). It
    // is atomic, and must be called before the first block is read. An unreadable table without a usable copy on the
    // server is left as it is.
    enum class Import { Everything, Unreadable };
    engine::Task<engine::Result<>> SyncToDB(engine::Json data, Import import);

private:
    struct Row {
        int Ver;
        std::optional<std::string> Text;   // nullopt when it can't be deciphered
    };
    using MakeBlock = std::unique_ptr<DataBlock> (*)();
    // Whether the device holds all that the player has seen.
    enum class Device {
        Current,
        Behind,            // the last write failed and is tried again
        BehindTheServer,   // the same, and the server has got the changes; a mark tells the next start
    };

    DataBlock& FindOrLoad(std::type_index type, MakeBlock make);
    DataBlock& Load(std::type_index type, MakeBlock make);
    DataBlock& Add(std::type_index type, std::unique_ptr<DataBlock> block);
    void Migrate(DataBlock& block, const engine::Json& stored);
    engine::Result<std::optional<Row>> ReadLast(std::string_view table) const;
    engine::Result<> Open();
    engine::Result<bool> CheckTables();
    void SetAside(std::string_view table, bool isUnfit);
    void StartFromStored();

    std::vector<SavedText> Fill(engine::Transaction& save);
    void PutFlag(engine::Transaction& save, int isSaving);
    engine::Task<> Save();
    void EndWrite(const engine::Result<>& result, std::vector<SavedText> texts);
    // Returns the tables that stay without a usable copy.
    engine::Result<std::set<std::string>> PutServerCopy(engine::Transaction& replace, const engine::Json& data,
                                                        Import import);

    std::unique_ptr<engine::Database> _database;
    std::vector<std::unique_ptr<DataBlock>> _blocks;   // in order of their first use
    std::unordered_map<std::type_index, DataBlock*> _blocksByType;
    std::set<std::string> _unreadable;
    std::string _appVer, _savedAppVer;
    SavedFunction _saved;

    std::vector<DataBlock*> _writing;   // on their way to the disk
    bool _isSaveWanted = false;         // as soon as that has ended
    double _pause = 0;                  // after a failure, growing
    double _pausesUntil = 0;

    Device _device = Device::Current;
    bool _wasDamaged = false, _hasLostData = false;
    bool _checkDBExists = false;
    bool _isEnabled = false;
    engine::Subscription _quit;
    engine::Life _life;
};

// The live block of the run: GetData<SeasonData>().JoinSeasonID = 4;
template <std::derived_from<DataBlock> T>
T& GetData() {
    return LocalDataManager::Ins().GetData<T>();
}

}   // namespace game
