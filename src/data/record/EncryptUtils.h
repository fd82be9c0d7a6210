#pragma once

#include <cstdint>

namespace game {

// The form in which counts of items are stored.
struct EncryptUtils {
    static constexpr int64_t Encrypt(int count) { return int64_t(count) * 8; }
    static constexpr int Decrypt(int64_t stored) { return int(uint32_t(uint64_t(stored) >> 3)); }
};

}   // namespace game
