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

// The package of the running theme, or `plain` if the type is not open.
std::string PackageOf(EActivityType type, std::string_view plain);

// Fills the holders "graph_1" to "graph_4" that the pane has with the effects that are named after its package.
void ShowEffects(engine::UiComponent& pane, std::string_view package);
std::string EffectOf(std::string_view package, std::string_view suffix);

// Fills {TITLE} of a text with a translation.
void SetTitleVar(engine::UiComponent& pane, std::string_view part, std::string_view textKey);

void ShowRules(EActivityType type);

int64_t SecondsLeft(EActivityType type);
// Fills the Clock "text_time", which says "Ended" once the time is up.
void ShowTimeLeft(engine::UiComponent& pane, int64_t seconds, bool hasLabel = false);

// The shop lies below all of these windows, so the way there closes them.
void CloseBeforeShop(ResourcesBar& bar, BasePersenter& window);

}   // namespace ActivityParts

}   // namespace game
