#include "app/Launcher.h"

#include "app/LoadingWinTool.h"
#include "app/MainScene.h"
#include "app/SaveNotices.h"
#include "data/save/LocalDataManager.h"
#include "data/save/SaveParams.h"
#include "data/save/ServerDataManager.h"
#include "data/save/ServerErrorCode.h"
#include "engine/app/App.h"
#include "engine/app/Device.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneLoad.h"
#include "features/system/VersionUpdateWindow.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/language/LanguageManager.h"
#include "framework/log/ExceptionCatcher.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/scene/SceneManager.h"
#include "framework/settings/BuildSettings.h"
#include "framework/settings/GameSettings.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/UIManager.h"
#include "framework/version/VersionManager.h"
#include "framework/window/NetworkPromptWindow.h"
#include "net/ChessService.h"
#include "net/CombatMatchService.h"
#include "net/FeedbackService.h"
#include "net/GiftCodeService.h"
#include "net/HotFixManager.h"
#include "net/MailService.h"
#include "net/ServiceConstant.h"
#include "net/ServiceErrors.h"
#include "net/ServiceManager.h"
#include "net/VersionUpdateService.h"
#include "net/sdk/SDKHandler.h"
#include "net/sdk/SDKUtils.h"
#include "net/sdk/TASDK.h"
#include "net/sdk/ZKGSDK.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"

