#include "features/ladder/SearchOpponentWindow.h"

#include "data/DataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Random.h"
#include "features/ladder/BattleLaunch.h"
#include "features/ladder/LadderHooks.h"
#include "features/ladder/SeaActionManager.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "net/MatchDataManager.h"
#include "ui_common/city/CombatTab.h"

namespace game {

using battle::CombatType;
using engine::Task;

namespace {

constexpr int firstBattleGuide = GameConfig::Guide::SimStart_10001, tipCount = 4;

int DrawFakeWaitMs() {
    constexpr std::string_view key = "R7MatchingFakeWaitTime";
    return 1000 * engine::SharedRandom().Range(DataManager::GlobalInt(key, 0), DataManager::GlobalInt(key, 1));
}

Task<> Wait(int ms, engine::CancelToken token) { co_await engine::Delay(ms, token); }

Task<> WaitForGuide(engine::CancelToken token) {
    co_await engine::Delay(1000, token);
    LadderHooks::Ins().DoGuide(firstBattleGuide);
    co_await engine::Until([] { return GetData<PlayerDB>().CheckConditionGuideId(firstBattleGuide); }, token);
}

}   // namespace

void SearchOpponentPresenter::Open(std::optional<bool> isGuide, std::optional<CombatType> combatType) {
    View().SetGuide(isGuide.value_or(false));
    _tokenSource = {};
    _isDeparting = false;
    SeaActionManager::Ins()->StartMatch();
    MatchDataManager::Ins().RefreshHatchMonsterType();
    const CombatType type = combatType.value_or(CombatType::Main);
    if (type == CombatType::Main) MatchDataManager::Ins().UpdateHerosAttr();
    Spawn(_openLife, RandomDelay(isGuide.value_or(false), type));
}

void SearchOpponentPresenter::OnCancelClick() {
    _tokenSource.Cancel();
    Close();
}

void SearchOpponentPresenter::OnClosed() {
    _tokenSource.Cancel();
    if (_isDeparting) return;
    engine::Log(engine::LogLevel::Log, "SearchOpponentPresenter Cancel");
    SoundManager::Ins().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    SeaActionManager::Ins()->ReturnToHarbour();
    CombatTab::Show();
}

Task<> SearchOpponentPresenter::RandomDelay(bool isGuide, CombatType combatType) {
    const engine::CancelToken token = _tokenSource;
    constexpr int guideWaitMs = 500;
    if (isGuide) co_await WaitForGuide(token);
    const int waitMs = isGuide ? guideWaitMs : DrawFakeWaitMs();
    SoundManager::Ins().PlayBgm(SoundNameDefine::MatchingMusic, true);
    Task<> both = engine::All(Wait(waitMs, token), MatchDataManager::Ins().MatchServerData(token));
    co_await both;
    if (token.IsCancelled()) co_return;

    _isDeparting = true;
    SoundManager::Ins().Play("ShipAhoy");
    SeaActionManager::Ins()->ShipMatchMove([combatType] { EnterLevelChallenge(combatType); });
    Close();
}

void SearchOpponentView::OnCreated() {
    OnClick("btn_cancel", &SearchOpponentPresenter::OnCancelClick);
    const int tip = engine::SharedRandom().Range(0, tipCount) + 1;
    Part("hint/tips").SetTitle(Text("R7_Rank_Tip" + std::to_string(tip)));
}

void SearchOpponentView::SetGuide(bool isGuide) { Content()->GetController("isGuide").SetIndex(isGuide); }

}   // namespace game
