#include "server/GameServer.h"

#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "server/Api.h"
#include "server/HttpServer.h"
#include "server/SaveChannel.h"
#include "server/ServerClock.h"

#include <chrono>

namespace server {
namespace {

constexpr std::string_view contentPath = "GET /content/";

}   // namespace

int64_t MachineNowMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

class GameServer::Parts {
public:
    explicit Parts(Settings settings)
        : _settings(std::move(settings)),
          _store(_settings.Folder),
          _clock(_store, _settings.NowMs ? _settings.NowMs : MachineNowMs),
          _saves(_store, _settings.DataKey),
          _api(_store, _settings.AppKey, std::move(_settings.Tables)),
          _http(_settings.Port, [this](Request& request) { return Answer(request); }) {}
    ~Parts() { Faults.Clear(); }

    int Port() const { return _http.Port(); }
    void Run(const Store::Step& step) { _store.Run(step); }

    FaultList Faults;

private:
    HttpAnswer Answer(Request& request) {
        const std::optional<Fault> fault = Faults.Next(request.Path);
        if (fault && fault->What == Fault::Kind::Instead) return {fault->Status, fault->Body};
        HttpAnswer answer = AnswerWell(request);
        if (!fault) return answer;
        if (fault->What == Fault::Kind::Late) Faults.Wait(std::chrono::milliseconds(fault->LateMs));
        if (fault->What == Fault::Kind::Silent) Faults.Wait(std::chrono::hours(1));
        answer.IsCutOff = fault->What != Fault::Kind::Late;
        return answer;
    }

    HttpAnswer AnswerWell(Request& request) {
        request.NowMs = _clock.NowMs();
        try {
            if (request.Path.starts_with("/api/data/") && request.Path != "/api/data/time" &&
                request.Secret != _settings.Secret)
                throw BadRequest(403, "only the game that started this server may use saved data");
            return {200, Route(request)};
        } catch (const BadRequest& error) {
            return {error.Status, error.what()};
        } catch (const std::exception& error) {
            engine::Log(engine::LogLevel::Error, "the game server failed at ", request.Path, ": ", error.what());
            return {500};
        }
    }

    std::string Route(const Request& request) {
        const std::string name = request.Method + " " + request.Path;
        if (name == "POST /api/data/saveData") return _saves.Save(request);
        if (name == "GET /api/data/loadData") return _saves.Load(request);
        if (name == "GET /api/data/deleteData") return _saves.Delete(request);
        if (name == "GET /api/data/time") return _saves.Time(request);
        if (name.starts_with(contentPath)) return ReadContent(name.substr(contentPath.size()));
        return _api.Answer(request);
    }

    std::string ReadContent(const std::string& name) const {
        if (name.find('/') != name.npos || name.starts_with('.')) throw BadRequest(400, "this is not a file name");
        const engine::Result<std::string> file = engine::ReadFile(_settings.Folder / "content" / name);
        if (file) return *file;
        if (name == "version.txt") return _settings.AppVersion;
        throw BadRequest(404, "there is no " + name);
    }

    Settings _settings;
    Store _store;
    ServerClock _clock;
    SaveChannel _saves;
    Api _api;
    HttpServer _http;   // the last one, because it uses the others
};

GameServer::GameServer(Settings settings) : _parts(std::make_unique<Parts>(std::move(settings))) {}
GameServer::~GameServer() = default;

std::string GameServer::Address() const { return "http://127.0.0.1:" + std::to_string(_parts->Port()); }
void GameServer::Run(const Store::Step& step) { _parts->Run(step); }
void GameServer::Misbehave(Fault fault) { _parts->Faults.Add(std::move(fault)); }
void GameServer::Behave() { _parts->Faults.Clear(); }
int GameServer::Asked(const std::string& path) const { return _parts->Faults.Asked(path); }

}   // namespace server
