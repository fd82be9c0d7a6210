#pragma once

#include "engine/core/Callback.h"
#include "engine/ui/UiComponent.h"
#include "ui_common/hero/HeroLabel.h"

namespace game {

// A floating hero card that follows the finger. When it is released, the nearest object under the finger that listens
// for DropEvent receives the object that the drag began on, as data and as initiator.
class HeroDragDropManager {
public:
    static constexpr engine::EventName DropEvent = "onDrop";

    // `agent` is a hidden part of the window, with a card named "hero".
    explicit HeroDragDropManager(engine::UiComponent& agent);

    bool IsDragging() const { return _agent.IsVisible(); }
    // Does nothing while another drag runs. `onEnd` runs before the drop, and also when the drag is cancelled.
    void StartDrag(engine::UiObject& source, const HeroItemShow& show, int touchId, engine::Callback<void()> onEnd);
    void Cancel();

private:
    void Drop(engine::Vector2 point);

    engine::UiComponent& _agent;
    engine::Ref<engine::UiObject> _source;
    engine::Callback<void()> _onEnd;
};

}   // namespace game
