/*
 * Reads source files into memory and turns offsets in them into places a person can open.
 */
#include "support/Sources.h"

#include "engine/storage/Files.h"

#include <algorithm>
#include <filesystem>

std::string SourceFile::PlaceOf(size_t offset) const {
    return Path + ':' + std::to_string(std::count(Text.begin(), Text.begin() + ptrdiff_t(offset), '\n') + 1);
}

std::vector<SourceFile> SourceFiles(std::initializer_list<std::string_view> folders,
                                    std::initializer_list<std::string_view> extensions) {
    std::vector<SourceFile> files;
    for (const std::string_view folder : folders)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (std::ranges::count(extensions, entry.path().extension().string()))
                files.push_back({entry.path(), *engine::ReadFile(entry.path())});
    return files;
}
