#include "data/player/PlayerExp.h"

#include "data/DataManager.h"
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/items/ItemEffects.h"
#include "data/items/ItemsData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/scene/SceneLoad.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/table/TableManager.h"
#include "tables/PlayerExpCfg.h"

namespace game {

int PlayerExp::ItemId() { return DataManager::GlobalInt("PlayerExp"); }

int PlayerExp::AddExp(int value, std::string_view reason, engine::Vector2 uiPos, bool isFly, bool isUpSpring) {
    ItemsData& items = GetData<ItemsData>();
    const int item = ItemId();
    const int count = items.AddItem(item, value, reason);
    if (engine::ActiveScene() != CommonConfig::SceneConfig::SimSceneName) return count;

    TurnIntoLevels(item, reason, true);
    const auto tell = [] { ZaveDedi::EventMgr().Send(EventConfig::EXPChange); };
    if (isFly) {
        ItemEffects::Ins().Fly(
            {.StartPos = uiPos, .Id = item, .Num = value, .IsScale = true, .IsUpSpring = isUpSpring, .callback = tell});
    } else {
        tell();
    }
    return items.GetNumById(item);
}

bool PlayerExp::CheckPlayerLvUpgrade() {
    return TurnIntoLevels(GameConfig::ItemId::Exp, TAEvents::NewResChangeReason::PlayerExpChange, false);
}

bool PlayerExp::TurnIntoLevels(int item, std::string_view reason, bool isShown) {
    ItemsData& items = GetData<ItemsData>();
    auto& level = GetData<PlayerDB>().Lv;
    const int before = level;
    const auto rows = TableManager::Ins().GetTable<PlayerExpCfg>();
    // A row that costs nothing would loop forever.
    for (const auto* row = rows.Find(level); row && row->Exp > 0 && items.GetNumById(item) >= row->Exp;
         row = rows.Find(level)) {
        items.SubItem(item, row->Exp, reason);
        ++level;
    }
    if (level == before) return false;
    OnUpgrade();
    ItemEffects::Ins().PayLevels(before, level, isShown);
    return true;
}

void PlayerExp::OnUpgrade() {
    engine::IntBus& events = ZaveDedi::EventMgr();
    events.Send(EventConfig::CityLvUp);
    Analytics::Flush();
    events.Send(EventConfig::Upgrade);
    events.Send(EventConfig::OnProsperityUpgrade);
    events.Send(EventConfig::OnTaskRedPointEvent);
}

}   // namespace game
