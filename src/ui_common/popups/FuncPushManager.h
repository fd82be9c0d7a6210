#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"
#include "engine/core/value/Value.h"
#include "framework/hook/Hook.h"
#include "framework/manager/BaseManager.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

// Pop-ups are shown in this order.
enum class EnterGamePopView {
    SeasonResult,
    BattleResult,
    TrophyChange,
    FuncUnlock,
    FirstRecharge,
    GiftPackPush,
    CheckIn,
    MonthCard,
    AdMonthCard,
    MonthCardReward
};

// How often a pop-up may be shown. OncePerLifetime is once for each start of the game.
enum class EPushType { Always, OncePerLifetime, OnceEver, OnceDay };

// A window that greets the player in the city when it is due.
struct FuncWindowObj {
    std::string Window;   // "CheckIn" for CheckInPresenter
    EnterGamePopView PopViewType = {};
    EPushType PushType = EPushType::Always;
    std::optional<std::string> Id = {};     // the stored mark; OnceEver and OnceDay need one
    std::function<bool()> CheckFunc = {};   // without one it is always due
    std::function<engine::Args()> GetArgsFunc = {};
    std::function<engine::Task<>()> PostPopupAsync = {};   // awaited after the window has closed
    engine::Callback<void()> OnFinalized = {};             // after each showing
    bool HasShown = false;
};

struct FuncPushHooks : HookSet<FuncPushHooks> {
    // Starts the tutorial step that has become due. Returns true if one has started.
    OptionalHook<bool()> CheckSimGuide{false};
};

// The queue of pop-ups that the player sees on entering the city: one at a time, with a mask over the city meanwhile. A
// feature adds its own, at start-up or later:
//
//     FuncPushManager::Register({.Window = "CheckIn",
//                                .PopViewType = EnterGamePopView::CheckIn,
//                                .CheckFunc = CheckPop});
class FuncPushManager final : public BaseManager<FuncPushManager> {
public:
    // One that comes during a run is shown at its end. Throws std::invalid_argument if it lacks an Id that it needs.
    static void Register(FuncWindowObj window);

    void Init() override;
    void EnterScene(BaseScene*) override;
    void ExitScene(BaseScene*) override;
    void OnDailyChange() override;

    // Starts a run, unless one is in progress. `then` is called at its end, unless the tutorial takes over there.
    void PopViews(engine::Callback<void()> then = {});
    bool IsRunning() const;
    int GetNeedPopViewCount() const;
    static bool CheckPushType(const FuncWindowObj& window);

private:
    engine::Task<> Run(engine::Callback<void()> then);
    engine::Task<> DoPopViews();
    void OnStoryEnd(const engine::Args& args);

    engine::Life _sceneLife;
};

}   // namespace game
