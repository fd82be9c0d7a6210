/*
 * Takes an flock lock on the folder itself and holds it through the open descriptor until the
 * object is destroyed.
 */
#include "engine/storage/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace engine {

FolderLock::FolderLock(const std::filesystem::path& folder, Wait wait) {
    std::error_code ignored;   // a failure shows when the file is opened
    std::filesystem::create_directories(folder, ignored);
    _folder = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // The state stays Failed here, and also when flock fails with something other than
    // EWOULDBLOCK, which means that the lock is taken.
    if (_folder < 0) return;
    if (TEMP_FAILURE_RETRY(flock(_folder, wait == Wait::Yes ? LOCK_EX : LOCK_EX | LOCK_NB)) == 0)
        _state = State::Held;
    else if (errno == EWOULDBLOCK)
        _state = State::HeldByAnother;
}

FolderLock::~FolderLock() {
    if (_folder >= 0) close(_folder);
}

}   // namespace engine
