/*
 * Builds an animation from JSON, on top of a base if one is named. The order of the steps matters:
 * the base is copied first, then come clips, parameters and states, and transitions last, since
 * names are looked up in what has been read so far and stored as indices. Clips and states are
 * replaced in place or appended, and nothing is removed, so indices that came from the base stay
 * valid. A result without a state is refused.
 */
#include "engine/anim/AnimationData.h"

#include "engine/assets/Assets.h"
#include "engine/core/collection/StableSort.h"
#include "engine/json/Json.h"
#include "engine/render/Sprite.h"
#include "engine/text/Parse.h"

#include <algorithm>
#include <limits>
#include <optional>

namespace engine {
namespace {

template <class List>
std::optional<size_t> PlaceOf(const List& list, const auto& name) {
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].Name == name) return i;
    return std::nullopt;
}

// Makes a curve that holds each value until the next key, marked by an infinite slope. Sprite
// tracks need this, since their values are indices and nothing lies between two sprites. `keys`
// must not be empty.
Curve Steps(std::vector<CurveKey> keys) {
    keys.push_back(keys.back());   // a curve needs two keys
    for (CurveKey& key : keys) key.slopeOut = std::numeric_limits<float>::infinity();
    return Curve(std::move(keys));
}

// Reads one text into one AnimationData. It keeps references to both and pointers into the parsed
// JSON, so it must not outlive them.
class AnimationReader {
public:
    AnimationReader(ContentReader& reader, AnimationData& data) : _reader(reader), _data(data) {}

    void Read(const Json& root) {
        if (!root.is_object()) return _reader.Expected("an animation in braces", root);
        ReadBase(Child(root, "Base"));
        CheckKeys(root, {"Base", "Blend", "Clips", "Parameters", "States", "Anywhere", "Note"});
        // The value so far is the default, so the blend of the base stays unless this text has its
        // own.
        _data.Blend = Field(root, "Blend", _data.Blend);
        if (const Json& clips = Child(root, "Clips"); clips.is_object())
            for (const auto& [name, json] : clips.items()) ReadClip(name, json);
        else
            _reader.ForEach(clips, [&](const Json& json) { ReadClip(Field<std::string>(json, "Name"), json); });
        ReadParameters(Child(root, "Parameters"));

        // Transitions may lead to states that come later.
        const Json& states = Child(root, "States");
        _reader.ForEach(states, [&](const Json& json) { ReadState(json); });
        // Without any states, each clip becomes a state of the same name and index at normal
        // speed. A base always brings states, so a clip added to a base needs a state of its own
        // in the text to be reached by one.
        if (_data.States.empty())
            for (size_t i = 0; i < _data.Clips.size(); ++i) _data.States.push_back({_data.Clips[i].Name, i, 1, {}});
        // Only states read from this text are visited. Inherited ones keep the transitions that
        // were copied with them.
        for (const auto& [state, json] : _read) ReadTransitions(Child(*json, "Next"), _data.States[state].Next);
        // These go behind those of the base, so the base's are tried first.
        ReadTransitions(Child(root, "Anywhere"), _data.Anywhere);
    }

private:
    template <class T>
    T Field(const Json& json, std::string_view key, T value = T()) {
        const Json& field = Child(json, key);
        if (!field.is_null()) ReadContent(_reader, field, value);
        return value;
    }

    // Keys with a colon are tracks.
    void CheckKeys(const Json& json, std::initializer_list<std::string_view> known) {
        for (const auto& [key, value] : json.items())
            if (key.find(':') == std::string::npos && std::ranges::find(known, key) == known.end())
                _reader.Expected("a known key instead of " + key, value);
    }

    void ReadBase(const Json& json) {
        if (json.is_null()) return;
        std::string location;
        ReadContent(_reader, json, location);
        const Asset<AnimationData> base = Assets::Load<AnimationData>(location);
        if (!base) return _reader.Expected("the address of an animation", json);
        // This overwrites all of _data, which is why it comes before anything else is read. It is
        // a copy, so later changes don't reach the shared base.
        _data = *base;
        // Nothing belongs to this text yet. ReadClip uses the flags to tell the replacement of a
        // base clip, which is allowed, from a second clip of the same name in this text, which is
        // refused.
        _data.IsOwn.assign(_data.Clips.size(), false);
        _data.BaseClips.clear();
        for (const AnimationData::Clip& clip : _data.Clips) _data.BaseClips.push_back(clip.Name);
    }

