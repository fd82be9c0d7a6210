#include "engine/crypto/Archive.h"

#include "engine/storage/Files.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <string>

namespace engine {
namespace {

namespace fs = std::filesystem;

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

Archive OpenArchive(const fs::path& file) {
    int code = 0;
    Archive archive(zip_open(file.c_str(), ZIP_RDONLY, &code), &zip_discard);
    if (archive) return archive;

    zip_error_t error;
    zip_error_init_with_code(&error, code);
    const std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw std::runtime_error(text);
}

bool StaysInFolder(const fs::path& name) {
    if (name.empty() || name.is_absolute() || name.string().find('\\') != std::string::npos) return false;
    return std::none_of(name.begin(), name.end(), [](const fs::path& step) { return step == ".."; });
}

// A link, a device or the like.
bool IsSpecial(zip_t* archive, uint64_t index) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(archive, index, 0, &system, &attributes);
    const auto type = attributes >> 16 & S_IFMT;
    return system == ZIP_OPSYS_UNIX && type != 0 && type != S_IFREG && type != S_IFDIR;
}

// Returns the actual number of bytes, which may differ from the archive's directory.
uint64_t UnpackEntry(zip_t* archive, uint64_t index, const fs::path& target, uint64_t room) {
    const Entry entry(zip_fopen_index(archive, index, 0), &zip_fclose);
    if (!entry) throw std::runtime_error(zip_strerror(archive));

    fs::create_directories(target.parent_path());
    std::ofstream output(target, std::ios::binary);
    std::array<char, 64 * 1024> buffer;
    uint64_t size = 0;
    while (const zip_int64_t length = zip_fread(entry.get(), buffer.data(), buffer.size())) {
        if (length < 0) throw std::runtime_error(target.filename().string() + " is damaged");
        size += uint64_t(length);
        if (size > room) throw std::runtime_error("too large");
        output.write(buffer.data(), length);
    }
    if (!output.flush()) throw std::runtime_error("cannot write " + target.string());
    return size;
}

void Unpack(const fs::path& file, const fs::path& folder, std::string_view extension, uint64_t room) {
    const Archive archive = OpenArchive(file);
    fs::create_directories(folder);
    for (uint64_t i = 0; i < uint64_t(zip_get_num_entries(archive.get(), 0)); ++i) {
        const std::string name = zip_get_name(archive.get(), i, 0);
        if (!StaysInFolder(name) || IsSpecial(archive.get(), i)) throw std::runtime_error("unsafe entry " + name);
        if (name.ends_with('/')) continue;
        if (!name.ends_with(extension)) throw std::runtime_error("unknown kind of file " + name);
        room -= UnpackEntry(archive.get(), i, folder / name, room);
    }
}

void KeepOtherFiles(const fs::path& from, const fs::path& to) {
    if (!fs::exists(from)) return;
    for (const auto& entry : fs::recursive_directory_iterator(from)) {
        const fs::path target = to / entry.path().lexically_relative(from);
        if (!entry.is_regular_file() || fs::exists(target)) continue;
        fs::create_directories(target.parent_path());
        fs::copy_file(entry.path(), target);
    }
}

void SyncFiles(const fs::path& folder) {
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (!SyncToDisk(entry.path())) throw std::runtime_error("cannot write " + entry.path().string());
}

void Replace(const fs::path& folder, const fs::path& fresh, const fs::path& old) {
    fs::remove_all(old);
    if (fs::exists(folder)) fs::rename(folder, old);
    fs::rename(fresh, folder);
    fs::remove_all(old);
}

}   // namespace

Result<> Unzip(const fs::path& archive, const fs::path& folder, std::string_view extension, uint64_t limit) {
    const fs::path fresh = folder.string() + ".new";
    const fs::path old = folder.string() + ".old";
    try {
        fs::remove_all(fresh);
        Unpack(archive, fresh, extension, limit);
        KeepOtherFiles(folder, fresh);
        SyncFiles(fresh);
        Replace(folder, fresh, old);
        return {};
    } catch (const std::exception& error) {
        std::error_code ignored;
        fs::remove_all(fresh, ignored);
        return Failure{"cannot unpack " + archive.string() + ": " + error.what()};
    }
}

}   // namespace engine
