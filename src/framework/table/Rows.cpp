#include "framework/table/Rows.h"

#include <fmt/core.h>

#include <stdexcept>

namespace game {

void detail::ThrowMissingRow(std::string_view className, int key) { ThrowMissingRow(className, std::to_string(key)); }

void detail::ThrowMissingRow(std::string_view className, std::string_view key) {
    throw std::out_of_range(fmt::format("{} has no row {}", className, key));
}

}   // namespace game
