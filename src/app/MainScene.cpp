#include "app/MainScene.h"

#include "app/LoadingWinTool.h"
#include "data/player/SettingData.h"
#include "data/save/ServerDataManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/package/UiPackage.h"
#include "features/chess/ChessManager.h"
#include "features/gm/GMWindow.h"
#include "features/guide/GuideManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/screen/HeroV2Window.h"
#include "features/level/challenge/ChallengeTagWindow.h"
#include "features/progress/tech/TechnologyWindow.h"
#include "features/pvp/PvPWindow.h"
#include "framework/ZaveDedi.h"
#include "framework/asset/SimCacheManager.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/language/LanguageManager.h"
#include "framework/manager/MainGameManager.h"
#include "framework/scene/SceneManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/ui/UIManager.h"
#include "framework/window/SwitchSceneWindow.h"
#include "net/HotFixManager.h"
#include "net/sdk/ReplenishmentHandler.h"
#include "net/sdk/ZKGSDK.h"
#include "ui_common/city/CombatTab.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/popups/FuncPushManager.h"

namespace game {

using engine::Task;

namespace {

// Packages whose parts other windows use by their address.
constexpr const char* sharedPackages[] = {"Common", "CityWin", "DivineTreeWin", "XCommon"};

// Reopens the window from which the player went to battle.
void Reopen(OpenSimState state) {
    switch (state) {
        case OpenSimState::AutoChess:
            ChessManager::Ins().EnterChess();
            break;
        case OpenSimState::TechWin:
            ShowWindow<TechnologyPresenter>();
            break;
        case OpenSimState::DailyChallenge:
            ShowWindow<ChallengeTagPresenter>(ChallengeView::FightDay);
            break;
        case OpenSimState::PastWars:
            ShowWindow<ChallengeTagPresenter>(ChallengeView::PastWars);
            break;
        case OpenSimState::VirusHome:
            ShowWindow<ChallengeTagPresenter>(ChallengeView::VirusHome);
            break;
        case OpenSimState::Hero:
            ShowWindow<HeroV2Presenter>();
            break;
        case OpenSimState::PVP:
            ShowWindow<PvPPresenter>();
            break;
        default:
            break;
    }
}

}   // namespace

void MainScene::ConfigScene() {
    _name = CommonConfig::SceneConfig::SimSceneName;
    _path = "Scenes/Main";
    _sType = SceneType::SimScene;
}

// The loading screen covers the first entry of a run.
Task<> MainScene::ShowTypeLoading(std::string preSceneName) {
    co_await engine::NextFrame();
    _hasCurtain = !preSceneName.empty();
    if (!_hasCurtain) co_return;
    ShowWindow<SwitchScenePresenter>();
    SoundManager::Ins().PlayEft(SoundNameDefine::Loading);
    constexpr double closingMs = 200;
    co_await engine::DelayReal(closingMs);
}

void MainScene::CloseTypeLoading() {
    if (auto* curtain = GetWindow<SwitchScenePresenter>(); curtain && _hasCurtain) curtain->OpenTween();
}

// Paid but undelivered orders are delivered as soon as the game is ready for them.
void MainScene::OnEnter() {
    if (ZaveDedi::SceneMgr().HasEnteredSim()) return;
    ZKGSDK::Ins().SetReplenishmentOrderCallback(ReplenishmentHandler::Invoke);
    ZKGSDK::Ins().ReplenishmentOrder();
}

Task<> MainScene::OnLoading() {
    auto& managers = engine::Scene::Create("MainGameManager").Add<MainGameManager>();
    managers.Init();
    managers.StartGame();
    for (const char* package : sharedPackages) engine::UiPackage::Load(package);
    LoadingWinTool::SetProgress(70);
    const bool isWelcome = co_await CheckAccount();
    if (!isWelcome) co_return;
    LoadingWinTool::SetProgress(80);
    SoundManager::Ins().PlayBgm(SoundNameDefine::BackgroundMusic, true);
    co_await InitSimUI();
    LoadingWinTool::SetProgress(100);
    EnterTime = engine::Clock::DeviceNow();
    ServerDataManager::Ins().Start();
}

void MainScene::OnLoadComplete() {
    _progress = 1;
    auto& isFirst = GetData<SettingData>().IsFirst;
    if (isFirst == 1) isFirst = 0;
    ServerDataManager::Ins().DisableSaveServerFlag();
}

void MainScene::OnExit() { SimCacheManager::Ins().ClearAssetCache(); }

void MainScene::ClearPotatoStoryRole() {
    HeroSystemManager& roster = HeroSystemManager::Ins();
    for (const auto& hero : roster.GetAllUnlockedHeros())
        if (hero->Cid == GameConfig::PotatoStory::PotatoHeroCID) roster.RemoveHero(hero->Uid);
}

// Checks the account's status with the server. Returns false if the player may not continue.
Task<bool> MainScene::CheckAccount() {
    const UserDataStatus status = HotFixManager::GetUserDataStatus();
    const bool isLocked = status == UserDataStatus::Lock;
    if (!isLocked && status != UserDataStatus::Ban && status != UserDataStatus::LimitNet) co_return true;
    const LanguageManager& texts = LanguageManager::Ins();
    const ConfirmDialog notice{.Title = texts.GetString(isLocked ? "Abnormal_Account_01" : "Abnormal_Account_03"),
                               .Desc = texts.GetString(isLocked ? "Abnormal_Account_02" : "Abnormal_Account_04"),
                               .OnlyConfirm = true};
    co_await ConfirmDialogTool::ShowConfirmDialog(notice);
    co_return status == UserDataStatus::LimitNet;
}

// Due pop-ups cancel the return to the previous screen. A jump chosen on the defeat screen waits for their end instead,
// since lost trophies always bring one. The tutorial cancels both.
Task<> MainScene::InitSimUI() {
    if (GuideManager::Ins().CheckStartGameCondition()) co_return;
    CombatTab::Show(_args);
    if (CommonConfig::Ins().GMOrderEnable) ShowWindow<GMPresenter>();
    const OpenSimState last = std::exchange(CommonConfig::Ins().OpenSimState, OpenSimState::Default);
    const bool wasAskedFor = last == OpenSimState::Hero || last == OpenSimState::TechWin;
    FuncPushManager& popUps = FuncPushManager::Ins();
    const bool hasPopUps = popUps.GetNeedPopViewCount() > 0;
    popUps.PopViews([last, isKept = hasPopUps && wasAskedFor] {
        if (isKept) Reopen(last);
    });
    constexpr double settlingMs = 100;
    co_await engine::Delay(settlingMs);
    if (!hasPopUps && !GuideManager::Ins().IsRunning()) Reopen(last);
}

}   // namespace game
