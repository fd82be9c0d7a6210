#pragma once

#include "engine/core/EventName.h"
#include "engine/core/Value.h"
#include "engine/math/Curve.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What an animator plays, as content describes it:
//     {"Clips": [{"Name": "Hit", "Length": 0.4, "Loop": false,
//                 "Tracks": [{"Object": "Body", "Set": "Position.y", "Curve": [[0, 0], [0.1, 0.3], [0.4, 0]]}],
//                 "Events": [{"Time": 0.1, "Call": "Strike", "With": [1]}]}],
//      "Parameters": {"IsRunning": false, "Speed": 0, "Hit": "Trigger"},
//      "States": [{"Name": "Idle", "Clip": "Idle", "Speed": 1,
//                  "Next": [{"To": "Run", "When": {"IsRunning": true, "Speed": ">0.1"}}]},
//                 {"Name": "Hit", "Clip": "Hit", "Next": [{"To": "Idle", "AtEnd": true}]}],
//      "Anywhere": [{"To": "Hit", "When": {"Hit": true}}]}
// The first state is the one it starts with. `Object` is a path below the animator's object, none for the object
// itself. `Set` is Position, Angles or Scale, with or without an axis; Shown; or a number of a component:
// "SpriteRenderer.Alpha". With "Base" and the location of another such text, that one's states are played with the
// clips of this one in place of those of the same names.
struct AnimationData {
    struct Track {
        size_t Target;   // place in Targets
        Curve Value;
    };
    struct Event {
        float Time;
        std::string Call;
        Args With;
    };
    struct Clip {
        std::string Name;
        float Length = 0;
        bool Loops = false;
        std::vector<Track> Tracks;
        std::vector<Event> Events;   // by time
    };

    enum class Test { IsSet, IsNotSet, Above, Below };
    struct Condition {
        size_t Parameter;
        Test Kind;
        float Limit;
    };
    struct Transition {
        size_t To;
        bool AtEnd = false;
        std::vector<Condition> When;   // all of them
    };
    struct State {
        std::string Name;
        size_t Clip = 0;
        float Speed = 1;
        std::vector<Transition> Next;
    };
    struct Parameter {
        EventName Name;
        float Start = 0;   // 0 and 1 for what is set or not
        bool IsTrigger = false;
    };
    struct Target {
        std::string Object, Set;
        friend bool operator==(const Target&, const Target&) = default;
    };
    // A clip of the base and what is played for it, if it is another one.
    struct Override {
        std::string Base;
        const Clip* Own;
    };

    std::vector<Target> Targets;
    std::vector<Clip> Clips;
    std::vector<Parameter> Parameters;
    std::vector<State> States;
    std::vector<Transition> Anywhere;
    std::vector<std::string> BaseClips;   // the names of those that came from the base
    std::vector<bool> IsOwn;              // for each clip: whether this text brought it

    std::vector<Override> Overrides() const;

    // None when the text is no JSON or has no state. What else is malformed is logged with its line and left out.
    static std::shared_ptr<const AnimationData> Read(std::string_view json, const std::string& file);
};
using AnimationPtr = std::shared_ptr<const AnimationData>;

}   // namespace engine
