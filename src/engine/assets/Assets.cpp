/*
 * Finds assets by address and type, makes them, and keeps each one in a shared record. Resolve
 * turns an address into a full location, Claim returns the record for that location and type, and
 * Finish fills it, either at once or from the queue that is worked off in the deliveries step.
 * Copies of a handle share a claim, which in turn refers to the record. Releasing the claim
 * therefore counts for all copies, and the record's use count tells UnloadUnused what is still
 * wanted.
 */
#include "engine/assets/Assets.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <unordered_map>

namespace engine {
namespace {

using Type = const char*;
using MakeFunction = std::function<std::shared_ptr<const void>(const AssetSource&)>;

struct Kind {
    std::vector<std::string> extensions;   // empty: any
    MakeFunction make;
    std::function<std::shared_ptr<const void>(std::string_view name)> find = {};   // replaces both
};

struct Record {
    // Ready also covers a failed load, whose content stays null. Gone is set by UnloadAll for
    // handles that still hold the record.
    enum class State { Waiting, Ready, Gone };

    AssetSource source;   // its bytes are read when it is made
    // Points into the store's map of kinds. Its elements stay in place when others are added, and
    // registering a type again changes the kind behind this pointer.
    const Kind* kind;
    State state = State::Waiting;
    std::shared_ptr<const void> content;
    Completion<> done;
};
using RecordPointer = std::shared_ptr<Record>;

std::string ReadBytes(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw std::runtime_error("can't read " + file.string());
    return std::move(std::ostringstream() << in.rdbuf()).str();
}

std::shared_ptr<const void> MakeText(const AssetSource& source) {
    return std::make_shared<const TextAsset>(TextAsset{source.Bytes});
}

// The available assets, and those that are loaded.
class Store {
public:
    Store() {
        kinds[&detail::assetType<TextAsset>] = {{}, MakeText};
        _deliveries = Loop::At(Step::Deliveries).Add(DeliveryOrder::Assets, [this] { FinishWaiting(); });
    }

    const Kind* FindKind(Type type) const {
        const auto found = kinds.find(type);
        return found == kinds.end() ? nullptr : &found->second;
    }

    // Returns the full location of a source for this kind, or an empty string.
    std::string Resolve(const Kind& kind, std::string address);
    std::string WithoutPrefix(const std::string& address) const;
    RecordPointer Claim(Type type, const Kind& kind, const std::string& location);
    void Finish(Record& record);
    void LogOnce(const std::string& line) {
        if (_logged.insert(line).second) Log(LogLevel::Warning, line);
    }

    std::filesystem::path folder = "content";
    std::map<std::string, std::string> builtIn;
    std::map<std::string, std::string, std::greater<>> prefixes;   // a longer one comes before its own beginning
    std::unordered_map<Type, Kind> kinds;
    std::map<std::pair<std::string, Type>, RecordPointer> records;

    // All locations, those of files included.
    const std::set<std::string, std::less<>>& Locations();
    void ForgetLocations() { _isListed = false; }

private:
    std::string FindFile(const Kind& kind, const std::string& location);
    void FinishWaiting();

    std::set<std::string, std::less<>> _locations;
    bool _isListed = false;
    std::vector<RecordPointer> _waiting;
    std::set<std::string> _logged;
    Subscription _deliveries;
};
PerRun<Store> store;

const std::set<std::string, std::less<>>& Store::Locations() {
    if (_isListed) return _locations;
    _isListed = true;
    _locations.clear();
    // With an error code, a folder that can't be opened gives an empty listing instead of an
    // exception, so built-in content is still found.
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing))
        if (entry.is_regular_file()) _locations.insert(entry.path().lexically_relative(folder).generic_string());
    for (const auto& [location, bytes] : builtIn) _locations.insert(location);
    return _locations;
}

bool HasExtensionOf(const Kind& kind, std::string_view location) {
    if (kind.extensions.empty()) return true;
    return std::any_of(kind.extensions.begin(), kind.extensions.end(),
                       [&](const std::string& extension) { return location.ends_with(extension); });
}

