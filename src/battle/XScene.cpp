/*
 * Takes a fight from the scene switch to the scene's exit. OnLoading runs LoadBattle, which
 * creates the game manager, opens the windows, creates the battle from the scene's arguments,
 * loads it and enters it; OnLoadComplete then installs the close handler and starts the launcher.
 * An exception on the way sets _hasFailed, which later stops OnLoadComplete early and keeps the
 * curtain shut while the player is sent back to the city. ServerDataManager is stopped for the
 * load and started again after a failure or in OnExit.
 */
#include "battle/XScene.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/XCommonTools.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/DynamicResolution.h"
#include "battle/effect/EffectPreload.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/WindowsByName.h"
#include "battle/flow/XGameLauncher.h"
#include "battle/view/XEmojiWindow.h"
#include "battle/view/XMainWindow.h"
#include "data/blocks/LevelData.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "engine/app/App.h"
#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/sound/SoundManager.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "framework/window/SwitchSceneWindow.h"
#include "net/MatchDataManager.h"
#include "tables/XLevelCfg.h"
#include "ui_common/rewards/RewardAnimWindow.h"

#include <algorithm>

namespace game::battle {
namespace {

using engine::Task;

constexpr int firstGuideId = GameConfig::Guide::Guide100;
constexpr double firstGuideDelayMs = 7000;

// The guide state is asked again after the wait because it may have changed in those seven
// seconds. The backdrop is hidden only if the guide fight is still incomplete and CheckAndDoGuide
// returns false; if that guide does start, the backdrop stays.
Task<> RunGuide() {
    const BattleHooks& guide = BattleHooks::Ins();
    if (!guide.CheckGuideCombatComplete()) ShowWindowNamed("GuideBg");
    co_await engine::Delay(firstGuideDelayMs, TokenOf(CancelTokenType::Entity));
    if (!guide.CheckGuideCombatComplete() && !guide.CheckAndDoGuide(firstGuideId)) HideWindowIfOpen("GuideBg");
}

// LoadBattle calls this before CreateBattle, so the context has its display by the time the battle
// is created. The one XMainPresenter fills both parts of SetDisplay.
void OpenWindows(BattleContext& context) {
    for (const char* package : {"Common", "XCommon"}) engine::UiPackage::Load(package);
    Spawn(context, RunGuide());
    XMainPresenter& hud = ShowWindow<XMainPresenter>();
    ShowWindow<XEmojiPresenter>();
    ShowWindow<RewardAnimPresenter>();
    context.SetDisplay(hud, hud);
}

// The tutorial and its stories lie above all questions of the battle.
bool IsCovered() {
    engine::UiRoot& root = engine::UiRoot::Get();
    const engine::UiObject* top = root.HitTest({root.Width() / 2, root.Height() / 2});
    // The centre of the screen serves as the probe. Something covers the battle only if the object
    // hit there lies inside an open window on a layer above TagWin; if nothing is hit, the answer
    // is false.
    return top && std::ranges::any_of(ZaveDedi::UIMgr().GetOpenWindows(), [top](const BasePersenter* window) {
               return window->View().Layer() > UILayer::TagWin && top->IsInside(window->View());
           });
}

// Whoever closes the program's window in a fight is asked whether he gives up. The second time, it closes.
bool MayClose() {
    auto* hud = GetWindow<XMainPresenter>();
    // AskSurrender returning true keeps the window open. Without a battle window, or with a
    // covering one, it isn't asked at all and the program may close.
    return !hud || IsCovered() || !hud->AskSurrender();
}

}   // namespace

void XScene::ConfigScene() {
    _name = CommonConfig::SceneConfig::CombatSceneName;
    _path = "Scenes/XGame";
    _sType = SceneType::XGame;
}

Task<> XScene::ShowTypeLoading(std::string preSceneName) {
    co_await engine::NextFrame();
    // An empty name or "ClearScene" means no curtain, and the flag makes CloseTypeLoading skip the
    // opening tween later.
    _hasCurtain = !preSceneName.empty() && preSceneName != "ClearScene";
    if (!_hasCurtain) co_return;
    ZaveDedi::UIMgr().ShowWindow<SwitchScenePresenter>();
    SoundManager::Ins().PlayEft(SoundNameDefine::Loading);
    constexpr double closingMs = 200;
    co_await engine::DelayReal(closingMs);
}

void XScene::OnEnter() {
    engine::Preferences& preferences = engine::DevicePreferences();
    preferences.Set(PlayerPrefsDefine::FightNum, preferences.GetInt(PlayerPrefsDefine::FightNum) + 1);
    preferences.Set(PlayerPrefsDefine::SimSceneTime, 0);
    SoundManager::Ins().PlayBgm(SoundNameDefine::BattleBackgroundMusic, true);
}

Task<> XScene::OnLoading() {
    ServerDataManager::Ins().Stop();
    try {
        co_await LoadBattle();
    } catch (const std::exception& error) {
        engine::Log(engine::LogLevel::Error, "The battle could not be loaded: ", error.what());
        _hasFailed = true;
    }
    // The catch block only records the failure; the clean-up happens here. Saving has to be
    // started again before the return to the city, as it was stopped at the top.
    if (!_hasFailed) co_return;
    GameManager::OnDispose();
    MatchDataManager::Ins().Clear();
    ServerDataManager::Ins().Start();
    BattleHooks::Ins().BackToCity({});
}

// After a failure the curtain stays closed until the city's takes over.
void XScene::CloseTypeLoading() {
    auto* curtain = ZaveDedi::UIMgr().GetWindow<SwitchScenePresenter>();
    if (curtain && _hasCurtain && !_hasFailed) curtain->OpenTween();
}

void XScene::OnLoadComplete() {
    _progress = 1;
    // The progress reaches 1 even after a failure, but the close handler, the camera and the
    // launcher are left alone, since there is no battle to start.
    if (_hasFailed) return;
    engine::App::SetCloseHandler(MayClose);
    if (engine::Camera* camera = MainCamera()) camera->Size = XGameConfig::CombatCamera::OrthographicSize;
    XCommonTools::UpdateScreenWorldSize();
    CommonConfig::Ins().OpenSimState =
        GetCombatType() == CombatType::AutoChess ? OpenSimState::AutoChess : OpenSimState::Default;
    engine::Scene::Find("XGameLauncher")->Get<XGameLauncher>()->StartBattle();
    GameManager::Ins()->GetBattleManager().OnLoadComplete();
    namespace Story = EventConfig::StoryTriggerEvent;
    ZaveDedi::StrEventMgr().Notify(Story::StoryTrigger, {Story::BATTLELVBEGIN, int(GetData<LevelData>().CurrentLevel)});
}

void XScene::OnExit() {
    engine::App::SetCloseHandler({});
    DynamicResolutionGL::Scale().Disable();
    // Normally this has been done. If not, saving would stay off.
    if (GameManager* game = GameManager::Ins()) game->ExitBattle();
    ServerDataManager::Ins().Start();
}

CombatType XScene::GetCombatType() const { return engine::Arg<CombatType>(_args, 0, CombatType::Main); }

Task<> XScene::LoadBattle() {
    SoundManager::Ins().PreLoadCombatSound();
    const CombatType type = GetCombatType();
    // The order counts: OpenWindows needs the manager's context, and CreateBattle comes after the
    // display is set.
    GameManager& game = GameManager::CreateGameManager(type);
    OpenWindows(game.GetBattleManager());
    game.CreateBattle(_args);
    // The lines below dereference the battle. The exception ends in OnLoading's catch block, so a
    // scene opened without arguments leads back to the city.
    if (!GameManager::Battle()) throw std::runtime_error("the scene has no arguments");

    AssetCacheManager::Ins()->Init();
    if (type == CombatType::Main) PreLoadEffectAsset(GetRow<XLevelCfg>(GameManager::Battle()->MainLevelId));
    BattleHooks::Ins().CalAllHeroSkillListAttr();
    co_await game.LoadBattle();
    game.EnterBattle();

    if (CommonConfig::Ins().GMOrderEnable) ShowWindowNamed("GM");
    if (type == CombatType::Main && BattleHooks::Ins().CheckGuideCombatComplete()) ShowWindowNamed("Match");
}

}   // namespace game::battle
