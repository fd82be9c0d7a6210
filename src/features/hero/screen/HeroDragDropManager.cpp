#include "features/hero/screen/HeroDragDropManager.h"

#include "engine/core/Callback.h"
#include "engine/ui/UiRoot.h"

#include <utility>

namespace game {

using engine::UiObject;
using engine::UiRoot;

HeroDragDropManager::HeroDragDropManager(engine::UiComponent& agent) : _agent(agent) {
    _agent.SetTouchable(false);
    _agent.SetDraggable(true);
    // The pivot is also the anchor, so the card's centre lies under the finger.
    _agent.SetPivot(0.5f, 0.5f, true);
    _agent.On(engine::UiEvents::DragEnd, [this](engine::UiEvent& event) { Drop({event.X, event.Y}); });
}

void HeroDragDropManager::StartDrag(UiObject& source, const HeroItemShow& show, int touchId,
                                    engine::Callback<void()> onEnd) {
    if (IsDragging()) return;
    _source = source;
    _onEnd = std::move(onEnd);
    HeroTool::SetHeroLabelV2(_agent.Get<engine::UiComponent>("hero"), show);
    UiRoot& root = UiRoot::Get();
    _agent.SetVisible(true);
    // The touch is in root coordinates, but a position is relative to the parent.
    _agent.SetPosition(_agent.Parent()->FromRoot(root.TouchPlace(touchId)));
    root.StartDrag(_agent, touchId);
}

void HeroDragDropManager::Cancel() {
    if (!IsDragging()) return;
    UiRoot::Get().StopDrag(&_agent);
    _agent.SetVisible(false);
    _source = nullptr;
    // The member is emptied before the call, so the callback runs once and may itself start a new
    // drag.
    if (const auto onEnd = std::exchange(_onEnd, nullptr)) onEnd();
}

void HeroDragDropManager::Drop(engine::Vector2 point) {
    // Copied first, because Cancel clears _source.
    const engine::Ref<UiObject> source = _source;
    Cancel();
    if (!source) return;
    UiObject* target = UiRoot::Get().HitTest(point);
    while (target && !target->HasHandler(DropEvent)) target = target->Parent();
    if (target) target->Dispatch(DropEvent, source.Get(), source.Get());
}

}   // namespace game
