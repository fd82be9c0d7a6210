#include "data/save/AsideRows.h"

#include "data/save/SaveFormat.h"
#include "data/save/SaveParams.h"
#include "engine/json/Json.h"
#include "engine/storage/Database.h"

namespace game {
namespace {

using engine::Transaction;

// Prefixes of the table's name.
constexpr std::string_view unreadable = "Unreadable_";   // numbered in the order in which they were set aside
constexpr std::string_view unfit = "Unfit_";             // the same
constexpr std::string_view awaiting = "AwaitsServer_";   // one row, numbered like the first unreadable one it is about
constexpr std::string_view fallback = "Fallback_";       // a copy of the table, and a mark below all its numbers

constexpr int32_t fallbackMark = INT32_MIN;

std::vector<int32_t> KeysOf(const Transaction& changes, std::string_view table) {
    const auto keys = changes.Keys(table);
    return keys ? *keys : std::vector<int32_t>();
}

std::string RowOf(const Transaction& changes, std::string_view table, int32_t key) {
    const auto row = changes.Get(table, key);
    return row ? row->value_or("") : "";
}

int32_t NextKey(const Transaction& changes, std::string_view table) {
    const std::vector<int32_t> keys = KeysOf(changes, table);
    return keys.empty() || keys.back() == INT32_MAX ? 0 : keys.back() + 1;
}

// Only a name that is too long is refused.
void Put(Transaction& changes, std::string_view table, int32_t key, std::string row) {
    static_cast<void>(changes.Put(table, key, std::move(row)));
}

void MoveToEnd(Transaction& changes, std::string_view from, std::string_view to) {
    for (const int32_t key : KeysOf(changes, from)) Put(changes, to, NextKey(changes, to), RowOf(changes, from, key));
    changes.ClearTable(from);
}

}   // namespace

void AsideRows::SetAside(Reason reason) {
    if (!AwaitsServer()) Put(_changes, Named(awaiting), NextKey(_changes, Named(unreadable)), "");
    MoveToEnd(_changes, _table, Named(reason == Reason::Unfit ? unfit : unreadable));
    DropFallback();
}

bool AsideRows::AwaitsServer() const { return !KeysOf(_changes, Named(awaiting)).empty(); }

bool AsideRows::Restore() {
    bool isRestored = false;
    for (const int32_t key : KeysOf(_changes, Named(unreadable))) {
        std::string row = RowOf(_changes, Named(unreadable), key);
        const std::optional<std::string> text = FromRow(row, SaveParams::Ins().DataKey);
        const std::optional<engine::Json> block = text ? engine::ParseJson(*text) : std::nullopt;
        if (!block || !block->is_object()) continue;
        _changes.ClearTable(_table);
        Put(_changes, _table, engine::Get<int>(*block, "Ver"), std::move(row));
        _changes.RemoveRow(Named(unreadable), key);
        isRestored = true;
    }
    if (isRestored) StopAwaiting();
    return isRestored;
}

void AsideRows::YieldToServer() {
    // The player continues from the server's copy, so the rows that it replaces must never be restored.
    for (const int32_t first : KeysOf(_changes, Named(awaiting)))
        for (const int32_t key : KeysOf(_changes, Named(unreadable)))
            if (key >= first) _changes.RemoveRow(Named(unreadable), key);
    StopAwaiting();

    DropFallback();
    for (const int32_t key : KeysOf(_changes, _table))
        Put(_changes, Named(fallback), key, RowOf(_changes, _table, key));
    Put(_changes, Named(fallback), fallbackMark, "");
}

void AsideRows::StopAwaiting() { _changes.ClearTable(Named(awaiting)); }

bool AsideRows::HasFallback() const { return !KeysOf(_changes, Named(fallback)).empty(); }

void AsideRows::DropFallback() { _changes.ClearTable(Named(fallback)); }

void AsideRows::FallBack() {
    MoveToEnd(_changes, _table, Named(unfit));
    for (const int32_t key : KeysOf(_changes, Named(fallback)))
        if (key != fallbackMark) Put(_changes, _table, key, RowOf(_changes, Named(fallback), key));
    DropFallback();
}

}   // namespace game
