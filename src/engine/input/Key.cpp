/*
 * Finds keys by SDL's names. The scancode is cast straight to Key, which works because both use
 * the same numbers.
 */
#include "engine/input/Key.h"

#include <SDL2/SDL_keyboard.h>

#include <string>

namespace engine {

// The numbers in Key are written by hand; these checks stop the build if a run has slipped. D1 =
// 30 puts D0 at 39, for example.
static_assert(int(Key::A) == SDL_SCANCODE_A && int(Key::D0) == SDL_SCANCODE_0 && int(Key::Space) == SDL_SCANCODE_SPACE);
static_assert(int(Key::F12) == SDL_SCANCODE_F12 && int(Key::Up) == SDL_SCANCODE_UP);
static_assert(int(Key::RightAlt) == SDL_SCANCODE_RALT && int(Key::Count) == SDL_NUM_SCANCODES);

std::optional<Key> FindKey(std::string_view name) {
    const SDL_Scancode code = SDL_GetScancodeFromName(std::string(name).c_str());
    if (code == SDL_SCANCODE_UNKNOWN) return std::nullopt;
    return Key(code);
}

}   // namespace engine
