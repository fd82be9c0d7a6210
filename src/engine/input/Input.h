#pragma once

#include "engine/draw/Rect.h"
#include "engine/input/Key.h"
#include "engine/math/Vector.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace engine {

enum class TouchPhase { Began, Moved, Still, Ended };

// A finger or button that is pressed on the screen. It is listed from the frame in which it goes down to the one in
// which it goes up. Its id may be reused afterwards.
struct Touch {
    int Id = 0;
    Vector2 Position;   // pixels, y up
    TouchPhase Phase = TouchPhase::Began;
};

// An input event from the window or a script.
struct InputEvent {
    enum class Kind { Down, Up, Move, Wheel, KeyDown, KeyUp, Text };

    Kind What = Kind::Move;
    int Pointer = 0;         // Down, Up, Move
    Vector2 Position = {};   // the same; pixels, y up
    float Notches = 0;       // Wheel
    Key Button = {};         // KeyDown, KeyUp
    std::string Letters = {};
};

// The player's input in this frame; it changes only in the events step. A pointer goes down or up at most once a frame;
// faster input is queued for the next frames, so no tap is lost.
class Input {
public:
    static constexpr int MouseId = -1;

    // The primary pointer: the left mouse button, or the first finger for as long as it is down.
    static Vector2 PointerPosition();   // pixels, y up; stays where it was last seen
    static bool PointerWentDown();
    static bool PointerWentUp();
    static bool IsPointerHeld();

    // Fingers, in the order in which they went down. The mouse is not included.
    static std::span<const Touch> Touches();
    // The same with the mouse while its button is pressed; its id is MouseId.
    static std::span<const Touch> Pointers();

    static float Wheel();   // notches of this frame, away from the player counts up

    static bool WentDown(Key key);
    static bool IsHeld(Key key);
    static int CountPresses(Key key);   // since the start, for code that doesn't run in every frame
    // Keys of this frame in their order, once more for each time that a held key repeats. For text fields.
    static std::span<const Key> TypedKeys();
    static std::string_view TypedText();

    // For a text field, in each frame in which the player writes there. Without it some desktops send no letters, and
    // input methods don't know where to show their suggestions.
    static void SetTextPlace(const Rect& field);   // pixels, y down

    // Queues an event for the next events step.
    static void Feed(InputEvent event);

    // For the program: begins the input of a new frame.
    static void BeginFrame();
    static const std::optional<Rect>& TextPlace();   // nullopt while the player isn't writing
};

}   // namespace engine
