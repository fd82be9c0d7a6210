#pragma once

#include "engine/json/JsonWriter.h"
#include "server/GameServer.h"
#include "server/SaveChannel.h"
#include "support/PlayerStore.h"
#include "support/TempFolder.h"

#include <optional>
#include <string>

// A game server whose copy of the players' data is looked at and changed. Its clock stands still.
class SaveServer {
public:
    using Tables = server::SavedTables;
    static constexpr int64_t Now = 1767225600;

    // Until then no thread runs.
    void Start() {
        if (_server) return;
        server::Settings settings;
        settings.Folder = _folder.Path();
        settings.DataKey = PlayerStore::DataKey;
        settings.NowMs = [] { return Now * 1000 + 999; };
        _server.emplace(std::move(settings));
    }
    std::string Address() const { return _server->Address(); }

    Tables Saved(const std::string& user) {
        Tables tables;
        Run([&](server::Store::Texts& texts) { tables = ReadSaved(texts, user); });
        return tables;
    }
    void SetSaved(const std::string& user, const Tables& tables) {
        Run([&](server::Store::Texts& texts) {
            RemoveSaved(texts, user);
            WriteSaved(texts, user, tables);
        });
    }

    int Batches() const { return _server->Asked(savePath); }

    // The next batches are not taken, but answered with this.
    void Refuse(int code, int times, std::string_view data = "") {
        engine::JsonWriter reply;
        reply.BeginObject().Key("code").Write(code).Key("message").Write("").Key("data").Write(data).EndObject();
        _server->Misbehave({.What = server::Fault::Kind::Instead,
                            .Path = savePath,
                            .Times = times,
                            .Status = 200,
                            .Body = reply.Take()});
    }
    // While it is silent, the player waits in vain for his data.
    void SetSilent(bool isSilent) {
        _server->Behave();
        if (isSilent) _server->Misbehave({.What = server::Fault::Kind::Silent, .Path = "/api/data/loadData"});
    }

private:
    static constexpr const char* savePath = "/api/data/saveData";

    void Run(const server::Store::Step& step) {
        if (_server)
            _server->Run(step);
        else
            server::Store(_folder.Path()).Run(step);
    }

    TempFolder _folder;
    std::optional<server::GameServer> _server;
};