    void ReadClip(const std::string& name, const Json& json) {
        if (!json.is_object()) return _reader.Expected("a clip in braces", json);
        CheckKeys(json, {"Name", "Length", "Loop", "Tracks", "Events", "Note"});
        AnimationData::Clip clip;
        clip.Name = name;
        clip.Length = Field(json, "Length", 0.f);
        clip.Loops = Field(json, "Loop", false);
        if (clip.Loops && clip.Length < 0.001f)
            _reader.Expected("a length of at least 0.001, since the clip loops", json);
        // Tracks written out like this are number tracks, since the target keeps its default kind.
        _reader.ForEach(Child(json, "Tracks"), [&](const Json& track) {
            const AnimationData::Target target{Field<std::string>(track, "Object"), Field<std::string>(track, "Set")};
            clip.Tracks.push_back({PlaceOfTarget(target), Field<Curve>(track, "Curve")});
        });
        // The first colon splits the key: "Body:Position.y" sets "Position.y" of the object
        // "Body".
        for (const auto& [key, values] : json.items())
            if (const size_t colon = key.find(':'); colon != std::string::npos)
                ReadTrack(clip, {key.substr(0, colon), key.substr(colon + 1)}, values);
        _reader.ForEach(Child(json, "Events"), [&](const Json& event) {
            clip.Events.push_back({Field(event, "Time", 0.f), Field<std::string>(event, "Call"), ReadArguments(event)});
        });
        // The animator sends events in the order of this list. The sort is stable, so events at
        // the same time are sent as they were written.
        StableSortBy(clip.Events, &AnimationData::Event::Time);

        const auto known = PlaceOf(_data.Clips, clip.Name);
        if (known && _data.IsOwn[*known]) return _reader.Expected("a clip with a name of its own", json);
        if (known) {
            // The clip keeps its index, so inherited states that refer to it now play the new one.
            _data.Clips[*known] = std::move(clip);
            _data.IsOwn[*known] = true;
        } else {
            _data.Clips.push_back(std::move(clip));
            _data.IsOwn.push_back(true);
        }
    }

    // `json` is one value, a list of evenly spaced values, or a list of [time, value].
    void ReadTrack(AnimationData::Clip& clip, AnimationData::Target target, const Json& json) {
        using Kind = AnimationData::ValueKind;
        // A value outside a list counts as a list of one, and keyAt then returns it whatever the
        // index.
        const size_t count = json.is_array() ? json.size() : 1;
        const auto keyAt = [&](size_t i) -> const Json& { return json.is_array() ? json[i] : json; };
        const auto valueAt = [&](size_t i) -> const Json& {
            return keyAt(i).is_array() ? Child(keyAt(i), size_t(1)) : keyAt(i);
        };
        if (count == 0) return _reader.Expected("the values of a track", json);
        // The first value settles the kind for the whole track: text that starts with # is a
        // colour, other text a sprite. This must happen before PlaceOfTarget, which compares the
        // kind too.
        if (valueAt(0).is_string())
            target.Kind = valueAt(0).get_ref<const std::string&>().starts_with('#') ? Kind::Color : Kind::Sprite;
        const bool steps = target.Kind == Kind::Sprite || target.Set == "Shown";
        // Steps share the length equally, so the last value is held as long as the others, while
        // other curves have their last key at the end. In a clip of 0.6 seconds, three sprites
        // start at 0, 0.2 and 0.4, but three numbers lie at 0, 0.3 and 0.6. The max avoids a
        // division by zero for a single value.
        const float interval = clip.Length / float(steps ? count : std::max<size_t>(count - 1, 1));

        AnimationData::Track track{PlaceOfTarget(target), {}};
        std::vector<CurveKey> keys(count);
        for (size_t i = 0; i < count; ++i) {
            // For colours and sprites the value stays i, the index of the entry that this key adds
            // to Colors or Sprites. Numbers and booleans overwrite it below, as a time in the key
            // does with the even spacing.
            keys[i] = {interval * float(i), float(i)};
            if (keyAt(i).is_array() && keyAt(i).size() != 2) return _reader.Expected("[time, value]", keyAt(i));
            if (keyAt(i).is_array()) ReadContent(_reader, keyAt(i)[0], keys[i].time);
            // Equal times are accepted. A step backwards gives up the whole track.
            if (i > 0 && keys[i].time < keys[i - 1].time)
                return _reader.Expected("keys in the order of their times", json);
            if (target.Kind == Kind::Color)
                ReadContent(_reader, valueAt(i), track.Colors.emplace_back());
            else if (target.Kind == Kind::Sprite)
                ReadContent(_reader, valueAt(i), track.Sprites.emplace_back());
            else if (valueAt(i).is_boolean())
                keys[i].value = valueAt(i).get<bool>();
            else
                ReadContent(_reader, valueAt(i), keys[i].value);
        }
        track.Value = steps ? Steps(std::move(keys)) : Curve::Smooth(std::move(keys), clip.Loops);
        clip.Tracks.push_back(std::move(track));
    }

    // Tracks of different clips that set the same thing share one target, so its index means the
    // same in each of them.
    size_t PlaceOfTarget(const AnimationData::Target& target) {
        const auto found = std::ranges::find(_data.Targets, target);
        if (found != _data.Targets.end()) return size_t(found - _data.Targets.begin());
        _data.Targets.push_back(target);
        return _data.Targets.size() - 1;
    }

