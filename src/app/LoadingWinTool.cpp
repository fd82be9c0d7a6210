#include "app/LoadingWinTool.h"

#include "app/LoadingWindow.h"
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"
#include "engine/scene/Scene.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/system/settings/AnnouncementWindow.h"
#include "framework/ZaveDedi.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/settings/GameSettings.h"
#include "framework/ui/UIManager.h"
#include "net/HotFixManager.h"

#include <fmt/format.h>

#include <vector>

namespace game {

using engine::Task;

namespace {

struct State {
    engine::Ref<engine::UiPanel> panel;
    std::vector<engine::Ref<engine::ProgressBar>> bars;
    int updateValue = 0;   // what is shown
    int newValue = 0;      // the bar's target
    engine::Life life;
};
engine::PerRun<State> state;

}   // namespace

void LoadingWinTool::SetPanel(engine::UiPanel& panel) {
    state->panel = panel;
    if (engine::UiComponent* content = panel.Show("LoadingWin")) Fill(*content);
    Spawn(state->life, SetTimer());
}

void LoadingWinTool::Fill(engine::UiComponent& face) {
    auto& bar = face.Get<engine::ProgressBar>("bar");
    bar.SetValue(float(state->updateValue));
    state->bars.push_back(bar);
    const GameSettings& settings = GameSettings::Ins();
    face.Get("text_version").SetTitle(fmt::format("version:{}\nvcode:{}", settings.AppVer, settings.VersionCode));
}

void LoadingWinTool::ChangeView() {
    const engine::Callback<void()> destroyPanel = [] {
        if (state->panel) engine::Scene::Destroy(&state->panel->Object());
    };
    ShowWindow<LoadingPresenter>(destroyPanel);
}

void LoadingWinTool::SetProgress(int target) {
    state->updateValue = state->newValue;
    state->newValue = target;
}

Task<> LoadingWinTool::SetTimer() {
    constexpr int full = 100;
    constexpr double stepMs = 20;
    while (state->updateValue < full) {
        co_await engine::Delay(stepMs);
        state->updateValue = std::min(state->updateValue + 1, state->newValue);
        for (const auto& bar : state->bars)
            if (bar) bar->SetValue(float(state->updateValue));
    }
    co_await EndLoading();
}

Task<> LoadingWinTool::EndLoading() {
    Analytics::Track(TAEvents::StartGameLoadingEnd, engine::OrderedMap<std::string, int>());
    Analytics::LogSocialOnce(PlayerPrefsDefine::CompleteRegistration);
    co_await CheckAnnouncement();
    HideWindow<LoadingPresenter>();
    ZaveDedi::EventMgr().Send(EventConfig::LoadingEnd);
}

// Once a day, unless the server wants none. A player's first day begins with the tutorial instead.
Task<> LoadingWinTool::CheckAnnouncement() {
    auto& isDue = GetData<PlayerDB>().ShowAnnouncement;
    if (HotFixManager::IsNeedSnrw() || isDue != 1 || GetData<PlayerDB>().LoginDays <= 1) co_return;
    co_await ShowWindowAsync<AnnouncementPresenter>();
    isDue = 0;
}

}   // namespace game
