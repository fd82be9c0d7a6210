#include "features/guide/GuideManager.h"

#include "battle/core/BaseBattle.h"
#include "battle/view/ViewTools.h"
#include "data/DataManager.h"
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "features/guide/GuideNode.h"
#include "features/guide/GuideWindow.h"
#include "features/hero/HeroSystemManager.h"
#include "features/ladder/SearchOpponentWindow.h"
#include "features/ladder/SeasonManager.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/scene/SceneManager.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "net/sdk/Reporting.h"
#include "tables/GuideConfigCfg.h"
#include "tables/HeroCfg.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {
namespace {

using engine::Log;
using engine::LogLevel;
namespace Guide = GameConfig::Guide;

constexpr int tutorialCompleteStep = 411;   // the step's TAId
constexpr int legendaryQuality = 5;

const GuideConfigCfg* FindStep(int id) { return AllRows<GuideConfigCfg>().Find(id); }

bool IsRecorded(int id) { return GetData<PlayerDB>().CheckConditionGuideId(id); }

bool IsAboard(int heroId) {
    const HeroData* hero = HeroSystemManager::Ins().GetHeroByCid(heroId);
    return hero && hero->GetDressedIndex() >= 0;
}

// In the lesson on the crew, the new hero replaces another one. A player who has left his first battle may have changed
// his crew before, and then the lesson would put the new hero ashore.
const GuideConfigCfg* StepAfter(const GuideConfigCfg& step) {
    const bool isNeedless =
        step.NextId == Guide::CrewGuideId && (IsAboard(Guide::ShopHeroId) || !IsAboard(Guide::HeroReplaceId));
    return FindStep(isNeedless ? Guide::AfterCrewGuideId : step.NextId);
}

void ReportTutorialComplete() {
    if (engine::DevicePreferences().GetInt(PlayerPrefsDefine::TutorialCompletion) != 0) return;
    FBSDK::LogOnce(PlayerPrefsDefine::TutorialCompletion);
    FirebaseSDK::LogTutorialComplete();
}

}   // namespace

// The battle opens the backdrop some time before it starts a chain, and may end in between.
void GuideManager::OnFrame() {
    const battle::BaseBattle* battle = battle::CurrentBattle();
    if (battle && battle->IsFinished() && (IsRunning() || GetWindow<GuideBgPresenter>())) Stop();
}

void GuideManager::ExitScene(BaseScene*) { Stop(); }

bool GuideManager::CheckSystemGuide() { return CommonConfig::Ins().isGuide; }

bool GuideManager::CheckGuideCombatComplete() { return !CheckSystemGuide() || GetData<PlayerDB>().ChallengeTimes > 1; }

// The battle pauses for a step that has started, so one without a row must not count as started.
bool GuideManager::CheckAndDoGuide(int id) {
    if (!CheckSystemGuide() || IsRecorded(id) || !FindStep(id)) return false;
    DoGuide(id);
    return true;
}

void GuideManager::DoGuide(int id) {
    if (!FindStep(id)) return;
    _chain.Renew();
    HideWindow<GuidePresenter>();
    Spawn(_chain, RunChain(id));
}

void GuideManager::OnCompleteGuide(int id) {
    if (IsRecorded(id)) return;
    GetData<PlayerDB>().AddConditionGuideId(id);
    const GuideConfigCfg* step = FindStep(id);
    if (!step) return;
    Log(LogLevel::Log, "完成引导：", id);
    Analytics::Track(TAEvents::NewplayerGuide, TAParams::NewplayerGuide{step->TAId});
    if (step->TAId == tutorialCompleteStep) ReportTutorialComplete();
    if (id == Guide::BossGuideId) battle::ResumeCombatSpeed();
    if (id == Guide::LeaderGuideEndId) ZaveDedi::UIMgr().ShowWindowWithName("HeroLeaderShow");
}

// The search waits until the first step is recorded, so a missing step is recorded here.
bool GuideManager::CheckStartGameCondition() {
    if (!CheckSystemGuide() || IsRecorded(Guide::SimStart_10001)) return false;
    if (!FindStep(Guide::SimStart_10001)) {
        Log(LogLevel::Error, "GuideConfig has no step ", Guide::SimStart_10001);
        OnCompleteGuide(Guide::SimStart_10001);
    }
    ShowWindow<SearchOpponentPresenter>(true);
    return true;
}

bool GuideManager::CheckSimGuide() {
    const BaseScene* scene = ZaveDedi::SceneMgr().CurScene();
    if (!CheckSystemGuide() || !scene || scene->Name() != CommonConfig::SceneConfig::SimSceneName) return false;
    return CheckChest() || CheckRank() || CheckSeasonRank() || CheckLeader();
}

bool GuideManager::CheckChest() {
    const int welcomeChest = DataManager::GlobalInt("R7GuideBox");
    for (const auto& [slot, chest] : TreasureChestManager::Ins().GetChests())
        if (chest.Cid == welcomeChest) return CheckAndDoGuide(Guide::ShopGuideId);
    return false;
}

bool GuideManager::CheckRank() { return std::exchange(IsRankUpgrade, false) && CheckAndDoGuide(Guide::RankGuideId); }

bool GuideManager::CheckSeasonRank() {
    SeasonManager& seasons = SeasonManager::Ins();
    return seasons.IsDuringSeason() && seasons.IsJoinSeason() && CheckAndDoGuide(Guide::SeasonGuideId);
}

bool GuideManager::CheckLeader() {
    const auto isLegendary = [](const auto& hero) { return hero->Config()->Quality == legendaryQuality; };
    const bool isDue = SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Leader) ||
                       std::ranges::any_of(HeroSystemManager::Ins().GetAllUnlockedHeros(), isLegendary);
    return isDue && CheckAndDoGuide(Guide::LeaderGuideId);
}

// Normally a later step resumes a paused battle. After a step that failed, the battle must be resumed here.
engine::Task<> GuideManager::RunChain(int id) {
    bool isScreenDim = false;
    for (const GuideConfigCfg* step = FindStep(id); step; step = StepAfter(*step)) {
        _runningStep = step->ID;
        Log(LogLevel::Log, "开始引导：", step->ID);
        const StepEnd end = co_await GuideNode::DoGuide(step, isScreenDim);
        isScreenDim = end == StepEnd::Done && step->IsMask == 1;
        if (end != StepEnd::Done) battle::ResumeCombatSpeed();
        if (end == StepEnd::Abandoned) break;
    }
    HideWindow<GuideBgPresenter>();
    _runningStep = 0;
}

void GuideManager::Stop() {
    _chain.Renew();
    _runningStep = 0;
    CurGuideId = 0;
    HideWindow<GuidePresenter>();
    HideWindow<GuideBgPresenter>();
}

}   // namespace game