std::string Store::Resolve(const Kind& kind, std::string address) {
    // Such names are looked up exactly as given: neither endings nor prefixes are touched.
    if (kind.find) return kind.find(address) ? address : "";
    // "Ui/Coin.prefab" becomes "Ui/Coin", which FindFile can then match with a file of the wanted
    // kind.
    for (const std::string_view ending : {".prefab", ".spriteatlas"})
        if (address.ends_with(ending)) address.erase(address.size() - ending.size());
    const std::string found = FindFile(kind, address);
    return found.empty() ? FindFile(kind, WithoutPrefix(address)) : found;
}

std::string Store::WithoutPrefix(const std::string& address) const {
    // Only the first match is applied, and its result isn't mapped again. With "Ui/" mapped to
    // "Pictures/", "Ui/Coin" becomes "Pictures/Coin".
    for (const auto& [prefix, replacement] : prefixes)
        if (address.starts_with(prefix)) return replacement + address.substr(prefix.size());
    return address;
}

std::string Store::FindFile(const Kind& kind, const std::string& location) {
    const auto& all = Locations();
    // An exact location of another kind ends the search here; longer names aren't tried.
    if (all.contains(location)) return HasExtensionOf(kind, location) ? location : "";
    // In the sorted set, everything that begins with the stem is adjacent. For "Sound/Coin" the
    // dot admits "Sound/Coin.sound" but not "Sound/Coins.sound", and the check for a slash leaves
    // out files in a folder such as "Sound/Coin.old". If several extensions fit, the first in
    // sorted order wins.
    const std::string stem = location + ".";
    for (auto i = all.lower_bound(stem); i != all.end() && i->starts_with(stem); ++i)
        if (i->find('/', stem.size()) == std::string::npos && HasExtensionOf(kind, *i)) return *i;
    return "";
}

RecordPointer Store::Claim(Type type, const Kind& kind, const std::string& location) {
    // A new key gets a null entry, which is filled through this reference. A repeated request ends
    // at the next line with the same record.
    RecordPointer& record = records[{location, type}];
    if (record) return record;
    record = std::make_shared<Record>();
    record->kind = &kind;
    record->source.Location = location;
    // Finish takes the built-in bytes when File is empty, so this is where built-in content gains
    // precedence over a file.
    if (!kind.find && !builtIn.contains(location)) record->source.File = folder / location;
    // Records that Load finishes at once are queued too. Finish skips them later, but their
    // completion is still resolved there, for whoever began to wait after an earlier LoadAsync.
    _waiting.push_back(record);
    return record;
}

void Store::Finish(Record& record) {
    // A queued record may have been finished by Load or dropped by UnloadAll in the meantime.
    if (record.state != Record::State::Waiting) return;
    // Set before the work starts, so a failure also counts as done. It also stops the recursion if
    // making an asset loads that same asset: the inner handle then has no content yet.
    record.state = Record::State::Ready;
    AssetSource& source = record.source;
    if (record.kind->find) {
        record.content = record.kind->find(source.Location);
        return;
    }
    const auto make = [&] {
        source.Bytes = source.File.empty() ? builtIn[source.Location] : ReadBytes(source.File);
        record.content = record.kind->make(source);
    };
    CallGuarded([&] { return "asset " + source.Location; }, make);
    // The bytes serve only to make the content, so a large file doesn't stay in memory beside it.
    source.Bytes = {};
}

// Limits the loading time per frame, so that the window stays smooth. With virtual time there is no limit, and every
// run loads the same assets in the same frame.
void Store::FinishWaiting() {
    if (_waiting.empty()) return;
    constexpr double budget = 0.004;
    const double start = Clock::RealTime();
    size_t finished = 0;
    // Making an asset or resolving its completion can request more assets. They go into the
    // emptied member while this loop runs over its own list, which also keeps the records alive.
    std::vector<RecordPointer> waiting = std::move(_waiting);
    _waiting.clear();
    while (finished < waiting.size()) {
        Record& record = *waiting[finished++];
        Finish(record);
        record.done.Resolve();
        // Checked after the work, so at least one record is finished each time, even if it alone
        // exceeds the budget.
        if (Clock::RealTime() - start > budget) break;
    }
    // What is left goes before the requests that arrived during the loop, which keeps the order of
    // requests.
    _waiting.insert(_waiting.begin(), waiting.begin() + ptrdiff_t(finished), waiting.end());
}

