#pragma once

#include "engine/core/Task.h"
#include "engine/math/Vector.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Plays the player's part from a text, one step a line, each after the one before:
//
//     # places are pixels of the picture, from its upper left corner
//     wait 1.5
//     tap 540 960
//     tap CityWin/btn_mail
//     drag 100 1500 900 1500 0.4
//     wheel -1
//     key Escape
//     text Anne Bonny
//     quit
//
// A thing that is tapped by its name is waited for, at most 10 s, or as long as a line "patience 90" before it says.
// If it doesn't come, the program ends with exit code 1. A malformed text throws std::runtime_error, which tells the
// line.
Task<> PlayInputScript(std::string script);

// Whoever shows things says where one can be tapped now: pixels, y up; nullopt while it can't.
using FindTapTarget = std::function<std::optional<Vector2>(std::string_view name)>;
void SetTapTargets(FindTapTarget find);

// Down in the next frame, up in the one after.
Task<> TapAt(Vector2 position);
Task<> DragTo(Vector2 from, Vector2 to, double seconds);

}   // namespace engine