namespace game {

using engine::Log;
using engine::LogLevel;
using engine::Task;

namespace {

std::optional<std::string> ReadHotFix(const std::string& file) {
    try {
        return HotFixManager::ReadCsv(file);
    } catch (const std::exception&) {
        return std::nullopt;   // the built-in table serves
    }
}

}   // namespace

void Launcher::OnCreated() {
    engine::Scene::Keep(&Object());
    try {
        InitConfig();
    } catch (...) {   // the build's settings or content are wrong; half configured, the game could harm the saved data
        engine::LogCurrentError("configuring the game");
        return engine::App::Quit(1);
    }
    StartServer();
    SDKHandler::Ins();   // counts the time from here on
    LoadingWinTool::SetPanel(engine::Scene::Create("Loading").Add<engine::UiPanel>());
}

// The keys are chosen here, before a table or the player's data is touched.
void Launcher::InitConfig() {
    const GameSettings& settings = GameSettings::Ins();
    engine::App::SetTargetFps(settings.TargetFPS);
    Debugger::SetEnabledKey(settings.LogKey);
    CommonConfig& config = CommonConfig::Ins();
    if (settings.IsUseInitLanguage) config.InitLanguage = int(settings.Language);
    config.isGuide = settings.IsOpenGuide && config.HasIntroductions;
    config.GMOrderEnable = settings.IsOpenGM;
    if (settings.IsCatchException && settings.IsOpenGM) ExceptionCatcher::Initialize();

    ServiceConstant::SetEnvironment(settings.APIEnvironment);
    const BuildSettings build = BuildSettings::OfThisBuild();
    _tables.emplace(FilesBelow(build.ContentFolder()), ReadHotFix,
                    CryptoUtility(ServiceConstant::DataKey, build.Get("R7_TABLE_START")));

    ZaveDedi::SetDataVer(settings.DataVer);
    SaveParams& save = SaveParams::Ins();
    save.DataFolder = engine::Device::DataFolder();
    save.DataKey = ServiceConstant::DataKey();
    save.AppVer = settings.AppVer;
    save.Preferences = &engine::DevicePreferences();
    save.ExitApp = ZaveDedi::ExitApp;
}

// Returns false when the built-in server can't open its folder.
bool Launcher::StartServer() {
    try {
        if (!_server) _server.emplace();
    } catch (const std::exception& error) {
        Log(LogLevel::Error, "the built-in server can't start: ", error.what());
        return false;
    }
    SaveParams::Ins().Host = ServiceConstant::Host();
    SaveParams::Ins().HostSecret = _server->Secret();
    return true;
}

void Launcher::OnFirst() {
    LoadingWinTool::SetProgress(55);
    CreateModules();
    Spawn(*this, StartUp());
}

// The player's data is updated before everything else.
void Launcher::CreateModules() {
    engine::Host& host = engine::Host::Ins();
    host.Create<LocalDataManager>();
    host.Create<ServerDataManager>();
    host.Create<ServiceManager>();
    ZaveDedi::CreateModules();
    CreateServices();
}

void Launcher::CreateServices() {
    ServiceManager& services = ServiceManager::Ins();
    services.CreateService<VersionUpdateService>();
    services.CreateService<MailService>();
    services.CreateService<CombatMatchService>();
    services.CreateService<FeedbackService>();
    services.CreateService<ChessService>();
    services.CreateService<GiftCodeService>();
}

Task<> Launcher::StartUp() {
    LoadingWinTool::ChangeView();
    const bool isAlone = co_await ClaimDevice();
    if (!isAlone) co_return engine::App::Quit(1);
    const bool isCurrent = co_await VersionManager::CheckVersion();
    if (!isCurrent) co_return co_await ShowUpdateDialog();
    Log(LogLevel::Log, "start-up: the version is right");
    co_await LogIn();
    Log(LogLevel::Log, "start-up: logged in");
    co_await UpdateSysInitConfig();
    Log(LogLevel::Log, "start-up: configuration asked for");
    co_await CheckNeedUpdate();
    if (engine::App::IsQuitting()) co_return;
    TASDK::Ins().EanbleUpload = !HotFixManager::IsLimitNet();
    const bool isDataReady = co_await CheckLoadDBAsync();
    if (!isDataReady) co_return;
    Log(LogLevel::Log, "start-up: the player's data is ready");
    co_await LoadSceneAsync();
    Spawn(*this, SaveNotices::Watch());
    Log(LogLevel::Log, "start-up: off to the city");
}

// Returns false when another copy of the game runs as this player.
Task<bool> Launcher::ClaimDevice() {
    using engine::FolderLock;
    const std::filesystem::path folder = engine::Device::DataFolder();
    while (_running.emplace(folder, FolderLock::Wait::No).GetState() == FolderLock::State::Failed) {
        Log(LogLevel::Error, "the player's data can't be opened: its folder can't be created or locked");
        co_await SaveNotices::AskToFixFolder(folder);
    }
    if (_running->GetState() == FolderLock::State::HeldByAnother) {
        Log(LogLevel::Warning, "the game is already running");
        co_await SaveNotices::TellAlreadyRunning();
        co_return false;
    }
    while (!_server) {
        co_await SaveNotices::AskToFixFolder(engine::Device::SharedFolder());
        StartServer();
    }
    co_return true;
}

// This version is not played any more.
Task<> Launcher::ShowUpdateDialog() {
    Log(LogLevel::Warning, "start-up: there is another version of the game");
    const LanguageManager& texts = LanguageManager::Ins();
    const ConfirmDialog notice{
        .Title = texts.GetString("Notice_tips"), .Desc = texts.GetString("STARTUP_NEW_VERSION"), .OnlyConfirm = true};
    co_await ConfirmDialogTool::ShowConfirmDialog(notice);
    SDKUtils::OpenStorePage();
    engine::App::Quit();
}

// Failures are shown, and tried again when the player wants it.
Task<> Launcher::LogIn() {
    SDKHandler& sdk = SDKHandler::Ins();
    co_await sdk.InitZKSDK();
    ZaveDedi::SetUID(sdk.UID());
    const engine::Completion<std::string> deviceId;
    ZKGSDK::Ins().GetDeviceId([answer = deviceId](std::string id) mutable { answer.Resolve(std::move(id)); });
    ZaveDedi::SetDevID(co_await deviceId);
    if (ServiceConstant::CurrentEnvironment() == APIEnvironment::QA) CheckGMUserid();
}

// A tester may play under another id, which must be known before any player data is opened.
void Launcher::CheckGMUserid() {
    const engine::Preferences& preferences = engine::DevicePreferences();
    const std::string user = preferences.GetText(PlayerPrefsDefine::GM_TEST_USERID);
    if (user.empty()) return;
    ZaveDedi::SetUID(user);
    ZaveDedi::SetDevID(preferences.GetText(PlayerPrefsDefine::GM_TEST_DEVID, ZaveDedi::DevID()));
}

// Without an answer the game continues with its current settings.
Task<> Launcher::UpdateSysInitConfig() {
    try {
        co_await HotFixManager::UpdateSysInitConfigAndHotFix();
    } catch (const ServerException& error) {
        Log(LogLevel::Warning, "SysInit request failed");
    }
    // The loading screen has read its texts before the table pack came or went.
    _tables->Reload();
    LanguageManager::Ins().Reload();
}

Task<> Launcher::CheckNeedUpdate() {
    if (!HotFixManager::IsNeedUpdate()) co_return;
    co_await ShowWindowAsync<VersionUpdatePresenter>();
}

Task<> Launcher::OpenStore() {
    LocalDataManager& local = LocalDataManager::Ins();
    while (!local.InitDB()) co_await SaveNotices::AskToFixFolder(SaveParams::Ins().DataFolder);
    local.SetAppVer(GameSettings::Ins().AppVer);
}

// Returns false if the player's data can't be loaded.
Task<bool> Launcher::CheckLoadDBAsync() {
    LocalDataManager& local = LocalDataManager::Ins();
    ServerDataManager& server = ServerDataManager::Ins();
    co_await OpenStore();
    const bool isReloadWanted =
        engine::DevicePreferences().GetText(PlayerPrefsDefine::GAME_SETTING_LOAD_SERVER) == "true" ||
        HotFixManager::GetUserDataStatus() == UserDataStatus::Reload;
    if (!local.CheckDBExists() || isReloadWanted) {
        const bool isLoaded = co_await LoadFromServer();
        if (!isLoaded) co_return false;
    } else {
        if (!local.UnreadableTables().empty()) co_await server.LoadUnreadable();
        if (local.CheckSaving()) server.SaveAllToServer();
    }
    local.SetEnabled(true);
    co_return true;
}

Task<bool> Launcher::LoadFromServer() {
    for (int failures = 0;;) {
        const ServerDataManager::LoadResult result = co_await ServerDataManager::Ins().LoadData();
        if (result.Ok) co_return true;
        Log(LogLevel::Warning, "ErrCode:", result.Code, " LoadData from server");
        if (result.IsDeviceFailure) {
            co_await SaveNotices::AskToFixFolder(SaveParams::Ins().DataFolder);
        } else if (result.Code == int(EServerErrorCode::Success)) {
            co_await SaveNotices::AskToRetryServerCopy();
        } else if (++failures < MaxRetry) {
            co_await NetworkPromptWinPresenter::Ask();
        } else {
            break;
        }
    }
    Log(LogLevel::Error, "重试次数过多，停止重试");
    co_return false;
}

Task<> Launcher::LoadSceneAsync() {
    TimeManager::SetSeconds(co_await ServerDataManager::Ins().GetServerTime());
    auto& managers = Object().Add<GameModuleManager>();
    managers.Init();
    managers.StartGame();
    ZaveDedi::SceneMgr().LoadScene<MainScene>();
}

// The player may not come back: what he has done is written now.
void Launcher::OnFocus(bool hasFocus) {
    if (auto* local = engine::Host::Ins().Get<LocalDataManager>(); local && !hasFocus) local->CheckSave();
}

void Launcher::RestartGame() {
    engine::Host::Ins().Stop();
    engine::LoadScene("Scenes/Main");
}

}   // namespace game
