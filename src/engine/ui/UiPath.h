#pragma once

#include <string_view>

namespace engine {

class UiObject;

// Follows a path such as "list/3/btn_get". A name is searched among the shown objects at any depth, the topmost first,
// and a number is the index of a child or of a list's row. Returns null if a step finds nothing.
UiObject* FindPart(UiObject& from, std::string_view path);

}   // namespace engine