const Completion<>& Ended() {
    static const Completion<> ended = [] {
        Completion<> completion;
        completion.Resolve();
        return completion;
    }();
    return ended;
}

}   // namespace

struct AssetHandle::Claim {
    std::string location;
    RecordPointer record;   // null if released or never found
};

bool AssetHandle::IsValid() const {
    if (!_claim || !_claim->record) return false;
    const Record& record = *_claim->record;
    return record.state == Record::State::Waiting || record.content;
}
bool AssetHandle::IsDone() const {
    return !_claim || !_claim->record || _claim->record->state != Record::State::Waiting;
}
float AssetHandle::Progress() const { return IsDone() ? 1 : 0; }
std::string_view AssetHandle::Location() const { return _claim ? _claim->location : std::string_view{}; }

void AssetHandle::Release() {
    if (_claim) _claim->record = nullptr;
}

std::shared_ptr<const void> AssetHandle::Content() const {
    return _claim && _claim->record ? _claim->record->content : nullptr;
}

// A handle that is done may have no record, or one whose completion is resolved only in the next
// deliveries. The shared completion lets the waiter go on without either.
const Completion<>& AssetHandle::Done() const { return IsDone() ? Ended() : _claim->record->done; }

AssetHandle Assets::Load(Type type, std::string_view location, bool now) {
    // The claim keeps the address as requested, even if nothing is found; the full location is in
    // the record.
    auto claim = std::make_shared<AssetHandle::Claim>(AssetHandle::Claim{std::string(location), nullptr});
    const Kind* kind = store->FindKind(type);
    const std::string found = kind ? store->Resolve(*kind, claim->location) : "";
    if (found.empty()) {
        store->LogOnce("no such asset: " + claim->location);
        return AssetHandle(claim);
    }
    claim->record = store->Claim(type, *kind, found);
    if (now) store->Finish(*claim->record);
    return AssetHandle(claim);
}

std::vector<std::string> Assets::Find(Type type, std::string_view folder) {
    std::vector<std::string> found;
    const Kind* kind = store->FindKind(type);
    if (!kind) return found;
    std::string start(folder);
    // Without the slash, "Sound" would also match "Sounds/Coin.sound". An empty folder stays empty
    // and stands for the top level, as only locations without a further slash are taken below.
    if (!start.empty() && !start.ends_with('/')) start += '/';
    start = store->WithoutPrefix(start);
    if (kind->find) return found;   // names have no folder
    const auto& all = store->Locations();
    for (auto i = all.lower_bound(start); i != all.end() && i->starts_with(start); ++i)
        if (i->find('/', start.size()) == std::string::npos && HasExtensionOf(*kind, *i)) found.push_back(*i);
    return found;
}

bool Assets::Exists(Type type, std::string_view location) {
    const Kind* kind = store->FindKind(type);
    return kind && !store->Resolve(*kind, std::string(location)).empty();
}

void Assets::UnloadUnused() {
    // A count of 1 means that only this map holds the record. One that still waits in the queue is
    // held there as well and stays.
    std::erase_if(store->records, [](const auto& entry) { return entry.second.use_count() == 1; });
}

void Assets::UnloadAll() {
    for (auto& [key, record] : store->records) {
        // Handles can hold a record beyond the map, so it is emptied itself. Content obtained
        // through Share lives on with its owner.
        record->state = Record::State::Gone;
        record->content = nullptr;
    }
    store->records.clear();
}

void Assets::SetFolder(std::filesystem::path folder) {
    store->folder = std::move(folder);
    store->ForgetLocations();
}
const std::filesystem::path& Assets::Folder() { return store->folder; }

void Assets::AddPrefix(std::string prefix, std::string folder) {
    store->prefixes[std::move(prefix)] = std::move(folder);
}

void Assets::AddBuiltIn(std::string location, std::string bytes) {
    store->builtIn[std::move(location)] = std::move(bytes);
    store->ForgetLocations();
}

void Assets::AddKind(Type type, std::vector<std::string> extensions, MakeFunction make) {
    store->kinds[type] = {std::move(extensions), std::move(make)};
}

void Assets::AddNames(Type type, FindFunction find) { store->kinds[type] = {{}, {}, std::move(find)}; }

}   // namespace engine
