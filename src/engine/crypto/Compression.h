#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string Gzip(std::string_view bytes);

// Returns nullopt when damaged, cut short or larger than `limit` once unpacked.
std::optional<std::string> Gunzip(std::string_view packed, size_t limit = 64 << 20);

}   // namespace engine
