/*
 * Reads files whole and replaces them so that a stop halfway leaves either the old or the new
 * content. WriteFile writes a second file beside the target; MoveIntoPlace flushes it, renames it
 * over the target and flushes the folder, in that order. The system calls report through errno,
 * which LastFailure turns into a message, so it is called right after the step that failed.
 */
#include "engine/storage/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fstream>

namespace engine {
namespace {

namespace fs = std::filesystem;

class OpenFile {
public:
    OpenFile(const fs::path& path, int flags) : _number(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    ~OpenFile() {
        if (_number >= 0) close(_number);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    explicit operator bool() const { return _number >= 0; }
    int Number() const { return _number; }

private:
    int _number;
};

Failure LastFailure(const char* what, const fs::path& path) {
    // Taken first, since building the message may change errno.
    const int reason = errno;
    return {std::string("cannot ") + what + " " + path.string() + ": " + std::strerror(reason)};
}

bool WriteAll(const OpenFile& file, std::string_view content) {
    // write may take only a part: if it accepts 4 of 10 bytes, the loop goes on with the other 6.
    // An interrupted call is repeated.
    while (!content.empty()) {
        const ssize_t written = write(file.Number(), content.data(), content.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) content.remove_prefix(size_t(written));
    }
    return true;
}

Result<> WriteNewFile(const fs::path& file, std::string_view content) {
    const OpenFile output(file, O_WRONLY | O_CREAT | O_TRUNC);
    if (!output) return LastFailure("create", file);
    if (!WriteAll(output, content)) return LastFailure("write", file);
    return {};
}

}   // namespace

Result<std::string> ReadFile(const fs::path& file) {
    std::error_code error;
    const auto size = fs::file_size(file, error);
    if (error) return Failure{"cannot read " + file.string() + ": " + error.message()};

    std::string content(size, '\0');
    std::ifstream input(file, std::ios::binary);
    // A file that has shrunk since its size was taken fails here.
    if (!input.read(content.data(), std::streamsize(size))) return LastFailure("read", file);
    return content;
}

Result<> WriteFile(const fs::path& file, std::string_view content) {
    std::error_code ignored;
    fs::create_directories(file.parent_path(), ignored);   // a missing folder shows in the next step

    // In the same folder, because rename can't cross file systems.
    const fs::path beside = file.string() + ".new";
    Result<> result = WriteNewFile(beside, content);
    if (result) result = MoveIntoPlace(beside, file);
    if (!result) fs::remove(beside, ignored);
    return result;
}

Result<> MoveIntoPlace(const fs::path& written, const fs::path& target) {
    const fs::path folder = target.has_parent_path() ? target.parent_path() : ".";
    // Without this flush, a power cut after the rename could leave the target with incomplete
    // content.
    if (!SyncToDisk(written)) return LastFailure("write", written);
    if (rename(written.c_str(), target.c_str()) != 0) return LastFailure("replace", target);
    // Makes the rename itself last. If this fails, the target already has the new content although
    // a failure is returned.
    if (!SyncToDisk(folder)) return LastFailure("write", folder);
    return {};
}

bool SyncToDisk(const fs::path& path) {
    const OpenFile file(path, O_RDONLY);
    return file && fsync(file.Number()) == 0;
}

bool IsSafeFolderName(std::string_view name) {
    const auto isSafe = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '_';
    };
    // Dots and slashes fail, so ".." is refused, as is an empty name.
    return !name.empty() && std::all_of(name.begin(), name.end(), isSafe);
}

}   // namespace engine
