/*
 * Runs the queue of pop-ups one after another. Features put their windows in a registry; a run
 * takes those whose push type still allows them, sorts them by kind, and tests each one's
 * condition when its turn comes. A window is marked as shown only after it has closed. When the
 * queue is empty the mask goes, the tutorial and the story get their chance, and then the caller's
 * callback runs. The registry is shared state outside the manager, and its running flag keeps two
 * runs from overlapping.
 */
#include "ui_common/popups/FuncPushManager.h"

#include "data/blocks/FuncPushData.h"
#include "data/blocks/LevelData.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "framework/ZaveDedi.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/StoryPointCfg.h"
#include "tables/SystemUnlockCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/FuncPushMaskWindow.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>
#include <stdexcept>

namespace game {

using engine::Task;
namespace Story = EventConfig::StoryTriggerEvent;

namespace {

// Features register before the manager exists, so it doesn't hold this itself.
struct Registry {
    std::deque<FuncWindowObj> Windows;   // a deque, since the queue points into it
    std::deque<FuncWindowObj*> Queue;
    bool IsRunning = false;
};
engine::PerRun<Registry> registry;

// Marks a run as ended however it ends, also when its task is destroyed.
struct Running {
    Running() { registry->IsRunning = true; }
    ~Running() {
        registry->IsRunning = false;
        // A cancelled run can leave windows in the queue. The next run adds all allowed ones
        // again, so leftovers would come up twice.
        registry->Queue.clear();
    }
};

// Its time ended before the player could unlock it, as the first week's does for somebody who returns after it.
bool IsOver(std::string_view feature) {
    const CityEntry* entry = CityEntries::Find(feature);
    // A feature without an entry or without a timer never counts as over.
    return entry && entry->RemainSeconds && entry->RemainSeconds() <= 0;
}

bool IsDue(const FuncWindowObj& window) { return !window.CheckFunc || window.CheckFunc(); }

// Among windows of one kind the newest comes first.
std::vector<FuncWindowObj*> AllowedWindows() {
    std::vector<FuncWindowObj*> windows;
    // Walking backwards puts the newest first, and the stable sort keeps that order within a kind.
    // Registered as CheckIn A, FuncUnlock B, CheckIn C, they are collected as C, B, A and sorted
    // to B, C, A.
    for (auto window = registry->Windows.rbegin(); window != registry->Windows.rend(); ++window)
        if (FuncPushManager::CheckPushType(*window)) windows.push_back(&*window);
    std::ranges::stable_sort(windows, {}, &FuncWindowObj::PopViewType);
    return windows;
}

void LogFailure(const FuncWindowObj& window, const std::exception& error) {
    engine::Log(engine::LogLevel::Error, "弹出窗口失败, 请检查弹窗类型: ", window.Window, ", 异常信息: ", error.what());
}

Task<> Show(FuncWindowObj* window) {
    // A non-zero setting skips just the window itself. The steps after it still run, so marks are
    // set and features are unlocked as usual.
    if (engine::DevicePreferences().GetInt(PlayerPrefsDefine::SkipFuncPush) == 0) {
        if (!UIManager::HasWindow(window->Window)) throw std::invalid_argument("there is no such window");
        const engine::Args args = window->GetArgsFunc ? window->GetArgsFunc() : engine::Args();
        const engine::Completion<> closed = ZaveDedi::UIMgr().ShowWindowAsyncWithName(window->Window, args);
        co_await closed;
    }
    if (window->PostPopupAsync) co_await window->PostPopupAsync();
    // Marks come after the window has closed and the follow-up task is done. If either fails or
    // the run is cancelled, the window stays unmarked and can come up again.
    window->HasShown = true;
    FuncPushData& marks = GetData<FuncPushData>();
    if (window->PushType == EPushType::OnceEver) marks.PushFlag.Edit().Set(*window->Id, true);
    if (window->PushType == EPushType::OnceDay) marks.DayPushFlag.Edit().Set(*window->Id, true);
    if (window->OnFinalized) window->OnFinalized();
}

}   // namespace

void FuncPushManager::Register(FuncWindowObj window) {
    // These two types store their mark under the Id, and the later code dereferences it without a
    // test, so a window without one is refused here.
    const bool needsId = window.PushType == EPushType::OnceEver || window.PushType == EPushType::OnceDay;
    if (needsId && !window.Id) throw std::invalid_argument("弹出类型为OnceEver时，id不能为空");
    registry->Windows.push_back(std::move(window));
    // The run has already copied its list, so a late window is added by hand. It goes to the back,
    // whatever its kind.
    if (registry->IsRunning) registry->Queue.push_back(&registry->Windows.back());
}

// A feature whose row asks for an announcement opens only once the player has seen it.
void FuncPushManager::Init() {
    for (const auto& [feature, row] : SystemUnlockManager::Ins().AllSystemUnlockCfgDict()) {
        if (!SystemUnlockManager::HasNotice(*row)) continue;
        const PlayerSystemUnlock system = feature;
        const std::string name(engine::NameOf(system));
        // The mark makes the notice appear once ever, and OnFinalized unlocks the feature after
        // it. The condition is tested at showing time, so a feature that isn't ready yet is passed
        // over without a mark and tried again in a later run.
        Register({.Window = "FuncUnlock",
                  .PopViewType = EnterGamePopView::FuncUnlock,
                  .PushType = EPushType::OnceEver,
                  .Id = FuncPushData::KeyOf(name),
                  .CheckFunc =
                      [system, name] {
                          return SystemUnlockManager::Ins().CheckSystemUnlockCondition(system) && !IsOver(name);
                      },
                  .GetArgsFunc = [name] { return engine::Args{name}; },
                  .OnFinalized = [system] { SystemUnlockManager::Ins().OnSystemUnlock(system); }});
    }
}

void FuncPushManager::EnterScene(BaseScene*) {
    _sceneLife.Keep(
        ZaveDedi::StrEventMgr().Add(Story::StoryEnd, [this](const engine::Args& args) { OnStoryEnd(args); }));
}

// Renewing the life drops the story listener and any run started under it, so EnterScene can add a
// fresh listener without doubling it.
void FuncPushManager::ExitScene(BaseScene*) { _sceneLife.Renew(); }

void FuncPushManager::OnDailyChange() { GetData<FuncPushData>().DayPushFlag.Edit().clear(); }

void FuncPushManager::PopViews(engine::Callback<void()> then) {
    // A call during a run is ignored as a whole: its callback isn't kept for later.
    if (!IsRunning()) Spawn(_sceneLife, Run(std::move(then)));
}

bool FuncPushManager::IsRunning() const { return registry->IsRunning; }

int FuncPushManager::GetNeedPopViewCount() const {
    return int(std::ranges::count_if(AllowedWindows(), [](const FuncWindowObj* window) {
        // A condition that throws counts as not due, so one broken window doesn't spoil the count
        // of the others.
        try {
            return IsDue(*window);
        } catch (const std::exception& error) {
            LogFailure(*window, error);
            return false;
        }
    }));
}

bool FuncPushManager::CheckPushType(const FuncWindowObj& window) {
    switch (window.PushType) {
        case EPushType::Always:
            return true;
        case EPushType::OncePerLifetime:
            return !window.HasShown;
        case EPushType::OnceEver:
            return !GetData<FuncPushData>().PushFlag->Has(*window.Id);
        case EPushType::OnceDay:
            return !GetData<FuncPushData>().DayPushFlag->Has(*window.Id);
    }
    return false;
}

// A change of scene cancels the run and destroys the mask with all other windows.
Task<> FuncPushManager::Run(engine::Callback<void()> then) {
    co_await DoPopViews();
    // The running flag is already reset here, since it ends with DoPopViews. A story listener or
    // the callback can therefore start another run.
    ZaveDedi::UIMgr().HideWindow<FuncPushMaskPresenter>();
    const bool hasGuideStarted = FuncPushHooks::Ins().CheckSimGuide();
    // With CurrentLevel at 6, the story trigger is sent with level 5.
    const int lastLevel = GetData<LevelData>().CurrentLevel - 1;
    ZaveDedi::StrEventMgr().Notify(Story::StoryTrigger, {int(Story::BATTLELVEND), lastLevel});
    if (then && !hasGuideStarted) then();
}

// A condition is tested when its turn comes: the trophies of the first window may unlock a feature.
Task<> FuncPushManager::DoPopViews() {
    // Comes first so that the flag and the queue are reset on every way out, an exception from the
    // next line included.
    const Running running;
    std::ranges::copy(AllowedWindows(), std::back_inserter(registry->Queue));
    while (!registry->Queue.empty()) {
        FuncWindowObj* window = registry->Queue.front();
        // Taken off before it is shown, so a window that fails isn't tried again in this run.
        registry->Queue.pop_front();
        try {
            if (!IsDue(*window)) continue;
            // The mask waits for the first window that is due, so a run with nothing to show never
            // covers the city.
            if (!ZaveDedi::UIMgr().GetWindow<FuncPushMaskPresenter>())
                ZaveDedi::UIMgr().ShowWindow<FuncPushMaskPresenter>();
            co_await Show(window);
        } catch (const std::exception& error) {
            // The exception ends here, and the loop goes on with the next window.
            LogFailure(*window, error);
        }
    }
}

void FuncPushManager::OnStoryEnd(const engine::Args& args) {
    constexpr int secondTaskStep = 2;
    // Without arguments there is no point to look up. An argument that isn't a number is looked up
    // as 0.
    const auto* point = args.empty() ? nullptr : AllRows<StoryPointCfg>().Find(args[0].Get<int>().value_or(0));
    if (point && point->Point == Story::TASKSTEPEND && !point->StoryNum.empty() && point->StoryNum[0] == secondTaskStep)
        PopViews();
}

}   // namespace game
