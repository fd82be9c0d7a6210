/*
 * Carries saved tables to the game server and back, and keeps count of the server's time. Texts
 * that the local store reports gather in _cacheData. PostSave moves them to _sent, packs them on a
 * worker and uploads them; Answer then confirms the batch or puts its texts back. A non-empty
 * _sent means that a batch is on its way, and _channel says whether OnUpdate may start one.
 * Loading runs through Load, Ask and Take into the local store. At quit, SendLast does the sending
 * without frames.
 */
#include "data/save/ServerDataManager.h"

#include "data/save/SaveFormat.h"
#include "data/save/SaveParams.h"
#include "data/save/SaveToServerFlag.h"
#include "data/save/ServerErrorCode.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/task/Worker.h"
#include "engine/json/Json.h"
#include "engine/net/Http.h"
#include "engine/storage/Preferences.h"
#include "framework/ZaveDedi.h"
#include "framework/define/PlayerPrefsDefine.h"

#include <algorithm>
#include <cassert>
#include <chrono>
#include <optional>

namespace game {

struct TSaveReq {
    std::string uid, v, dev;
    int64_t ts = 0;   // when the batch was made, in seconds of the device's clock
    std::string os, dv;
    engine::OrderedMap<std::string, std::string> data;
};
RECORD(TSaveReq, uid, v, dev, ts, os, dv, data)

struct TSaveRsp {
    // Starts as a failure, so that a reply whose code was never filled in doesn't pass for a
    // success.
    EServerErrorCode code = EServerErrorCode::ServerError;
    std::string message, data;
};
RECORD(TSaveRsp, code, message, data)

namespace {

using engine::Clock;
using engine::HttpRequest;
using engine::HttpResult;
using engine::Json;
using engine::Log;
using engine::LogLevel;
using engine::Task;

// The constructor sets it. The destructor clears it only if it still points to that object, so a
// successor created earlier stays current.
ServerDataManager* serverInstance = nullptr;

constexpr double secondsBetweenBatches = 5;
constexpr double longestUpload = 30;   // one attempt, on a slow line
constexpr double longestWait = 6;      // for an answer that the player waits for
constexpr std::chrono::seconds longestQuit{2};
constexpr int beforeTheStoreCloses = 999;   // among the quit hooks

bool EndsTheGame(EServerErrorCode code) {
    return code == EServerErrorCode::SaveUserRelogin || code == EServerErrorCode::UpgradeVersion ||
           code == EServerErrorCode::Relogin;
}

void LogRetry(int number, int status, const std::string& error) {
    Log(LogLevel::Warning, "Retry #", number, " Status ", status, " Error: ", error);
}

HttpRequest WithRetries(HttpRequest request, int retries, double pauseSeconds) {
    request.retries = retries;
    request.pauseSeconds = pauseSeconds;
    request.retriesOn = HttpRequest::Retry::AnyFailure;
    request.beforeRetry = LogRetry;
    return request;
}

// Returns nullopt, and ends the request, if no answer comes in time.
Task<std::optional<HttpResult>> SendWithin(double seconds, HttpRequest request) {
    Task<HttpResult> answer = Send(std::move(request));
    const double end = Clock::UnscaledTime() + seconds;
    co_await engine::Until([&] { return answer.IsDone() || Clock::UnscaledTime() >= end; });
    // Leaving here destroys `answer`, the only handle on the request. An answer that arrives in
    // the same frame as the limit still counts, because IsDone is asked first.
    if (!answer.IsDone()) co_return std::nullopt;
    co_return co_await std::move(answer);
}

// Returns the answer to a request for the player's data. Logs the reason if there is none.
Task<std::optional<TSaveRsp>> Ask(std::string name, HttpRequest request) {
    // The six seconds cover the whole exchange, not one attempt: three pauses of 2 seconds would
    // already use them up.
    const std::optional<HttpResult> answer = co_await SendWithin(longestWait, WithRetries(std::move(request), 3, 2));
    std::optional<TSaveRsp> reply;
    if (!answer)
        Log(LogLevel::Warning, name, " Timeout.");
    else if (!answer->IsOk())
        Log(LogLevel::Warning, name, " Error:", answer->status, " ", answer->error);
    else if (reply = engine::FromJsonText<TSaveRsp>(answer->body); !reply)
        Log(LogLevel::Warning, name, " Error: the answer is no JSON");
    // Filled for any readable answer, even one with an error code; the callers judge the code.
    co_return reply;
}

// The values follow the member order of TSaveReq. Five of them are strings, so two that changed
// places would still compile.
TSaveReq BatchOf(const engine::OrderedMap<std::string, std::string>& tables) {
    return {ZaveDedi::UID(),
            SaveParams::Ins().AppVer,
            ZaveDedi::DevID(),
            Clock::DeviceNow(),
            ZaveDedi::OS(),
            ZaveDedi::DataVer(),
            tables};
}

HttpRequest WithSecret(HttpRequest request) {
    const std::string& secret = SaveParams::Ins().HostSecret;
    if (!secret.empty()) request.headers.emplace_back("Game-Secret", secret);
    return request;
}

HttpRequest SaveRequest(std::string body) {
    return WithSecret(engine::PostText(SaveParams::Ins().Host + "/api/data/saveData", std::move(body)));
}

// A failed request and an unreadable body both give nullopt, so callers treat them alike.
std::optional<TSaveRsp> ReplyOf(const HttpResult& result) {
    return result.IsOk() ? engine::FromJsonText<TSaveRsp>(result.body) : std::nullopt;
}

// `held` is {"held": [table, …]}. A server that doesn't send it is assumed to have everything.
bool LacksTables(const std::string& held, const std::vector<std::string>& stored) {
    const std::optional<Json> told = engine::ParseJson(held);
    if (!told || !engine::Child(*told, "held").is_array()) return false;
    const auto tables = engine::Get<std::vector<std::string>>(*told, "held");
    // With "A" held and "A", "B" stored, "B" is counted 0 times and the result is true. An empty
    // held list makes any stored table count as lacking.
    return std::ranges::any_of(stored, [&](const auto& table) { return std::ranges::count(tables, table) == 0; });
}

std::optional<Json> Unpack(const std::string& batch, const std::string& key) {
    const std::optional<std::string> text = FromBatch(batch, key);
    return text ? engine::ParseJson(*text) : std::nullopt;
}

}   // namespace

ServerDataManager::ServerDataManager() { serverInstance = this; }

ServerDataManager& ServerDataManager::Ins() {
    assert(serverInstance);
    return *serverInstance;
}

// Counting starts now, so the first ordinary batch waits its five seconds too. The store's
// function and the quit hook capture `this`; the destructor takes the first one back, and _life
// holds the second.
void ServerDataManager::OnCreate(const std::any&) {
    _lastDT = Clock::UnscaledTime();
    LocalDataManager::Ins().SetSavedFunction([this](std::vector<SavedText> saved) {
        for (SavedText& text : saved) Add(std::move(text));
    });
    _life.Keep(engine::App::QuitHooks().Add(beforeTheStoreCloses, [this] { SendLast(); }));
}

ServerDataManager::~ServerDataManager() {
    LocalDataManager::Ins().SetSavedFunction({});
    if (serverInstance == this) serverInstance = nullptr;
}

// Sending

void ServerDataManager::Start() {
    if (_channel != Channel::Closed) _channel = Channel::Open;
}

// Closed is final, as neither Start nor Stop leaves it. New isn't turned into Paused either,
// because SendLast sends when paused but not while the channel is new.
void ServerDataManager::Stop() {
    if (_channel == Channel::Open) _channel = Channel::Paused;
}

// A later text replaces the waiting one of the same table, so a batch has one text for each table,
// the newest.
void ServerDataManager::Add(SavedText saved) { _cacheData.Set(saved.Table, std::move(saved.Json)); }

void ServerDataManager::OnUpdate() {
    if (_channel != Channel::Open || IsSending() || _cacheData.empty()) return;
    if (_isUrgent && LocalDataManager::Ins().IsWriting()) return;   // that is what shall leave
    // If the last batch began or failed at 100.0, the next ordinary one starts in the first frame
    // after 105.0. An urgent request with an empty queue stays pending until there is something to
    // send.
    if (_isUrgent || Clock::UnscaledTime() - _lastDT > secondsBetweenBatches) Spawn(_life, PostSave());
}

// This only writes and raises the flag; OnUpdate does the sending. While the channel isn't open,
// the flag waits for Start.
void ServerDataManager::SaveImmediately() {
    LocalDataManager::Ins().CheckSave();
    _isUrgent = true;
}

void ServerDataManager::SaveAllToServer() {
    for (SavedText& text : LocalDataManager::Ins().StoredTexts()) Add(std::move(text));
    // Unlike OnUpdate, this also sends while the channel is new or paused. If a batch is on its
    // way, the texts stay queued for a later one.
    if (_channel != Channel::Closed && !IsSending() && !_cacheData.empty()) Spawn(_life, PostSave());
}

Task<bool> ServerDataManager::SaveAndWait() {
    LocalDataManager& store = LocalDataManager::Ins();
    store.CheckSave();
    // Compared in the loop, so that a failure during this call ends the wait, while earlier ones
    // don't matter.
    const int failures = _failures;
    while (store.IsWriting() || IsSending() || !_cacheData.empty()) {
        if (_channel == Channel::Closed || _failures != failures) co_return false;
        // With no write and no batch under way, the loop condition guarantees that _cacheData has
        // something to send. The five seconds and a pause are ignored here.
        if (!store.IsWriting() && !IsSending()) Spawn(_life, PostSave());
        co_await engine::NextFrame();
    }
    // An empty queue alone doesn't prove success; the store's own record of what the server lacks
    // decides.
    co_return !store.CheckSaving();
}

void ServerDataManager::DisableSaveServerFlag() { GetData<SaveToServerFlag>().SetNeedSaveToServer(false); }

// One batch is on its way at a time, so that an older text never overtakes a newer one.
Task<> ServerDataManager::PostSave() {
    // Cleared before the upload, so that a SaveImmediately during it raises the flag again and the
    // next batch leaves without delay.
    _isUrgent = false;
    _lastDT = Clock::UnscaledTime();
    // From here on IsSending is true, which holds back a second batch. Texts that arrive during
    // the upload gather in the emptied _cacheData.
    _sent = std::exchange(_cacheData, {});
    // Read before the upload because it describes the texts of this batch. A write that fails
    // later belongs to a later one.
    const bool isAhead = LocalDataManager::Ins().HasFailedWrite();

    // The lambda owns copies of the texts and the key, so the worker doesn't touch members that
    // change during play.
    const auto pack = [batch = BatchOf(_sent), key = SaveParams::Ins().DataKey] {
        return ToBatch(engine::ToJsonText(batch), key);
    };
    std::string body = co_await engine::Worker(pack);
    HttpRequest request = WithRetries(SaveRequest(std::move(body)), 3, 3);
    request.limitSeconds = longestUpload;
    const HttpResult result = co_await Send(std::move(request));
    Answer(result, isAhead);
}

// Each path has to empty _sent, through Confirm or KeepForNextBatch. Otherwise IsSending would
// stay true and no further batch could start.
void ServerDataManager::Answer(const HttpResult& result, bool isAhead) {
    const std::optional<TSaveRsp> reply = ReplyOf(result);
    if (reply && reply->code == EServerErrorCode::Success) {
        Confirm(reply->data, isAhead);
        // Texts that came in during the upload, or that Confirm has queued again, are still
        // unknown to the server, so the store must not be marked as uploaded yet.
        if (_cacheData.empty()) LocalDataManager::Ins().SetAllUploaded();
        return;
    }
    KeepForNextBatch();
    if (!reply) return Log(LogLevel::Warning, "Error:", result.status, " ", result.error);
    Log(LogLevel::Warning, "the server did not take the data: ", reply->code);
    // The reply's data names the tables, as in {"db_name": ["A"]}. If it can't be parsed, the
    // texts put back above still go out with the next batch.
    if (reply->code == EServerErrorCode::ResaveData) {
        const std::optional<Json> named = engine::ParseJson(reply->data);
        if (named) LocalDataManager::Ins().ResaveData(engine::Get<std::vector<std::string>>(*named, "db_name"));
    } else if (EndsTheGame(reply->code)) {
        // Closed before the hook is called, so that SendLast sends nothing when the game then
        // quits.
        StopSaveToServer();
        SaveParams::Ins().ExitApp(int(reply->code));
    }
}

void ServerDataManager::Confirm(const std::string& held, bool isAhead) {
    LocalDataManager& store = LocalDataManager::Ins();
    _sent.clear();
    // The server now has changes that the device failed to write, and the store has to know that
    // its own copy is the older one.
    if (isAhead) store.SetServerIsAhead();

    // Data that is being written or is queued may be new to the server. The answer to that batch will show it.
    if (store.IsWriting()) return;
    std::vector<std::string> stored = store.StoredTables();
    // Tables that wait in the queue are expected to be absent from the server. With A, B and C
    // stored, C waiting and only A held, B is the one that shows a loss, and then all stored texts
    // are queued.
    std::erase_if(stored, [this](const std::string& table) { return _cacheData.Find(table) != nullptr; });
    if (!LacksTables(held, stored)) return;
    Log(LogLevel::Warning, "the server has lost some of the player's data and gets all of it again");
    for (SavedText& text : store.StoredTexts()) Add(std::move(text));
}

// No frames are played any more, so this blocks.
void ServerDataManager::SendLast() {
    LocalDataManager& store = LocalDataManager::Ins();
    // Comes before the channel check, so that the device gets its copy even when nothing may be
    // sent.
    const bool isWritten = bool(store.WriteNow());
    if (_channel == Channel::New || _channel == Channel::Closed) return;

    // A batch that is still on its way may arrive after this one, so the next start must send everything again.
    const bool mayBeOvertaken = IsSending();
    // The unanswered texts join the last batch, except where a newer text of the same table is
    // waiting.
    KeepForNextBatch();
    using Seconds = std::chrono::duration<double>;
    const auto end = std::chrono::steady_clock::now() + longestQuit;
    bool isSent = false;
    for (int batch = 0; batch < 2 && !_cacheData.empty(); ++batch) {   // the second is for a server that lacks tables
        HttpRequest request = SaveRequest(ToBatch(engine::ToJsonText(BatchOf(_cacheData)), SaveParams::Ins().DataKey));
        // Both batches share one deadline: if the first takes 1.5 seconds, the second gets 0.5.
        // The lower bound keeps a used-up limit above zero.
        request.limitSeconds = std::max(Seconds(end - std::chrono::steady_clock::now()).count(), 0.001);
        const std::optional<TSaveRsp> reply = ReplyOf(SendNow(request));
        // The texts stay in _cacheData, so the store isn't marked as uploaded below.
        if (!reply || reply->code != EServerErrorCode::Success) break;
        isSent = true;
        _cacheData.clear();
        Confirm(reply->data, !isWritten);
    }
    if (isSent && _cacheData.empty() && !mayBeOvertaken) store.SetAllUploaded();
    // One copy is enough to go on, on the device or on the server. Only when both failed does the
    // program end with code 1.
    if (isSent || isWritten) return;
    Log(LogLevel::Error, "the last changes are lost: neither the device nor the server took them");
    engine::App::Quit(1);
}

// The raised count is what SaveAndWait watches for. Restarting the clock makes an ordinary next
// attempt wait five seconds from the failure, not from the start of the batch.
void ServerDataManager::KeepForNextBatch() {
    ++_failures;
    _lastDT = Clock::UnscaledTime();
    for (auto& [table, text] : std::exchange(_sent, {}))
        _cacheData.Add(table, std::move(text));   // unless there is a newer one
}

// Loading

Task<ServerDataManager::LoadResult> ServerDataManager::LoadData() { return Load(LocalDataManager::Import::Everything); }
Task<ServerDataManager::LoadResult> ServerDataManager::LoadUnreadable() {
    return Load(LocalDataManager::Import::Unreadable);
}

Task<ServerDataManager::LoadResult> ServerDataManager::Load(LocalDataManager::Import import) {
    const SaveParams& params = SaveParams::Ins();
    const std::string query = engine::EncodeFields({{"uid", ZaveDedi::UID()},
                                                    {"dv", ZaveDedi::DataVer()},
                                                    {"dev", ZaveDedi::DevID()},
                                                    {"ts", std::to_string(Clock::DeviceNow())},
                                                    {"os", ZaveDedi::OS()},
                                                    {"v", params.AppVer}});
    const std::optional<TSaveRsp> reply =
        co_await Ask("LoadData", WithSecret(engine::Get(params.Host + "/api/data/loadData?" + query)));
    LoadResult result;
    // Code keeps its default of 101 here, which is the NetworkError value.
    if (!reply) co_return result;
    result.Code = int(reply->code);
    if (reply->code == EServerErrorCode::SaveUserNoUser) {
        // The server has nothing to protect or prefer, so the device's data is uploaded.
        result.Ok =
            bool(co_await LocalDataManager::Ins().SyncToDB(Json::object(), LocalDataManager::Import::Unreadable));
        // Only after the import has worked, because the upload takes its texts from the store.
        if (result.Ok) SaveAllToServer();
    } else if (reply->code == EServerErrorCode::Success) {
        result.Ok = co_await Take(reply->data, import);
    } else {
        Log(LogLevel::Warning, "LoadData res code > 0:", reply->code);
    }
    const bool isAnswered = reply->code == EServerErrorCode::SaveUserNoUser || reply->code == EServerErrorCode::Success;
    // Tells a device that couldn't store the data from a snapshot that couldn't be read: the
    // latter also leaves Ok false, but is no failed write.
    result.IsDeviceFailure = isAnswered && !result.Ok && LocalDataManager::Ins().HasFailedWrite();
    if (result.Ok && params.Preferences) {
        // Changed only after the data is stored, so a failed load leaves the setting as it was. If
        // saving the setting fails, that is logged and the load still counts.
        params.Preferences->Set(PlayerPrefsDefine::GAME_SETTING_LOAD_SERVER, "false");
        if (auto saved = params.Preferences->Save(); !saved) Log(LogLevel::Warning, saved.Error());
    }
    co_return result;
}

// {"currTS": milliseconds, "data": {table: text}}
Task<bool> ServerDataManager::Take(std::string batch, LocalDataManager::Import import) {
    // Deciphering, unzipping and parsing happen on the worker. The batch is moved in, since this
    // coroutine doesn't need it again.
    const auto unpack = [batch = std::move(batch), key = SaveParams::Ins().DataKey] { return Unpack(batch, key); };
    const std::optional<Json> snapshot = co_await engine::Worker(unpack);
    // Returns before SyncToDB, so a damaged snapshot leaves the device's data alone.
    if (!snapshot || !engine::Child(*snapshot, "data").is_object()) {
        Log(LogLevel::Warning, "LoadData json == null");
        co_return false;
    }
    // Set before the import, so the time is kept even if storing fails. A value of zero or less is
    // ignored.
    SetServerTime(engine::Get<int64_t>(*snapshot, "currTS"));
    const engine::Result<> imported =
        co_await LocalDataManager::Ins().SyncToDB(engine::Child(*snapshot, "data"), import);
    if (!imported) Log(LogLevel::Warning, "LoadData Error:", imported.Error());
    co_return bool(imported);
}

Task<bool> ServerDataManager::DeleteData() {
    StopSaveToServer();
    _life.Renew();   // a batch on its way would bring the data back
    // The upload that was ended can't clear this any more, and IsSending would stay true.
    _sent.clear();
    const SaveParams& params = SaveParams::Ins();
    const std::string query = engine::EncodeFields({{"uid", ZaveDedi::UID()}, {"v", "1"}});
    const std::optional<TSaveRsp> reply =
        co_await Ask("DeleteData", WithSecret(engine::Get(params.Host + "/api/data/deleteData?" + query)));
    co_return reply && reply->code == EServerErrorCode::Success;
}

// Each step runs even if the one before it failed, and the game ends in any case. DeleteData
// closes the channel first, so the quit can't upload the data again.
Task<> ServerDataManager::CleanAllData() {
    Log(LogLevel::Log, "---------清除数据----------");
    const bool isDeleted = co_await DeleteData();
    if (!isDeleted) Log(LogLevel::Error, "the server keeps its copy of the player's data");
    if (const auto cleaned = LocalDataManager::Ins().CleanLocalData(); !cleaned)
        Log(LogLevel::Error, "the player's data stays on this device: ", cleaned.Error());
    engine::App::Quit();
}

Task<int64_t> ServerDataManager::GetServerTime() {
    const std::optional<HttpResult> answer =
        co_await SendWithin(longestWait, WithRetries(engine::Get(SaveParams::Ins().Host + "/api/data/time"), 2, 2));
    const std::optional<Json> reply = answer && answer->IsOk() ? engine::ParseJson(answer->body) : std::nullopt;
    // The default of -1 keeps a reply without a code from counting as a success. Each kind of
    // failure ends as 0, which SetServerTime ignores, so the last known time stays in use.
    const int64_t ms = reply && engine::Get<int>(*reply, "code", -1) == int(EServerErrorCode::Success)
                           ? engine::Get<int64_t>(engine::Child(*reply, "data"), "ts")
                           : 0;
    SetServerTime(ms);
    if (ms <= 0)
        Log(LogLevel::Warning, "GetServerTime Error: the time counts on from ",
            _serverTime > 0 ? "the last answer" : "the device's clock");
    co_return ServerTime();
}

void ServerDataManager::SetServerTime(int64_t ms) {
    if (ms <= 0) return;
    // Whole seconds; the rest is dropped, so 1999 ms becomes 1.
    _serverTime = ms / 1000;
    _serverTimeAt = Clock::RealTime();
}

int64_t ServerDataManager::ServerTime() const {
    // If the server said 1000 when the real time was 50.0, the result at 53.7 is 1003.
    return _serverTime > 0 ? _serverTime + int64_t(Clock::RealTime() - _serverTimeAt) : Clock::DeviceNow();
}

}   // namespace game
