#pragma once

#include "engine/core/event/EventName.h"
#include "engine/core/value/Value.h"
#include "engine/draw/Color.h"
#include "engine/math/Curve.h"
#include "engine/scene/ContentReader.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Sprite;
using SpritePtr = std::shared_ptr<const Sprite>;

// What an animator plays: clips, and the state machine that chooses among them. content/models/README.md describes the
// format. Clips may also be a list with their tracks written out, whose curves are not smoothed:
//     {"Clips": [{"Name": "Hit", "Length": 0.4,
//                 "Tracks": [{"Object": "Body", "Set": "Position.y", "Curve": [[0, 0], [0.1, 0.3], [0.4, 0]]}],
//                 "Events": [{"Time": 0.1, "Call": "Strike", "With": [1]}]}]}
// Position, Angles and Scale, with or without an axis, set absolute values. A state may have a "Speed", and a
// transition a "Blend" of its own. A condition on a number is written {"Speed": ">0.1"}.
struct AnimationData {
    enum class ValueKind { Number, Color, Sprite };
    struct Track {
        size_t Target;   // index in Targets
        Curve Value;     // the number, or an index into one of these lists
        std::vector<Color> Colors = {};
        std::vector<SpritePtr> Sprites = {};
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
        std::optional<float> Blend;
    };
    struct State {
        std::string Name;
        size_t Clip = 0;
        float Speed = 1;
        std::vector<Transition> Next;
    };
    struct Parameter {
        EventName Name;
        float Start = 0;   // 0 or 1 for a bool or a trigger
        bool IsTrigger = false;
    };
    struct Target {
        std::string Object, Set;
        ValueKind Kind = ValueKind::Number;
        friend bool operator==(const Target&, const Target&) = default;
    };
    // A clip of the base and what is played for it, if it is another one.
    struct Override {
        std::string Base;
        const Clip* Own;
    };

    float Blend = 0;   // seconds in which one state's pose fades into the next
    std::vector<Target> Targets;
    std::vector<Clip> Clips;
    std::vector<Parameter> Parameters;
    std::vector<State> States;
    std::vector<Transition> Anywhere;
    std::vector<std::string> BaseClips;   // the names of those that came from the base
    std::vector<bool> IsOwn;              // for each clip: whether this text brought it

    std::vector<Override> Overrides() const;
    std::optional<size_t> FindClip(std::string_view name) const;
    std::optional<size_t> FindState(std::string_view name) const;

    // Returns null if the text is no JSON or has no clip. Other malformed parts are logged with their line and skipped.
    static std::shared_ptr<const AnimationData> Read(std::string_view json, const std::string& file);
    static std::shared_ptr<const AnimationData> Read(ContentReader& reader, const Json& json);
};
using AnimationPtr = std::shared_ptr<const AnimationData>;

}   // namespace engine
