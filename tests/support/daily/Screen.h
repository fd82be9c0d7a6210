#pragma once

#include "engine/math/Vector.h"
#include "engine/ui/UiObject.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

// What a scripted player sees. A path begins with a window's class, "Shop" for ShopPresenter, and goes on as in
// engine/ui/UiPath.h: "Shop/com_gold/good0". Only parts that are shown are found.
namespace screen {

using PartTest = std::function<bool(engine::UiObject&)>;

bool IsOpen(std::string_view window);
std::string OpenWindows();   // their names, for a message

// These return null if there is no such part.
engine::UiObject* Find(std::string_view path);
engine::UiObject* FindBelow(std::string_view path, const PartTest& test);
engine::UiObject* FindTaskButton(std::string_view window, int taskId);

// Whether the part has this controller, and it stands on this page.
bool IsOnPage(const engine::UiObject& part, std::string_view controller, int page);
bool IsOnPage(const engine::UiObject& part, std::string_view controller, std::string_view page);

// Scrolls the lists around the part until its middle is in view.
void ScrollTo(const engine::UiObject& part);
// Where a finger reaches the part, in pixels with y down: its middle or, if that is covered, a place near a corner.
std::optional<engine::Vector2> PlaceOf(const engine::UiObject& part);

}   // namespace screen
