#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/EventName.h"
#include "engine/core/event/Subscription.h"
#include "engine/core/task/Life.h"
#include "engine/core/value/Value.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

class UiObject;

// The events of UI objects. Any other name can be used for events of the game, such as "onDrop".
namespace UiEvents {
inline constexpr EventName Click = "onClick";
inline constexpr EventName TouchBegin = "onTouchBegin";   // these go down from the root to capturing handlers,
inline constexpr EventName TouchMove = "onTouchMove";     // then up from the touched object
inline constexpr EventName TouchEnd = "onTouchEnd";
inline constexpr EventName DragStart = "onDragStart";
inline constexpr EventName DragMove = "onDragMove";
inline constexpr EventName DragEnd = "onDragEnd";
inline constexpr EventName ClickItem = "onClickItem";   // of a list; data: the item's index
inline constexpr EventName Scroll = "onScroll";         // on every change
inline constexpr EventName ScrollEnd = "onScrollEnd";   // once it rests
inline constexpr EventName PageEnd = "onPageEnd";       // of a list in page mode, once the page is reached
inline constexpr EventName Changed = "onChanged";       // typed text, a controller's page, a button's tick
inline constexpr EventName Submit = "onSubmit";         // the return key in a text input
inline constexpr EventName FocusIn = "onFocusIn";
inline constexpr EventName FocusOut = "onFocusOut";
inline constexpr EventName SizeChanged = "onSizeChanged";
}   // namespace UiEvents

// The argument of an event handler.
struct UiEvent {
    UiObject* Sender = nullptr;      // whose handler is called
    UiObject* Initiator = nullptr;   // where it began: the touched object, the item, the sender of a custom event
    int TouchId = -1;
    float X = 0, Y = 0;   // of the touch, in units of the root
    Value Data = {};

    void Stop() { IsStopped = true; }       // stops the event's propagation
    void Capture() { IsCaptured = true; }   // in a touch-begin handler: move and end of this touch go to the sender

    bool IsStopped = false, IsCaptured = false;
};

// A function with or without a parameter: `[this] { Close(); }`, `[this](UiEvent& event) { Drop(event.Data); }`.
class UiHandler {
public:
    UiHandler() = default;
    UiHandler(std::nullptr_t) {}
    template <std::invocable<UiEvent&> F>
    UiHandler(F function) : _function(std::move(function)) {}
    template <std::invocable F>
    requires(!std::invocable<F, UiEvent&>) UiHandler(F function)
        : _function([function = std::move(function)](UiEvent&) mutable { function(); }) {}

    explicit operator bool() const { return bool(_function); }
    void operator()(UiEvent& event) const { _function(event); }

private:
    Callback<void(UiEvent&)> _function;
};

// The handlers of one object. A call reaches those that were registered when it began, even one that is removed
// meanwhile, but none whose owner has ended.
class UiHandlers final : public HandlerSource {
public:
    enum class Phase : uint8_t { Capturing, Usual };

    uint64_t Add(EventName name, UiHandler handler, Phase phase = Phase::Usual);
    void Clear(EventName name);
    void EndAll();   // for the object's destruction: no handler is called any more

    bool Has(EventName name) const;
    bool HearsTouches() const { return _touchHandlers > 0; }

    // An exception ends only the handler that threw it.
    void Call(EventName name, UiEvent& event, Phase phase = Phase::Usual);

    void Forget(uint64_t key, uint64_t handlerId) override;

private:
    struct Entry {
        uint64_t Name;
        uint64_t Id;          // also the moment of adding
        uint64_t RemovedAt;   // 0: still there
        UiHandler Handler;
        Phase When;
        bool HasEnded;   // its owner has
    };

    void Remove(Entry& entry, bool hasEnded);
    void Tidy();

    std::vector<std::unique_ptr<Entry>> _entries;
    uint64_t _moment = 0;
    int _calls = 0;
    int _touchHandlers = 0;
    bool _hasRemoved = false;
};

}   // namespace engine
