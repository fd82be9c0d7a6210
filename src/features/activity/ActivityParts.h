#pragma once

#include "data/blocks/OperationActivityData.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {
class UiComponent;
}

namespace game {

class BasePersenter;
class ResourcesBar;

// What the windows of the activities have in common.
namespace ActivityParts {

// Returns the UI package of the running activity, or `plain` if there is none of this type.
std::string PackageOf(EActivityType type, std::string_view plain);

// Shows the package's effects in those of the holders "graph_1" to "graph_4" that the pane has.
void ShowEffects(engine::UiComponent& pane, std::string_view package);
std::string EffectOf(std::string_view package, std::string_view suffix);

// Fills {TITLE} of a text with a translation.
void SetTitleVar(engine::UiComponent& pane, std::string_view part, std::string_view textKey);

void ShowRules(EActivityType type);

int64_t SecondsLeft(EActivityType type);
// Fills the Clock "text_time", which says "Ended" once the time is up.
void ShowTimeLeft(engine::UiComponent& pane, int64_t seconds, bool hasLabel = false);

// The shop opens on a lower layer than these windows, so the bar's shop buttons close them.
void CloseBeforeShop(ResourcesBar& bar, BasePersenter& window);

}   // namespace ActivityParts

}   // namespace game
