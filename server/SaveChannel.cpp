#include "server/SaveChannel.h"

#include "data/save/SaveFormat.h"
#include "engine/json/Json.h"
#include "server/Players.h"

#include <algorithm>

namespace server {
namespace {

using engine::Json;
using engine::JsonWriter;

constexpr int done = 0, noData = 1001;
constexpr const char* profileTable = "Self_DB";

struct SaveReply {
    int code = done;
    std::string message, data;
};
RECORD(SaveReply, code, message, data)

std::string ListName(const std::string& player) { return "save/" + player; }
std::string TableName(const std::string& player, const std::string& table) { return "save/" + player + "/" + table; }

}   // namespace

SavedTables ReadSaved(const Store::Texts& texts, const std::string& player) {
    SavedTables tables;
    for (const std::string& table : texts.Read<std::vector<std::string>>(ListName(player)))
        tables.Set(table, texts.Get(TableName(player, table)).value_or(""));
    return tables;
}

std::optional<std::string> ReadSavedTable(const Store::Texts& texts, const std::string& player,
                                          const std::string& table) {
    return texts.Get(TableName(player, table));
}

void WriteSaved(Store::Texts& texts, const std::string& player, const SavedTables& tables) {
    auto names = texts.Read<std::vector<std::string>>(ListName(player));
    const size_t known = names.size();
    for (const auto& [table, text] : tables) {
        if (std::ranges::find(names, table) == names.end()) names.push_back(table);
        texts.Set(TableName(player, table), text);
    }
    if (names.size() != known) texts.Write(ListName(player), names);
    if (const std::string* profile = tables.Find(profileTable)) NoteProfile(texts, player, *profile);
}

void RemoveSaved(Store::Texts& texts, const std::string& player) {
    for (const std::string& table : texts.Read<std::vector<std::string>>(ListName(player)))
        texts.Remove(TableName(player, table));
    texts.Remove(ListName(player));
    ForgetPlayer(texts, player);
}

std::string SaveChannel::Save(const Request& request) {
    const std::optional<std::string> text = game::FromBatch(request.Body, _dataKey);
    const std::optional<Json> batch = text ? engine::ParseJson(*text) : std::nullopt;
    if (!batch || !engine::Child(*batch, "data").is_object()) throw BadRequest(400, "this is no batch of saved data");
    const auto player = engine::Get<std::string>(*batch, "uid");
    CheckPlayer(player);
    const auto tables = engine::Get<SavedTables>(*batch, "data");
    _store.Run([&](Store::Texts& texts) { WriteSaved(texts, player, tables); });
    return engine::ToJsonText(SaveReply());
}

std::string SaveChannel::Load(const Request& request) {
    SavedTables tables;
    _store.Run([&](const Store::Texts& texts) { tables = ReadSaved(texts, request.Player()); });
    if (tables.empty()) return engine::ToJsonText(SaveReply{noData, "", ""});
    JsonWriter snapshot;
    snapshot.BeginObject().Key("currTS").Write(request.NowMs).Key("data").Write(tables).EndObject();
    return engine::ToJsonText(SaveReply{done, "", game::ToBatch(snapshot.Take(), _dataKey)});
}

std::string SaveChannel::Delete(const Request& request) {
    _store.Run([&](Store::Texts& texts) { RemoveSaved(texts, request.Player()); });
    return engine::ToJsonText(SaveReply());
}

std::string SaveChannel::Time(const Request& request) {
    JsonWriter reply;
    reply.BeginObject().Key("code").Write(done).Key("data");
    return reply.BeginObject().Key("ts").Write(request.NowMs).EndObject().EndObject().Take();
}

}   // namespace server
