#pragma once

#include "engine/core/value/Value.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <functional>
#include <string>
#include <string_view>

// Operations of windows that tables call by name, above all those of the tutorial. The feature that registers the
// window offers them:
//
//     CommonTools::AddClassFunc("MainTag", "GetHeroGuide", [](BaseView& view, const engine::Args&) {
//         return static_cast<MainTagView&>(view).GetObjectWithName("btn2");
//     });
namespace game::CommonTools {

void AddClassFunc(std::string_view className, std::string_view methodName,
                  std::function<engine::Value(BaseView&, const engine::Args&)> func);

// The usual pair for the tutorial: one operation returns the button at `path`, the other taps it, or the part at
// `tappedPath` if that is given.
void AddGuideButton(std::string_view className, std::string_view getName, std::string_view clickName, std::string path,
                    std::string tappedPath = {});

// The same pair for a part that the tutorial only points at: its tap does nothing.
void AddGuideSight(std::string_view className, std::string_view getName, std::string_view clickName, std::string path);

// Returns an empty value if the window isn't open. Unknown names are also logged.
engine::Value CallClassFunc(std::string_view className, std::string_view methodName, const engine::Args& args = {});

}   // namespace game::CommonTools
