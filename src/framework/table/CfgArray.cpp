/*
 * Throws std::out_of_range with the array's size and the position that was asked for.
 */
#include "framework/table/CfgArray.h"

namespace game {

void detail::ThrowMissingElement(size_t size, size_t position) {
    throw std::out_of_range("a config array of " + std::to_string(size) + " has no element " +
                            std::to_string(position));
}

}   // namespace game
