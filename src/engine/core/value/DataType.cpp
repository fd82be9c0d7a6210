/*
 * Reads and writes whole numbers through an untyped address as signed 64-bit numbers. The size and
 * sign in the description choose the C++ type, and the bytes are copied, so the address needs no
 * alignment.
 */
#include "engine/core/value/DataType.h"

#include <cstring>
#include <limits>
#include <utility>

namespace engine {

namespace {
// Calls the function with a number of the type's own size and sign.
template <class Function>
auto WithNumber(const DataType& type, Function function) {
    switch (type.Size) {
        case 1:
            return type.IsSigned ? function(std::int8_t()) : function(std::uint8_t());
        case 2:
            return type.IsSigned ? function(std::int16_t()) : function(std::uint16_t());
        case 4:
            return type.IsSigned ? function(std::int32_t()) : function(std::uint32_t());
        // Any other size counts as 8 bytes, so a description with Size 0, as of a text, must not
        // come here.
        default:
            return type.IsSigned ? function(std::int64_t()) : function(std::uint64_t());
    }
}
}   // namespace

std::int64_t DataType::LoadInt(const void* value) const {
    return WithNumber(*this, [&](auto number) {
        std::memcpy(&number, value, sizeof number);
        return static_cast<std::int64_t>(number);
    });
}

void DataType::StoreInt(void* value, std::int64_t number) const {
    WithNumber(*this, [&](auto stored) {
        using Limits = std::numeric_limits<decltype(stored)>;
        // In an unsigned byte, 300 becomes 255 and -5 becomes 0.
        stored = std::in_range<decltype(stored)>(number) ? static_cast<decltype(stored)>(number)
                 : number < 0                            ? Limits::min()
                                                         : Limits::max();
        std::memcpy(value, &stored, sizeof stored);
    });
}

}   // namespace engine
