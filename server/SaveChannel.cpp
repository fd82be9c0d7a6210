#include "server/SaveChannel.h"

#include "data/save/SaveFormat.h"
#include "engine/crypto/Compression.h"
#include "engine/json/Json.h"
#include "engine/storage/Files.h"
#include "server/Players.h"

#include <algorithm>

namespace server {
namespace {

using engine::Json;
using engine::JsonWriter;

constexpr int done = 0, noData = 1001;
constexpr const char* profileTable = "Self_DB";

// Far above what the game sends.
constexpr size_t longestBatch = 16 << 20;   // unpacked
constexpr size_t mostTables = 128;          // of one player
constexpr size_t longestTableName = 64;
constexpr size_t mostBatchValues = 2 * mostTables, mostProfileValues = 10'000;

struct SaveReply {
    int code = done;
    std::string message, data;
};
RECORD(SaveReply, code, message, data)

std::string ListName(const std::string& player) { return "save/" + player; }
std::string TableName(const std::string& player, const std::string& table) { return "save/" + player + "/" + table; }

// An upper bound, found without building the tree, which takes many times the memory of the text.
size_t CountValues(std::string_view json) {
    size_t count = 1;
    bool isInString = false;
    for (size_t i = 0; i < json.size(); ++i) {
        if (json[i] == '"')
            isInString = !isInString;
        else if (isInString)
            i += json[i] == '\\';
        else
            count += json[i] == ',' || json[i] == '[' || json[i] == '{';
    }
    return count;
}

Json Unpack(const std::string& body, const std::string& key) {
    const std::optional<std::string> packed = game::FromRow(body, key);
    const std::optional<std::string> text = packed ? engine::Gunzip(*packed, longestBatch) : std::nullopt;
    std::optional<Json> batch = text && CountValues(*text) <= mostBatchValues ? engine::ParseJson(*text) : std::nullopt;
    if (!batch || !engine::Child(*batch, "data").is_object())
        throw BadRequest(400, "this is not a batch of saved data");
    return *std::move(batch);
}

void CheckTables(const SavedTables& tables) {
    for (const auto& [table, text] : tables) {
        if (!engine::IsSafeFolderName(table) || table.size() > longestTableName)
            throw BadRequest(400, "this is not a table name");
        if (table == profileTable && CountValues(text) > mostProfileValues)
            throw BadRequest(400, "the profile is too large");
    }
}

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
    if (names.size() > mostTables) throw BadRequest(400, "there are too many tables");
    if (names.size() != known) texts.Write(ListName(player), names);
    if (const std::string* profile = tables.Find(profileTable)) NoteProfile(texts, player, *profile);
}

void RemoveSaved(Store::Texts& texts, const std::string& player) {
    for (const std::string& table : texts.Read<std::vector<std::string>>(ListName(player)))
        texts.Remove(TableName(player, table));
    texts.Remove(ListName(player));
    ForgetPlayer(texts, player);
}

// The reply names all tables that the server holds of the player, so that the game can tell when some were lost.
std::string SaveChannel::Save(const Request& request) {
    const Json batch = Unpack(request.Body, _dataKey);
    const auto player = engine::Get<std::string>(batch, "uid");
    CheckPlayer(player);
    const auto tables = engine::Get<SavedTables>(batch, "data");
    CheckTables(tables);
    JsonWriter held;
    _store.Run([&](Store::Texts& texts) {
        WriteSaved(texts, player, tables);
        held.BeginObject().Key("held").Write(texts.Read<std::vector<std::string>>(ListName(player))).EndObject();
    });
    return engine::ToJsonText(SaveReply{done, "", held.Take()});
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
