#pragma once

#include "engine/core/value/Value.h"

#include <string_view>

// Windows of the folders and features above. "Guide" names GuidePresenter. An unknown name logs an error.
namespace game::battle {

void ShowWindowNamed(std::string_view name, engine::Args args = {});
void HideWindowIfOpen(std::string_view name);

}   // namespace game::battle
