/*
 * Plays the save service over HTTP on a loopback port and keeps each user's tables in memory. The
 * constructor sets up the routes and binds the port, Start launches the thread that listens, and
 * the destructor stops and joins it. The handlers and the test share the tables and the pending
 * refusals under one mutex. Batches are decoded and snapshots encoded with the same key.
 */
#include "support/SaveServer.h"

#include "data/SaveFormat.h"
#include "engine/json/Json.h"

#include <httplib.h>

using engine::JsonWriter;

namespace {

std::string Reply(int code, std::string_view data = "") {
    return JsonWriter()
        .BeginObject()
        .Key("code")
        .Write(code)
        .Key("message")
        .Write("")
        .Key("data")
        .Write(data)
        .EndObject()
        .Take();
}

}   // namespace

SaveServer::SaveServer(std::string dataKey) : _key(std::move(dataKey)), _server(std::make_unique<httplib::Server>()) {
    const auto answer = [](httplib::Response& response, const std::string& text) {
        response.set_content(text, "application/json");
    };
    _server->Post("/api/data/saveData", [=, this](const httplib::Request& request, httplib::Response& response) {
        answer(response, Save(request.body));
    });
    _server->Get("/api/data/loadData", [=, this](const httplib::Request& request, httplib::Response& response) {
        // Sleeps before Load takes the mutex, so a slow load doesn't hold up saves.
        std::this_thread::sleep_for(std::chrono::milliseconds(_delayMs));
        answer(response, Load(request.get_param_value("uid")));
    });
    _server->Get("/api/data/deleteData", [=, this](const httplib::Request& request, httplib::Response& response) {
        // An emptied user looks to Load like an unknown one, and both get 1001.
        SetSaved(request.get_param_value("uid"), {});
        answer(response, Reply(0));
    });
    _server->Get("/api/data/time", [=](const httplib::Request&, httplib::Response& response) {
        answer(response, R"({"code":0,"data":{"ts":1767225600999}})");
    });
    // Binding already here fixes the port before Start is called.
    _port = _server->bind_to_any_port("127.0.0.1");
}

SaveServer::~SaveServer() {
    // Without Start there is no thread to stop.
    if (!_thread.joinable()) return;
    _server->stop();
    _thread.join();
}

void SaveServer::Start() {
    if (_thread.joinable()) return;
    // Start returns only once the server is running, so the first request can't come too early.
    _thread = std::thread([this] { Listen(); });
    while (!_server->is_running()) std::this_thread::yield();
}

void SaveServer::Listen() { _server->listen_after_bind(); }

SaveServer::Tables SaveServer::Saved(const std::string& user) {
    const std::lock_guard lock(_mutex);
    // An unknown user gets an empty entry. The caller receives a copy, made under the lock.
    return _saved[user];
}

void SaveServer::SetSaved(const std::string& user, Tables tables) {
    const std::lock_guard lock(_mutex);
    _saved[user] = std::move(tables);
}

// Concerns saves alone; loads go on as usual. After Refuse(500, 2) the next two saves get this
// reply and the third is handled normally. A new call replaces whatever refusals are left.
void SaveServer::Refuse(int code, int times, std::string data) {
    const std::lock_guard lock(_mutex);
    _refusal = Reply(code, data);
    _refusals = times;
}

std::string SaveServer::Save(const std::string& body) {
    const std::lock_guard lock(_mutex);
    ++_batches;
    if (_refusals > 0) return --_refusals, _refusal;
    // Refused batches have been counted too: after two refusals, the third batch is the one that
    // fails here.
    if (_refusesSome && _batches % 3 == 0) return Reply(500);
    const auto text = game::FromBatch(body, _key);
    const auto batch = text ? engine::ParseJson(*text) : std::nullopt;
    if (!batch) return Reply(400);
    Tables& tables = _saved[engine::Get<std::string>(*batch, "uid")];
    // Merges into what is saved: tables that the batch doesn't name stay as they were.
    for (const auto& [table, json] : engine::Get<Tables>(*batch, "data")) tables.Set(table, json);
    return Reply(0);
}

std::string SaveServer::Load(const std::string& user) {
    const std::lock_guard lock(_mutex);
    const Tables& tables = _saved[user];
    if (tables.empty()) return Reply(1001);
    JsonWriter snapshot;
    // The same moment that the time route reports.
    snapshot.BeginObject().Key("currTS").Write(int64_t(1767225600999)).Key("data").Write(tables).EndObject();
    return Reply(0, game::ToBatch(snapshot.Take(), _key));
}
