#include "framework/log/ZKLiteLog.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"

namespace game {
namespace {

void Show(bool isShown) {
    engine::SetLogLevel(engine::LogLevel::Log, isShown);
    engine::SetLogLevel(engine::LogLevel::Warning, isShown);
}

struct Restorer {
    ~Restorer() { Show(true); }
};
engine::PerRun<Restorer> restorer;

}   // namespace

void ZKLiteLog::SetIsShowLog(bool isShown) {
    restorer.Get();
    Show(isShown);
}

}   // namespace game
