#include "features/activity/Festival.h"

#include "app/MainScene.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/scene/SceneManager.h"
#include "framework/time/TimeManager.h"

using namespace game;
using namespace std::chrono_literals;

void Festival::Start(int64_t moment) {
    game.reset();
    game.emplace(device.Path());
    engine::DevicePreferences().Set(PlayerPrefsDefine::IsLocalTime, 1);
    engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 1);
    engine::Clock::SetDeviceNow(moment);
    game->EnterCity();
    if (GetData<PlayerDB>().MaxCupNum > 0) return;
    GetData<PlayerDB>().MaxCupNum = GetData<PlayerDB>().CupNum = 200;
    OperationActivityManager::Ins().UpdateAllOperationActivites();
}

void Festival::SetNow(int64_t moment) {
    engine::Clock::SetDeviceNow(moment);
    TimeManager::SetSeconds(moment);
}

void Festival::ComeBackAt(int64_t moment) {
    SetNow(moment);
    ZaveDedi::SceneMgr().LoadScene<MainScene>();
    game->Step(0.1s);
    game->EnterCity();
}

void Festival::UseTables(std::initializer_list<std::pair<const std::string, std::string>> texts) {
    tables.emplace(texts);
}

int Festival::Count(int item) { return SimDataManager::Ins().GetResItemNum(item); }

void Festival::Give(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count, {}); }

bool Festival::IsOpen(std::string_view window) { return ZaveDedi::UIMgr().GetWindowWithName(window) != nullptr; }

bool Festival::HasDot(const std::string& path, const char* controller) {
    const size_t slash = path.find('/');
    const BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(path.substr(0, slash));
    return window->View().Part<engine::UiComponent>(path.substr(slash + 1)).GetController(controller).Index() == 1;
}

void Festival::TapSettled(const std::string& path) {
    game->Step(0.5s);
    game->Tap(path);
    game->Step(0.1s);
}

void Festival::CloseRewards() {
    game->WaitUntil([] { return IsOpen("RewardPop"); }, "the rewards");
    ZaveDedi::UIMgr().GetWindowWithName("RewardPop")->Close();
    game->Step(0.1s);
}
