#include "server/Fault.h"

namespace server {

void FaultList::Add(Fault fault) {
    const std::lock_guard lock(_mutex);
    _list.push_back({std::move(fault)});
}

void FaultList::Clear() {
    const std::lock_guard lock(_mutex);
    _list.clear();
    ++_cleared;
    _changed.notify_all();
}

std::optional<Fault> FaultList::Next(const std::string& path) {
    const std::lock_guard lock(_mutex);
    if (_asked.size() == 1000) _asked.clear();   // somebody makes up paths, which would fill the memory
    ++_asked[path];
    for (Entry& entry : _list) {
        const Fault& fault = entry.fault;
        if (!path.starts_with(fault.Path) || (fault.Times > 0 && entry.applied == fault.Times)) continue;
        if (++entry.matched % fault.Every != 0) return std::nullopt;
        ++entry.applied;
        return fault;
    }
    return std::nullopt;
}

int FaultList::Asked(const std::string& path) const {
    const std::lock_guard lock(_mutex);
    const auto found = _asked.find(path);
    return found == _asked.end() ? 0 : found->second;
}

void FaultList::Wait(std::chrono::milliseconds time) {
    std::unique_lock lock(_mutex);
    // The list may have been cleared since the request met its fault.
    _changed.wait_for(lock, time, [this, cleared = _cleared] { return _list.empty() || _cleared != cleared; });
}

}   // namespace server
