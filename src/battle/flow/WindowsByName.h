#pragma once

#include "engine/core/Value.h"

#include <string_view>

// Windows of the folders and features above. "Guide" names GuidePresenter.
namespace game::battle {

// Does nothing in a game without that window.
void ShowWindowIfKnown(std::string_view name, engine::Args args = {});
void HideWindowIfOpen(std::string_view name);

}   // namespace game::battle
