/*
 * Works out how much of an item is missing and, if any is, opens the window that tells the player.
 * It also keeps the jumps to item sources: each is stored under a number, and OnSkipType runs the
 * one stored there. The open flag and the jumps share one per-run state.
 */
#include "ui_common/items/ResLack.h"

#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"
#include "framework/ZaveDedi.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/ItemsCfg.h"
#include "ui_common/items/ResLackPopWindow.h"

#include <algorithm>

namespace game::PopUpTools {

namespace {

struct State {
    bool isResPopOpen = false;
    engine::OrderedMap<int, std::function<engine::Task<>()>> skipTypes;
};
engine::PerRun<State> state;

// How many are missing, if there is a way to get them.
int Lacking(int itemId, int needNum) {
    const ItemsCfg* item = TableManager::Ins().GetTableData<ItemsCfg>(itemId);
    // With 50 needed and 30 held this gives 20; with 80 held, max(0, -30) gives 0. An unknown item
    // or one without sources gives 0 too, so callers open no window for it.
    return item && !item->Obtain.empty() ? std::max(0, needNum - SimDataManager::Ins().GetResItemNum(itemId)) : 0;
}

}   // namespace

bool CheckResLackPop(int itemId, int needNum) {
    const int missing = Lacking(itemId, needNum);
    if (missing < 1) return false;
    state->isResPopOpen = true;
    const engine::Callback<void()> onClose = [] { state->isResPopOpen = false; };
    ShowWindow<ResLackPopPresenter>(itemId, missing, onClose);
    return true;
}

bool CheckResLackPop(const RewardMap& needDic) {
    for (const auto& [id, needed] : needDic) {
        const int missing = Lacking(id, needed);
        if (missing < 1) continue;
        ShowWindow<ResLackPopPresenter>(id, missing);
        return true;
    }
    return false;
}

void RegisterSkipType(int type, std::function<engine::Task<>()> go) { state->skipTypes.Set(type, std::move(go)); }

engine::Task<> OnSkipType(int type) {
    // A number without a registered jump is no error: the task just ends.
    if (const auto* go = state->skipTypes.Find(type)) co_await (*go)();
}

bool IsResPopOpen() { return state->isResPopOpen; }

}   // namespace game::PopUpTools
