#include "framework/hook/Hook.h"

#include "engine/core/Log.h"

namespace game {

void detail::LogEmptyHook(std::string_view name) {
    engine::Log(engine::LogLevel::Error, "the hook ", name, " was called, but no feature has filled it");
}

}   // namespace game
