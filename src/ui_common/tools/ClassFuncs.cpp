#include "ui_common/tools/ClassFuncs.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

#include <fmt/format.h>

namespace game::CommonTools {

namespace {

using ClassFunc = std::function<engine::Value(BaseView&, const engine::Args&)>;
engine::PerRun<engine::OrderedMap<std::string, ClassFunc>> funcs;   // "MainTag.GetHeroGuide"

std::string KeyOf(std::string_view className, std::string_view methodName) {
    return fmt::format("{}.{}", className, methodName);
}

}   // namespace

void AddClassFunc(std::string_view className, std::string_view methodName, ClassFunc func) {
    funcs->Set(KeyOf(className, methodName), std::move(func));
}

void AddGuideButton(std::string_view className, std::string_view getName, std::string_view clickName, std::string path,
                    std::string tappedPath) {
    AddClassFunc(className, getName, [path](BaseView& view, const engine::Args&) { return &view.Part(path); });
    AddClassFunc(className, clickName,
                 [path = tappedPath.empty() ? path : tappedPath](BaseView& view, const engine::Args&) {
                     view.Part(path).FireClick();
                     return engine::Value();
                 });
}

void AddGuideSight(std::string_view className, std::string_view getName, std::string_view clickName, std::string path) {
    AddClassFunc(className, getName, [path](BaseView& view, const engine::Args&) { return &view.Part(path); });
    AddClassFunc(className, clickName, [](BaseView&, const engine::Args&) { return engine::Value(); });
}

engine::Value CallClassFunc(std::string_view className, std::string_view methodName, const engine::Args& args) {
    if (!UIManager::HasWindow(className)) {
        engine::Log(engine::LogLevel::Error, "检查类名 ", className);
        return {};
    }
    BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(className);
    if (!window) return {};
    if (const ClassFunc* func = funcs->Find(KeyOf(className, methodName))) return (*func)(window->View(), args);
    engine::Log(engine::LogLevel::Error, "检查方法名--注意使用public ", className, ".", methodName);
    return {};
}

}   // namespace game::CommonTools
