#include "server/GameServer.h"

#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "server/Api.h"
#include "server/HttpServer.h"
#include "server/SaveChannel.h"
#include "server/ServerClock.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <thread>

namespace server {
namespace {

constexpr size_t longestForm = 256 << 10, longestHead = 64 << 10;
constexpr int queueLength = 1024;   // for clients that connect at the same time
constexpr std::string_view contentPath = "GET /content/";

// A web page can make its own host name resolve to this machine, but the browser still sends that name.
bool IsLoopbackName(std::string_view host) {
    const size_t colon = host.find_last_not_of("0123456789");
    if (colon != host.npos && host[colon] == ':') host = host.substr(0, colon);
    return host == "127.0.0.1" || host == "localhost" || host == "[::1]";
}

size_t SizeOf(const httplib::Headers& headers) {
    size_t size = 0;
    for (const auto& [name, value] : headers) size += name.size() + value.size();
    return size;
}

// Refuses a request by its head, before the library reads or unpacks the body.
httplib::Server::HandlerResponse CheckHead(const httplib::Request& request, httplib::Response& response) {
    const bool isFromBrowser = request.has_header("Origin") || request.has_header("Sec-Fetch-Site");
    if (isFromBrowser || !IsLoopbackName(request.get_header_value("Host")))
        response.status = 403;
    else if (request.method != "GET" && request.method != "POST")
        response.status = 405;
    else if (SizeOf(request.headers) > longestHead)
        response.status = 400;
    else if (request.has_header("Range") || request.has_header("Content-Encoding") || request.is_multipart_form_data())
        response.status = 415;
    else
        return httplib::Server::HandlerResponse::Unhandled;
    return httplib::Server::HandlerResponse::Handled;
}

std::string FromForm(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char code = 0;
        const char* const digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            plain += char(code);
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}

// "area=4&uid=ann"
void ReadForm(std::string_view form, httplib::Params& fields) {
    while (!form.empty()) {
        const std::string_view field = form.substr(0, form.find('&'));
        form.remove_prefix(std::min(field.size() + 1, form.size()));
        const size_t equals = std::min(field.find('='), field.size());
        if (field.empty()) continue;
        fields.emplace(FromForm(field.substr(0, equals)), FromForm(field.substr(std::min(equals + 1, field.size()))));
    }
}

// Announces the length of the answer and closes the connection in the middle of it.
void CutOff(httplib::Response& response) {
    const std::string body = std::exchange(response.body, {});
    response.set_content_provider(body.size() + 1, "application/json", [body](size_t, size_t, httplib::DataSink& sink) {
        sink.write(body.data(), body.size() / 2);
        return false;
    });
}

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
          _api(_store, _settings.AppKey, std::move(_settings.Tables)) {
        _http.set_pre_routing_handler(CheckHead);
        _http.Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
            Answer(request, "", response);
        });
        _http.Post(".*", [this](const httplib::Request& request, httplib::Response& response,
                                const httplib::ContentReader& reader) {
            if (std::optional<std::string> body = _http.ReadBody(reader, response))
                Answer(request, std::move(*body), response);
        });
        Listen();
    }
    ~Parts() {
        Faults.Clear();
        _http.stop();
        _thread.join();
    }

    int Port() const { return _port; }
    void Run(const Store::Step& step) { _store.Run(step); }

    FaultList Faults;

private:
    void Listen() {
        int socket = -1;
        _http.set_socket_options([&](int made) {
            socket = made;
            const int yes = 1;   // allows the port of a server that was killed
            setsockopt(made, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        _port = _settings.Port;
        if (_port == 0)
            _port = _http.bind_to_any_port("127.0.0.1");
        else if (!_http.bind_to_port("127.0.0.1", _port))
            _port = -1;
        if (_port < 0) throw std::runtime_error("the game server can't open its port");
        listen(socket, queueLength);   // httplib's own backlog is only 5
        _thread = std::thread([this] { _http.listen_after_bind(); });
        while (!_http.is_running()) std::this_thread::yield();
    }

    void Answer(const httplib::Request& http, std::string body, httplib::Response& response) {
        const std::optional<Fault> fault = Faults.Next(http.path);
        if (fault && fault->What == Fault::Kind::Instead) {
            response.status = fault->Status;
            return response.set_content(fault->Body, "application/json");
        }
        AnswerWell(http, std::move(body), response);
        if (!fault) return;
        if (fault->What == Fault::Kind::Late) Faults.Wait(std::chrono::milliseconds(fault->LateMs));
        if (fault->What == Fault::Kind::Silent) Faults.Wait(std::chrono::hours(1));
        if (fault->What != Fault::Kind::Late) CutOff(response);
    }

    void AnswerWell(const httplib::Request& http, std::string body, httplib::Response& response) {
        Request request{http.method, http.path, {}, std::move(body), _clock.NowMs()};
        try {
            httplib::Params fields = http.params;
            if (http.get_header_value("Content-Type").starts_with("application/x-www-form-urlencoded")) {
                if (request.Body.size() > longestForm) throw BadRequest(413, "the form is too long");
                ReadForm(request.Body, fields);
            }
            if (http.path.starts_with("/api/data/") && http.path != "/api/data/time" &&
                http.get_header_value("Game-Secret") != _settings.Secret)
                throw BadRequest(403, "only the game that started this server may use saved data");
            for (const auto& [name, value] : fields)
                if (!request.Fields.emplace(name, value).second) throw BadRequest(400, name + " is given twice");
            response.set_content(Route(request), "application/json");
        } catch (const BadRequest& error) {
            response.status = error.Status;
            response.set_content(error.what(), "text/plain");
        } catch (const std::exception& error) {
            engine::Log(engine::LogLevel::Error, "the game server failed at ", request.Path, ": ", error.what());
            response.status = 500;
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
    HttpServer _http;
    int _port = -1;
    std::thread _thread;
};

GameServer::GameServer(Settings settings) : _parts(std::make_unique<Parts>(std::move(settings))) {}
GameServer::~GameServer() = default;

std::string GameServer::Address() const { return "http://127.0.0.1:" + std::to_string(_parts->Port()); }
void GameServer::Run(const Store::Step& step) { _parts->Run(step); }
void GameServer::Misbehave(Fault fault) { _parts->Faults.Add(std::move(fault)); }
void GameServer::Behave() { _parts->Faults.Clear(); }
int GameServer::Asked(const std::string& path) const { return _parts->Faults.Asked(path); }

}   // namespace server
