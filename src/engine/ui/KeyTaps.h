#pragma once

#include <span>
#include <string_view>

namespace engine {

class TextInput;
class UiObject;

// Keys that stand for a tap. They click only what a finger could: neither hidden nor covered.

bool TapByKey(UiObject& object);
// The topmost object that has one of the names.
bool TapByKey(std::span<const std::string_view> names);

// Enter in the text field taps the button.
void TapOnEnter(TextInput& input, UiObject& button);

}   // namespace engine
