#include "server/Store.h"

#include "engine/storage/FolderLock.h"

#include <stdexcept>

namespace server {
namespace {

using engine::FolderLock;
using engine::TableFile;

void RequireHeld(const FolderLock& lock) {
    if (lock.GetState() != FolderLock::State::Held) throw std::runtime_error("the server's folder can't be locked");
}

template <class T>
T OrThrow(engine::Result<T> result) {
    if (!result) throw std::runtime_error(result.Error());
    return *std::move(result);
}

}   // namespace

std::optional<std::string> Store::Texts::Get(const std::string& name) const {
    if (const auto own = _changed.find(name); own != _changed.end()) return own->second;
    if (const auto earlier = _earlier.find(name); earlier != _earlier.end()) return earlier->second.rows.at(0);
    return OrThrow(_file.Get(name, 0));
}

void Store::Texts::Set(const std::string& name, std::string text) {
    if (name.size() > engine::TableFile::LongestName) throw std::length_error("a name is too long to be stored");
    _changed[name] = std::move(text);
}

void Store::Texts::Remove(const std::string& name) { _changed[name] = std::nullopt; }

Store::Store(std::filesystem::path folder) : _folder(std::move(folder)) {
    std::filesystem::create_directories(_folder);
    const FolderLock alone(_folder, FolderLock::Wait::Yes);
    RequireHeld(alone);
    OrThrow(TableFile::MoveAsideIfDamaged(_folder, TableFile::Tables::NotMade));
    _file = OrThrow(TableFile::Open(_folder));
}

// A write costs milliseconds whatever its size, so the first thread that finds the store idle runs all waiting steps in
// one transaction.
void Store::Run(const Step& step) {
    Job job{&step, nullptr};
    std::unique_lock lock(_mutex);
    _waiting.push_back(&job);
    _changed.wait(lock, [&] { return job.isDone || !_isRunning; });
    if (!job.isDone) RunWaiting(lock);
    if (job.error) std::rethrow_exception(job.error);
}

void Store::RunWaiting(std::unique_lock<std::mutex>& lock) {
    _isRunning = true;
    const std::vector<Job*> jobs = std::exchange(_waiting, {});
    lock.unlock();
    try {
        const FolderLock alone(_folder, FolderLock::Wait::Yes);
        RequireHeld(alone);
        RunTogether(jobs);
    } catch (...) {
        for (Job* job : jobs)
            if (!job->error) job->error = std::current_exception();
    }
    lock.lock();
    _isRunning = false;
    for (Job* job : jobs) job->isDone = true;
    _changed.notify_all();
}

void Store::RunTogether(const std::vector<Job*>& jobs) {
    engine::Changes changes;
    for (Job* job : jobs) {
        Texts texts(*_file, changes);
        try {
            (*job->step)(texts);
        } catch (...) {
            job->error = std::current_exception();
            continue;
        }
        for (auto& [name, text] : texts._changed) changes[name].rows[0] = std::move(text);
    }
    if (!changes.empty()) OrThrow(_file->Write({&changes}));
}

}   // namespace server
