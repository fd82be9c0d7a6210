#pragma once

#include "engine/core/event/Subscription.h"
#include "engine/json/JsonWriter.h"

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace game {

// The analytics SDK. Properties are JSON texts.
class AnalyticsKit {
public:
    virtual ~AnalyticsKit() = default;

    virtual void Login(const std::string& uid) = 0;
    virtual void Track(std::string_view event, const std::string& properties) = 0;
    virtual void TrackFirst(std::string_view event, const std::string& properties, std::string_view firstCheckId) = 0;
    virtual void TimeEvent(std::string_view event) = 0;
    enum class UserValue { Set, SetOnce, Add };
    virtual void SetUser(UserValue how, const std::string& properties) = 0;
    virtual void SetSuperProperties(const std::string& properties) = 0;   // sent with every later event
    virtual void Flush() = 0;
};

// Reports to the analytics service what players do, see TAEvents.h and TAParams.h:
//
//     TASDK::Ins().Track(TAEvents::GiftCode, TAParams::GiftCode{code});
//
// Common properties, such as trophies and gold, go along when asked for. Nothing is sent before Init.
class TASDK {
public:
    static TASDK& Ins();

    void Init(std::unique_ptr<AnalyticsKit> kit, bool isDebug);   // also serves what the player's data reports
    void Login(const std::string& uid);
    const std::string& Uid() const { return _uid; }

    void Track(std::string_view event, bool withCommon = false) { Send(event, "{}", withCommon); }
    template <class Record>
    void Track(std::string_view event, const Record& properties, bool withCommon = true) {
        Send(event, engine::ToJsonText(properties, engine::JsonForm::Kit), withCommon);
    }
    // The service keeps only the first event of this name and id.
    template <class Record>
    void Track(std::string_view event, const Record& properties, std::string_view firstCheckId, bool withCommon) {
        Send(event, engine::ToJsonText(properties, engine::JsonForm::Kit), withCommon, firstCheckId);
    }

    void UserSet(std::string_view key, const std::string& value);
    void UserSet(std::string_view key, int value);
    void UserSetOnce(std::string_view key, const std::string& value);
    void UserSetOnce(std::string_view key, int value);
    void SetSuperProperty(std::string_view key, const std::string& value);
    void SetSuperProperty(std::string_view key, int value);
    void Flush();

    // Off for accounts that may not use the network.
    bool EanbleUpload = true;

    static std::string OneJson(std::string_view key, std::string_view value);   // {"key" :"value"}
    static std::string OneJson(std::string_view key, int value);

    // Nothing in the game calls these yet.
    void UserAdd(std::string_view key, int value);
    // Starts a stopwatch: the next event of this name also reports its duration.
    void TimeEvent(std::string_view event);

private:
    AnalyticsKit* CheckInit();   // none, and a log line, before Init
    void Send(std::string_view event, const std::string& properties, bool withCommon,
              std::string_view firstCheckId = {});
    void SetCommonProperties();

    std::unique_ptr<AnalyticsKit> _kit;
    std::string _uid;
};

// Writes one JSON line for each event into a file, for developers to read. A file that has grown too long begins again
// with the next run.
class LocalAnalytics final : public AnalyticsKit {
public:
    explicit LocalAnalytics(std::filesystem::path file);
    ~LocalAnalytics() override { Flush(); }

    void Login(const std::string& uid) override;
    void Track(std::string_view event, const std::string& properties) override;
    void TrackFirst(std::string_view event, const std::string& properties, std::string_view firstCheckId) override;
    void TimeEvent(std::string_view event) override;
    void SetUser(UserValue how, const std::string& properties) override;
    void SetSuperProperties(const std::string& properties) override;
    void Flush() override;

private:
    void Write(std::string_view event, const std::string& properties, std::string_view moreFields = {});
    std::string StopTimer(std::string_view event);   // returns the duration as a JSON field, if the event was timed

    std::filesystem::path _file;
    std::map<std::string, double, std::less<>> _timedSince;
    std::string _lines;
    engine::Subscription _pause;   // the player may not come back
};

}   // namespace game
