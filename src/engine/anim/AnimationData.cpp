#include "engine/anim/AnimationData.h"

#include "engine/assets/Assets.h"
#include "engine/core/StableSort.h"
#include "engine/json/Json.h"
#include "engine/scene/ContentReader.h"
#include "engine/text/Parse.h"

#include <algorithm>
#include <optional>

namespace engine {
namespace {

template <class List>
std::optional<size_t> PlaceOf(const List& list, const auto& name) {
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].Name == name) return i;
    return std::nullopt;
}

class AnimationReader {
public:
    AnimationReader(ContentReader& reader, AnimationData& data) : _reader(reader), _data(data) {}

    void Read(const Json& root) {
        if (!root.is_object()) return _reader.Expected("an animation in braces", root);
        ReadBase(Child(root, "Base"));
        _reader.ForEach(Child(root, "Clips"), [&](const Json& json) { ReadClip(json); });
        ReadParameters(Child(root, "Parameters"));

        // Transitions may lead to states that come later.
        const Json& states = Child(root, "States");
        _reader.ForEach(states, [&](const Json& json) { ReadState(json); });
        size_t state = _data.States.size() - _read.size();
        for (const Json* json : _read) ReadTransitions(Child(*json, "Next"), _data.States[state++].Next);
        ReadTransitions(Child(root, "Anywhere"), _data.Anywhere);
    }

private:
    template <class T>
    T Field(const Json& json, std::string_view key, T value = T()) {
        const Json& field = Child(json, key);
        if (!field.is_null()) ReadContent(_reader, field, value);
        return value;
    }

    void ReadBase(const Json& json) {
        if (json.is_null()) return;
        std::string location;
        ReadContent(_reader, json, location);
        const Asset<AnimationData> base = Assets::Load<AnimationData>(location);
        if (!base) return _reader.Expected("the location of an animation", json);
        _data = *base;
        _data.IsOwn.assign(_data.Clips.size(), false);
        _data.BaseClips.clear();
        for (const AnimationData::Clip& clip : _data.Clips) _data.BaseClips.push_back(clip.Name);
    }

    void ReadClip(const Json& json) {
        AnimationData::Clip clip;
        clip.Name = Field<std::string>(json, "Name");
        clip.Length = Field(json, "Length", 0.f);
        clip.Loops = Field(json, "Loop", false);
        _reader.ForEach(Child(json, "Tracks"), [&](const Json& track) {
            const AnimationData::Target target{Field<std::string>(track, "Object"), Field<std::string>(track, "Set")};
            clip.Tracks.push_back({PlaceOfTarget(target), Field<Curve>(track, "Curve")});
        });
        _reader.ForEach(Child(json, "Events"), [&](const Json& event) {
            clip.Events.push_back({Field(event, "Time", 0.f), Field<std::string>(event, "Call"), ReadArguments(event)});
        });
        StableSortBy(clip.Events, &AnimationData::Event::Time);

        const auto known = PlaceOf(_data.Clips, clip.Name);
        if (known && _data.IsOwn[*known]) return _reader.Expected("a clip with a name of its own", json);
        if (known) {
            _data.Clips[*known] = std::move(clip);
            _data.IsOwn[*known] = true;
        } else {
            _data.Clips.push_back(std::move(clip));
            _data.IsOwn.push_back(true);
        }
    }

    size_t PlaceOfTarget(const AnimationData::Target& target) {
        const auto found = std::ranges::find(_data.Targets, target);
        if (found != _data.Targets.end()) return size_t(found - _data.Targets.begin());
        _data.Targets.push_back(target);
        return _data.Targets.size() - 1;
    }

    Args ReadArguments(const Json& event) {
        Args arguments;
        _reader.ForEach(Child(event, "With"), [&](const Json& json) {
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
            _data.Parameters.push_back(parameter);
        }
    }

    void ReadState(const Json& json) {
        const auto clip = PlaceOf(_data.Clips, Field<std::string>(json, "Clip"));
        if (!clip) return _reader.Expected("a state with the name of a clip", json);
        _data.States.push_back({Field<std::string>(json, "Name"), *clip, Field(json, "Speed", 1.f), {}});
        _read.push_back(&json);
    }

    void ReadTransitions(const Json& list, std::vector<AnimationData::Transition>& transitions) {
        _reader.ForEach(list, [&](const Json& json) {
            const auto to = PlaceOf(_data.States, Field<std::string>(json, "To"));
            if (!to) return _reader.Expected("the name of a state", json);
            AnimationData::Transition transition{*to, Field(json, "AtEnd", false), {}};
            for (const auto& [name, test] : Child(json, "When").items()) ReadCondition(name, test, transition);
            transitions.push_back(std::move(transition));
        });
    }

    void ReadCondition(const std::string& name, const Json& test, AnimationData::Transition& transition) {
        using Test = AnimationData::Test;
        const auto parameter = PlaceOf(_data.Parameters, EventName(name));
        if (!parameter) return _reader.Expected("a known parameter instead of " + name, test);
        const std::string text = test.is_string() ? test.get<std::string>() : "";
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
    std::vector<const Json*> _read;   // states of this text
};

}   // namespace

std::vector<AnimationData::Override> AnimationData::Overrides() const {
    std::vector<Override> all;
    for (const std::string& name : BaseClips) {
        const size_t place = *PlaceOf(Clips, name);
        all.push_back({name, IsOwn[place] ? &Clips[place] : nullptr});
    }
    return all;
}

AnimationPtr AnimationData::Read(std::string_view json, const std::string& file) {
    ContentReader reader(json, file);
    if (reader.Root().is_null()) return nullptr;
    auto data = std::make_shared<AnimationData>();
    AnimationReader(reader, *data).Read(reader.Root());
    if (!data->States.empty()) return data;
    reader.Expected("an animation with states", reader.Root());
    return nullptr;
}

}   // namespace engine