    Args ReadArguments(const Json& event) {
        Args arguments;
        _reader.ForEach(Child(event, "With"), [&](const Json& json) {
            // Integers are tested before numbers, since is_number is true for both: 1 is passed as
            // an int and 1.0 as a float.
            if (json.is_boolean())
                arguments.emplace_back(json.get<bool>());
            else if (json.is_number_integer())
                arguments.emplace_back(json.get<int>());
            else if (json.is_number())
                arguments.emplace_back(json.get<float>());
            else if (json.is_string())
                arguments.emplace_back(json.get<std::string>());
            else
                _reader.Expected("a number, a text, true or false", json);
        });
        return arguments;
    }

    void ReadParameters(const Json& json) {
        if (json.is_null()) return;
        if (!json.is_object()) return _reader.Expected("parameters in braces", json);
        for (const auto& [name, start] : json.items()) {
            AnimationData::Parameter parameter{EventName(name)};
            if (start.is_boolean())
                parameter.Start = start.get<bool>();
            else if (start.is_number())
                parameter.Start = start.get<float>();
            else if (start == "Trigger")
                parameter.IsTrigger = true;
            else
                _reader.Expected("true, false, a number or \"Trigger\"", start);
            // A parameter with a bad start value is still added, starting at 0, so that conditions
            // can find it by name.
            _data.Parameters.push_back(parameter);
        }
    }

    void ReadState(const Json& json) {
        const auto name = Field<std::string>(json, "Name");
        // A state that names no clip plays the clip of its own name.
        const auto clip = PlaceOf(_data.Clips, Field(json, "Clip", name));
        if (!clip) return _reader.Expected("a state with the name of a clip", json);
        const size_t index = PlaceOf(_data.States, name).value_or(_data.States.size());   // it may replace the base's
        _data.States.resize(std::max(_data.States.size(), index + 1));
        // A state that replaces one of the base keeps its index, so transitions that lead to it
        // still do. Its own transitions start out empty, and those of the base are not taken over.
        _data.States[index] = {name, *clip, Field(json, "Speed", 1.f), {}};
        _read.emplace_back(index, &json);
    }

    void ReadTransitions(const Json& list, std::vector<AnimationData::Transition>& transitions) {
        _reader.ForEach(list, [&](const Json& json) {
            const auto to = PlaceOf(_data.States, Field<std::string>(json, "To"));
            if (!to) return _reader.Expected("the name of a state", json);
            AnimationData::Transition transition{
                *to, Field(json, "AtEnd", false), {}, Field<std::optional<float>>(json, "Blend")};
            for (const auto& [name, test] : Child(json, "When").items()) ReadCondition(name, test, transition);
            transitions.push_back(std::move(transition));
        });
    }

    void ReadCondition(const std::string& name, const Json& test, AnimationData::Transition& transition) {
        using Test = AnimationData::Test;
        const auto parameter = PlaceOf(_data.Parameters, EventName(name));
        if (!parameter) return _reader.Expected("a known parameter instead of " + name, test);
        const std::string text = test.is_string() ? test.get<std::string>() : "";
        // For ">0.1" the first character is the comparison and the rest the limit, 0.1. Empty text
        // is sorted out first because substr(1) would throw on it, and this also means that
        // text[0] exists wherever limit is set.
        const std::optional<float> limit = text.empty() ? std::nullopt : ParseFloat(text.substr(1));
        if (test.is_boolean())
            transition.When.push_back({*parameter, test.get<bool>() ? Test::IsSet : Test::IsNotSet, 0});
        else if (limit && (text[0] == '>' || text[0] == '<'))
            transition.When.push_back({*parameter, text[0] == '>' ? Test::Above : Test::Below, *limit});
        else
            _reader.Expected("true, false, \">1\" or \"<1\"", test);
    }

    ContentReader& _reader;
    AnimationData& _data;
    std::vector<std::pair<size_t, const Json*>> _read;   // states of this text
};

}   // namespace

std::vector<AnimationData::Override> AnimationData::Overrides() const {
    std::vector<Override> all;
    for (const std::string& name : BaseClips) {
        // The lookup can't fail, because a clip of the base is only ever replaced by one with the
        // same name. The pointers lead into Clips and hold only as long as this object does.
        const size_t place = *PlaceOf(Clips, name);
        all.push_back({name, IsOwn[place] ? &Clips[place] : nullptr});
    }
    return all;
}

std::optional<size_t> AnimationData::FindClip(std::string_view name) const { return PlaceOf(Clips, name); }
std::optional<size_t> AnimationData::FindState(std::string_view name) const { return PlaceOf(States, name); }

AnimationPtr AnimationData::Read(std::string_view json, const std::string& file) {
    ContentReader reader(json, file);
    return reader.Root().is_null() ? nullptr : Read(reader, reader.Root());
}

AnimationPtr AnimationData::Read(ContentReader& reader, const Json& json) {
    auto data = std::make_shared<AnimationData>();
    AnimationReader(reader, *data).Read(json);
    // A text with nothing but a base passes, as it inherits the states.
    if (!data->States.empty()) return data;
    reader.Expected("an animation with clips", json);
    return nullptr;
}

}   // namespace engine
