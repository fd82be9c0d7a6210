#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/task/Cancel.h"
#include "framework/manager/Singleton.h"

#include <array>
#include <optional>

namespace game::battle {

// One cancel token per purpose for the battle's tasks. Leaving the battle cancels them all; the next Get makes a new
// one.
class CancelTokenManager : public Singleton<CancelTokenManager> {
public:
    engine::CancelToken Get(CancelTokenType type);

    // Replaces the source without cancelling it.
    void AddNewToken(CancelTokenType type) { Source(type).emplace(); }
    void CancelAll();

    // Nothing in the game calls these yet.
    void CancelToken(CancelTokenType type);
    bool IsCanceled(CancelTokenType type);

private:
    std::optional<engine::CancelSource>& Source(CancelTokenType type) { return _sources[size_t(type)]; }

    std::array<std::optional<engine::CancelSource>, size_t(CancelTokenType::LaserSkill) + 1> _sources;
};

// co_await engine::Delay(500, TokenOf(CancelTokenType::Skill));
inline engine::CancelToken TokenOf(CancelTokenType type) { return CancelTokenManager::Ins().Get(type); }

}   // namespace game::battle
