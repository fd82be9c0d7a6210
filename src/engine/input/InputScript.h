#pragma once

#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Plays recorded input from a text with one step per line. Each step begins when the one before is over:
//
//     # places are pixels of the picture, from its upper left corner
//     wait 1.5
//     tap 540 960
//     tap CityWin/com_avator
//     drag 100 1500 900 1500 0.4
//     wheel -1
//     key Escape
//     text Anne Bonny
//     quit
//
// A tap by name waits until the thing can be tapped, for at most 10 s or the seconds set by an earlier "patience 90".
// After that the program ends with exit code 1. A malformed text throws std::runtime_error with the line number.
Task<> PlayInputScript(std::string script);

// Sets the function that finds where to tap a thing by its name: pixels, y up; nullopt while it can't be tapped. The UI
// root provides it.
using FindTapTarget = std::function<std::optional<Vector2>(std::string_view name)>;
void SetTapTargets(FindTapTarget find);

// Down in the next frame, up in the one after.
Task<> TapAt(Vector2 position);
Task<> DragTo(Vector2 from, Vector2 to, double seconds);

}   // namespace engine
