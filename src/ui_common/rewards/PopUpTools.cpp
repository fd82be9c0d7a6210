#include "ui_common/rewards/PopUpTools.h"

#include "data/hero/HeroData.h"
#include "engine/core/Log.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardHooks.h"
#include "ui_common/rewards/RewardTools.h"

namespace game::PopUpTools {

namespace {

void ShowItem(int id, bool isFromBag) {
    const ItemsCfg* item = TableManager::Ins().GetTableData<ItemsCfg>(id);
    if (!item) return;
    const bool isChoice = item->Type == GameConfig::ResourceType::SelectDrop;
    ZaveDedi::UIMgr().ShowWindowWithName(isChoice ? "PropSelectInfo" : "ResPop", {id, isFromBag});
}

void TellAboutChest(int id) {
    const auto* chest = FindRow<RankBoxCfg>(id);
    if (chest && chest->IsOpen == 1) return SimTools::ShowStringTipHud("CHEST_OPENS_AT_ONCE");
    SimTools::ShowStringTipHud(RewardHooks::Ins().IsTreasureChestFull() ? "R7RankBoxTip6" : "R7RankBoxTip12");
}

}   // namespace

void ShowPopUp(int fromId, bool isFromBag) {
    switch (RewardTools::GetRewardTypeById(fromId)) {
        case RewardType::Item:
            return ShowItem(fromId, isFromBag);
        case RewardType::Hero: {
            constexpr int byTableId = 0;
            const bool isCaptain = GetRow<HeroCfg>(fromId).CampType == int(EFilterType::Captain);
            ZaveDedi::UIMgr().ShowWindowWithName(isCaptain ? "Captain" : "HeroInfo", {byTableId, fromId});
            return;
        }
        case RewardType::TreasureChest:
            return TellAboutChest(fromId);
        case RewardType::UnDefined:
            return engine::Log(engine::LogLevel::Error, "没有该类型的弹窗");
    }
}

}   // namespace game::PopUpTools
