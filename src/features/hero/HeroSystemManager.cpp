#include "features/hero/HeroSystemManager.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/hero/HeroSystemData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/table/TableManager.h"
#include "net/sdk/TASDK.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HeroCfg.h"

#include <algorithm>

namespace game {

namespace {

template <class Test>
const HeroCfg* FindRow(Test test) {
    for (const HeroCfg& hero : TableManager::Ins().GetTable<HeroCfg>())
        if (test(hero)) return &hero;
    return nullptr;
}

}   // namespace

HeroData& HeroSystemManager::CreateHero(int cid, bool isInit) {
    const auto* row = TableManager::Ins().GetTableData<HeroCfg>(cid);
    const auto hero = std::make_shared<HeroData>();
    hero->Uid = engine::NewGuid();
    hero->Cid = cid;
    hero->Lv = row ? std::max(1, row->HeroLevel) : 1;
    GetData<HeroSystemData>().AllHeros.Edit().Set(hero->Uid, hero);
    PlayerManager::Ins().UpdateAvatorUnlockState();
    if (!isInit) ZaveDedi::EventMgr().Send(EventConfig::OnHeroUnlock, HeroUnLockEventMessage{cid});
    TASDK::Ins().Track(TAEvents::HeroGet, TAParams::HeroGet{{cid}});
    return *hero;
}

HeroData* HeroSystemManager::GetHero(std::string_view uid) const {
    const auto* hero = GetData<HeroSystemData>().AllHeros->Find(uid);
    return hero ? hero->get() : nullptr;
}

HeroData* HeroSystemManager::FindHeroDataByCid(int cid) const {
    for (const auto& [uid, hero] : GetData<HeroSystemData>().AllHeros.Get())
        if (hero->Cid == cid) return hero.get();
    return nullptr;
}

const HeroCfg* HeroSystemManager::FindHeroCfgByCardId(int cardId) {
    return FindRow([cardId](const HeroCfg& hero) { return hero.ItemHeroID == cardId; });
}

const HeroCfg* HeroSystemManager::FindHeroCfgByChipId(int chipId) {
    return FindRow([chipId](const HeroCfg& hero) { return !hero.ChipToHero.empty() && hero.ChipToHero[0] == chipId; });
}

bool HeroSystemManager::CardExchange(int cardId, int num, bool simulate) {
    const HeroCfg* row = FindHeroCfgByCardId(cardId);
    if (!row || num < 1) return false;
    const bool isNew = !FindHeroDataByCid(row->ID);
    if (simulate) return isNew;
    const int tooMany = isNew ? num - 1 : num;
    if (isNew) CreateHero(row->ID, false);
    if (tooMany > 0)
        SimDataManager::Ins().ChangeResItemNum(row->ChipToHero[0], tooMany * row->ChipToHero[1],
                                               TAEvents::NewResChangeReason::CardExchange, false, {}, false, true);
    return isNew;
}

bool HeroSystemManager::IsChipAvailable(int chipId) const {
    const HeroCfg* row = FindHeroCfgByChipId(chipId);
    if (!row) return false;
    if (FindHeroDataByCid(row->ID)) return true;
    const ArenaRankCfg* reached = RankTool::GetMainRank(GetData<PlayerDB>().CupNum);
    for (const ArenaRankCfg& rank : TableManager::Ins().GetTable<ArenaRankCfg>()) {
        if (!reached || rank.ID > reached->ID || rank.UnlockHero.empty()) continue;
        if (std::ranges::find(rank.UnlockHero[0], row->ID) != rank.UnlockHero[0].end()) return true;
    }
    return false;
}

}   // namespace game
