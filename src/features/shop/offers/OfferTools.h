#pragma once

#include "engine/core/Ref.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"

#include <string_view>

namespace engine {
class Graph;
class UiComponent;
class UiObject;
}   // namespace engine

namespace game {

class BaseView;

// What the windows of the offers have in common.
namespace OfferTools {

// Rolls a bag, grants what came out and shows it in the reward pop-up.
void GrantBag(int bagId, std::string_view reason);

void AddStars(engine::Graph& holder);   // twinkling stars around the holder

// Shows two lights that circle a card, in its graphs "light1" and "light2". A second call adds nothing.
void CreatLiuGuangLight(engine::UiComponent& card);

// Slides a tab bar's highlight behind a tab.
void MoveHighlight(engine::UiObject& highlight, const engine::UiObject& tab, bool isAnimated);

// Shrinks a window's panel into the button where the player finds the offer again, and closes the window. `target` is
// in units of the UI's root. The window's transition "open" must restore the panel's scale and the alpha of "btn_mask".
engine::Task<> CloseInto(BaseView* view, engine::Ref<engine::UiObject> panel, engine::Vector2 target);

}   // namespace OfferTools

}   // namespace game
