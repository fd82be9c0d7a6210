#pragma once

#include "engine/json/JsonWriter.h"

#include <functional>
#include <string>
#include <string_view>

namespace game {

// What the player's data reports to the analytics service. The service lies above and connects itself at start-up;
// without it nothing is reported.
class Analytics {
public:
    struct Service {
        // Properties as JSON text. Common ones, such as the trophies, are sent along when asked for.
        std::function<void(std::string_view event, std::string properties, bool withCommon)> Track;
        std::function<void(std::string_view property, int value)> UserSet;
        std::function<void()> Flush;                             // sends what has gathered
        std::function<void(std::string_view event)> LogSocial;   // to the social network
        std::function<std::string()> Uid;                        // the player's id there, perhaps empty
    };
    static Service& Connected();

    template <class Record>
    static void Track(std::string_view event, const Record& properties, bool withCommon = true) {
        if (Connected().Track) Connected().Track(event, ToJsonText(properties, engine::JsonForm::Kit), withCommon);
    }
    static void UserSet(std::string_view property, int value) {
        if (Connected().UserSet) Connected().UserSet(property, value);
    }
    static void Flush() {
        if (Connected().Flush) Connected().Flush();
    }
    static void LogSocial(std::string_view event) {
        if (Connected().LogSocial) Connected().LogSocial(event);
    }
    static std::string Uid() { return Connected().Uid ? Connected().Uid() : std::string(); }
};

}   // namespace game
