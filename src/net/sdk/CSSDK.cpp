#include "net/sdk/CSSDK.h"

#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/value/Record.h"
#include "net/sdk/TASDK.h"

#include <set>

namespace game {

struct CrashReport {
    std::string uid, version, error, stack;
};
RECORD(CrashReport, uid, version, error, stack)

namespace {

class CrashAgent {
public:
    std::string Uid;

private:
    static constexpr size_t mostReports = 20;   // in one run

    // An exception that comes back every frame is reported once.
    void OnLog(engine::LogLevel level, std::string_view line) {
        if (level != engine::LogLevel::Exception || _reported.size() >= mostReports) return;
        if (!_reported.emplace(line).second) return;
        const CrashReport report{Uid, engine::Device::ApplicationVersion(), std::string(line), engine::StackTrace()};
        _file.Track("exception", engine::ToJsonText(report));
        _file.Flush();   // the game may not last much longer
    }

    LocalAnalytics _file{engine::Device::SharedFolder() / "crashes.jsonl"};
    std::set<std::string> _reported;
    // Workers hand their exceptions to the main thread.
    engine::LogListener _listener{[this](engine::LogLevel level, std::string_view line) { OnLog(level, line); },
                                  engine::LogListener::Scope::ThisThread};
};
engine::PerRun<CrashAgent> crashAgent;

}   // namespace

void CSSDK::Init() { crashAgent.Get(); }

void CSSDK::SetUserId(const std::string& uid) {
    if (CrashAgent* started = crashAgent.Existing()) started->Uid = uid;
}

}   // namespace game
