#pragma once

#include <filesystem>

namespace engine {

// Keeps other programs that take the same lock out of a folder. It needs no write permission and no disk space, and the
// system releases it when the program dies.
class FolderLock {
public:
    enum class State { Held, HeldByAnother, Failed };
    enum class Wait { No, Yes };

    // Creates the folder when it is missing.
    FolderLock(const std::filesystem::path& folder, Wait wait);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    State GetState() const { return _state; }

private:
    int _folder = -1;
    State _state = State::Failed;
};

}   // namespace engine
