#pragma once

#include "data/save/LocalDataManager.h"
#include "engine/app/Host.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
struct HttpResult;
}

namespace game {

// Keeps the game server's copy of the player's data up to date. The latest text of each table that the local store has
// written is queued here, and sent in one batch at most every five seconds. It is kept until the server confirms it,
// even across a restart: the local store remembers that the server is behind. When the program quits, it waits up to
// two seconds for the last batch.
class ServerDataManager : public engine::Module {
public:
    ServerDataManager();
    ~ServerDataManager() override;
    static ServerDataManager& Ins();   // the current one
    void OnCreate(const std::any& parameter) override;
    void OnUpdate() override;

    // Off at first, and during a battle. Data written meanwhile is sent afterwards.
    void Start();
    void Stop();
    void StopSaveToServer() { _channel = Channel::Closed; }   // for the rest of the run

    void Add(SavedText saved);
    // Writes the changes of this moment and sends them, without waiting for the five seconds.
    void SaveImmediately();
    // Sends everything that is stored. For a start after LocalDataManager::CheckSaving.
    void SaveAllToServer();
    // Writes and sends what has changed. True once the server has all of it, false when it can't be reached.
    engine::Task<bool> SaveAndWait();
    // The flag block is not sent any more, once the game has started.
    void DisableSaveServerFlag();

    struct LoadResult {
        int Code = 101;
        bool Ok = false;                // also when the server holds nothing of this player
        bool IsDeviceFailure = false;   // the server answered, but the device could not store it
    };
    // Replaces the device's data with the server's copy. Call it before the first block is read.
    engine::Task<LoadResult> LoadData();
    // The same for LocalDataManager::UnreadableTables alone.
    engine::Task<LoadResult> LoadUnreadable();
    // Deletes the server's copy; false when it could not be reached. Nothing is sent any more.
    engine::Task<bool> DeleteData();
    // For developers: deletes everything that the player has, here and on the server, and ends the game.
    engine::Task<> CleanAllData();

    // Seconds since 1970. Without an answer the time counts on from the server's last one; the device's clock is only
    // used until there has been one.
    engine::Task<int64_t> GetServerTime();
    int64_t ServerTime() const;   // the same without asking

private:
    enum class Channel {
        New,   // the start-up has not settled yet whose data counts
        Open,
        Paused,
        Closed,   // nothing more is sent in this run
    };

    engine::Task<LoadResult> Load(LocalDataManager::Import import);
    engine::Task<bool> Take(std::string batch, LocalDataManager::Import import);
    engine::Task<> PostSave();
    // `isAhead`: the batch had changes that the device could not write.
    void Answer(const engine::HttpResult& result, bool isAhead);
    void Confirm(const std::string& held, bool isAhead);
    bool IsSending() const { return !_sent.empty(); }
    void KeepForNextBatch();
    void SendLast();
    void SetServerTime(int64_t ms);

    engine::OrderedMap<std::string, std::string> _cacheData;   // table to text, waiting
    engine::OrderedMap<std::string, std::string> _sent;        // the batch on its way
    double _lastDT = 0;                                        // unscaled time of the last batch
    int64_t _serverTime = 0;                                   // as last received; 0: never
    double _serverTimeAt = 0;                                  // real time of that moment
    Channel _channel = Channel::New;
    bool _isUrgent = false;   // the next batch doesn't wait for the five seconds
    int _failures = 0;
    engine::Life _life;
};

}   // namespace game
