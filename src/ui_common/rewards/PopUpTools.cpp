#include "ui_common/rewards/PopUpTools.h"

#include "data/items/SimDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/ItemsCfg.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/items/ResLackPopWindow.h"
#include "ui_common/rewards/RewardHooks.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/SimTools.h"

#include <algorithm>

namespace game::PopUpTools {

namespace {

struct State {
    bool isResPopOpen = false;
    engine::OrderedMap<int, std::function<engine::Task<>()>> skipTypes;
};
engine::PerRun<State> state;

// What stays when everything else is closed.
constexpr std::string_view mainMenu[] = {"CityPresenter",         "GMPresenter",      "RewardAnimPresenter",
                                         "TipHudPresenter",       "MainTagPresenter", "MainLevelPresenter",
                                         "TreasureChestPresenter"};

void ShowItem(int id, bool isFromBag) {
    const ItemsCfg* item = TableManager::Ins().GetTableData<ItemsCfg>(id);
    if (!item) return;
    const bool isChoice = item->Type == GameConfig::ResourceType::SelectDrop;
    ZaveDedi::UIMgr().ShowWindowWithName(isChoice ? "PropSelectInfo" : "ResPop", {id, isFromBag});
}

void TellAboutChest() {
    const auto& isFull = RewardHooks::Ins().IsTreasureChestFull;
    SimTools::ShowStringTipHud(isFull && isFull() ? "R7RankBoxTip6" : "R7RankBoxTip12");
}

// How many are missing, if there is a way to get them.
int Lacking(int itemId, int needNum) {
    const ItemsCfg* item = TableManager::Ins().GetTableData<ItemsCfg>(itemId);
    return item && !item->Obtain.empty() ? std::max(0, needNum - SimDataManager::Ins().GetResItemNum(itemId)) : 0;
}

}   // namespace

void ShowPopUp(int fromId, bool isFromBag) {
    switch (RewardTools::GetRewardTypeById(fromId)) {
        case RewardType::Item:
            return ShowItem(fromId, isFromBag);
        case RewardType::Hero: {
            constexpr int byTableId = 0;
            ZaveDedi::UIMgr().ShowWindowWithName("HeroInfo", {byTableId, fromId});
            return;
        }
        case RewardType::TreasureChest:
            return TellAboutChest();
        case RewardType::UnDefined:
            return engine::Log(engine::LogLevel::Error, "没有该类型的弹窗");
    }
}

bool CheckResLackPop(int itemId, int needNum) {
    const int missing = Lacking(itemId, needNum);
    if (missing < 1) return false;
    state->isResPopOpen = true;
    const std::function<void()> onClose = [] { state->isResPopOpen = false; };
    ZaveDedi::UIMgr().ShowWindow<ResLackPopPresenter>({itemId, missing, onClose});
    return true;
}

bool CheckResLackPop(const RewardMap& needDic) {
    for (const auto& [id, needed] : needDic) {
        const int missing = Lacking(id, needed);
        if (missing < 1) continue;
        ZaveDedi::UIMgr().ShowWindow<ResLackPopPresenter>({id, missing});
        return true;
    }
    return false;
}

bool IsResPopOpen() { return state->isResPopOpen; }

void RegisterSkipType(int type, std::function<engine::Task<>()> go) { state->skipTypes.Set(type, std::move(go)); }

engine::Task<> OnSkipType(int type) {
    if (const auto* go = state->skipTypes.Find(type)) co_await (*go)();
}

void BackToMainView() {
    UIManager& windows = ZaveDedi::UIMgr();
    if (auto* bar = windows.GetWindow<MainTagPresenter>()) bar->BottomTagChange(EMainBtnTag::Combat, true);
    std::vector<BasePersenter*> open = windows.GetOpenWindows();
    for (auto window = open.rbegin(); window != open.rend(); ++window) {
        const std::string name = engine::NameOf(typeid(**window));
        if (std::ranges::find(mainMenu, name) == std::end(mainMenu)) windows.HideWindow(typeid(**window));
    }
}

}   // namespace game::PopUpTools
