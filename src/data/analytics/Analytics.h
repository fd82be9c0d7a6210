#pragma once

#include "engine/json/JsonWriter.h"
#include "framework/hook/Hook.h"

#include <string>
#include <string_view>

namespace game {

// The analytics service fills these at start-up. Until then nothing is reported.
struct AnalyticsHooks : HookSet<AnalyticsHooks> {
    // The properties are a JSON string. `withCommon` adds the common ones, such as the trophies.
    OptionalHook<void(std::string_view event, std::string properties, bool withCommon)> Track;
    OptionalHook<void(std::string_view property, int value)> UserSet;
    OptionalHook<void()> Flush;                                 // sends what has been collected
    OptionalHook<void(std::string_view event)> LogSocialOnce;   // reports to the social network, once per device
    OptionalHook<std::string()> Uid;                            // the player's id in the service; may be empty
};

// Lets the player's data report to the analytics service, which is on a higher floor.
class Analytics {
public:
    template <class Record>
    static void Track(std::string_view event, const Record& properties, bool withCommon = true) {
        AnalyticsHooks::Ins().Track(event, ToJsonText(properties, engine::JsonForm::Kit), withCommon);
    }
    static void UserSet(std::string_view property, int value) { AnalyticsHooks::Ins().UserSet(property, value); }
    static void Flush() { AnalyticsHooks::Ins().Flush(); }
    static void LogSocialOnce(std::string_view event) { AnalyticsHooks::Ins().LogSocialOnce(event); }
    static std::string Uid() { return AnalyticsHooks::Ins().Uid(); }
};

}   // namespace game
