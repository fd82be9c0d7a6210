#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

// The keys that text fields and tools use. Their numbers are those that the window reports.
// clang-format off
enum class Key : uint16_t {
    None = 0,
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D1 = 30, D2, D3, D4, D5, D6, D7, D8, D9, D0,
    Enter = 40, Escape, Backspace, Tab, Space,
    F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Home = 74, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
    LeftCtrl = 224, LeftShift, LeftAlt, RightCtrl = 228, RightShift, RightAlt,
    Count = 512
};
// clang-format on

// By its usual English name, such as "Escape", "A" or "Left Ctrl".
std::optional<Key> FindKey(std::string_view name);

}   // namespace engine
