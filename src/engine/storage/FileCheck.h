#pragma once

#include "engine/core/FunctionRef.h"

#include <filesystem>
#include <string_view>

namespace engine {

// Whether an LMDB data file is too damaged to be opened. LMDB trusts its file: a wrong page number or length makes it
// crash or loop, sometimes only at a later write. So this walks the pages with plain reads first.
//
// `isProperKey` gets all keys in ascending order. Values are not checked. A file that is missing, empty or can't be
// opened is not damaged. The file must not be written meanwhile.
bool IsLmdbFileDamaged(const std::filesystem::path& file, FunctionRef<bool(std::string_view key)> isProperKey);

}   // namespace engine
