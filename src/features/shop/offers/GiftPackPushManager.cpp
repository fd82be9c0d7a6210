#include "features/shop/offers/GiftPackPushManager.h"

#include "data/DataManager.h"
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/GiftPackPushData.h"
#include "data/blocks/LevelData.h"
#include "data/hero/HeroData.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/math/Random.h"
#include "engine/text/Date.h"
#include "features/chess/ChessManager.h"
#include "features/ladder/SeasonManager.h"
#include "features/shop/offers/GiftPackPushWindow.h"
#include "features/shop/pay/OrderManager.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/AutoChessSeasonCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/PlayerPayLevelCfg.h"
#include "tables/SystemUnlockCfg.h"
#include "tables/TimeGiftPackCfg.h"
#include "tables/TimeGiftPackGroupCfg.h"
#include "tables/TimeGiftPackLevelCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game {

using CommonTools::GetUtcTimeStamp;
using Condition = EGiftPackPushCondition;

namespace {

constexpr int orderInCity = 2000;   // after the features and the activities

GiftPackPushData& Data() { return GetData<GiftPackPushData>(); }

// Saved packs may have left the table, so these return null.
const TimeGiftPackCfg* FindPack(int packId) { return AllRows<TimeGiftPackCfg>().Find(packId); }
const TimeGiftPackGroupCfg* FindGroupOf(int packId) {
    const TimeGiftPackCfg* pack = FindPack(packId);
    return pack ? FindRow<TimeGiftPackGroupCfg>(pack->Group) : nullptr;
}

// Returns null if the player has no pay level, or his level has no row.
const TimeGiftPackLevelCfg* FindGiftLevels() {
    if (const PlayerPayLevelCfg* payLevel = OrderManager::Ins().GetCurrentPayLevelCfg())
        for (const TimeGiftPackLevelCfg& row : AllRows<TimeGiftPackLevelCfg>())
            if (row.PlayPayLevel == payLevel->ID) return &row;
    return nullptr;
}

template <class Event>
Event EventAbout(const TimeGiftPackCfg& pack) {
    const PlayerPayLevelCfg* payLevel = OrderManager::Ins().GetCurrentPayLevelCfg();
    return {.gift_pack_id = pack.ID,
            .gift_pack_Group = pack.Group,
            .gift_pack_level = pack.GiftPackLevel,
            .player_pay_level = payLevel ? payLevel->ID : 0,
            .push_time = int(GetUtcTimeStamp()),
            .gift_pack_num = Data().PushPackDict->Keys()};
}

// The group's packs of the highest level that the player has reached.
std::vector<const TimeGiftPackCfg*> PacksOf(const TimeGiftPackGroupCfg& group) {
    std::vector<const TimeGiftPackCfg*> packs;
    for (const TimeGiftPackCfg& pack : AllRows<TimeGiftPackCfg>()) {
        if (pack.Group != group.ID || pack.GiftPackLevel > Data().GiftLevel) continue;
        if (!packs.empty() && pack.GiftPackLevel > packs[0]->GiftPackLevel) packs.clear();
        if (packs.empty() || pack.GiftPackLevel == packs[0]->GiftPackLevel) packs.push_back(&pack);
    }
    return packs;
}

bool CanPush(const TimeGiftPackCfg& pack) {
    const std::vector<int> offered = Data().PushPackDict->Keys();
    if (int(offered.size()) >= DataManager::GlobalInt("GiftPackLimit") || Data().CDPackDict->Has(pack.ID)) return false;
    return std::ranges::none_of(offered, [&](int id) {
        const TimeGiftPackCfg* other = FindPack(id);
        return other && other->ExclusiveGroup == pack.ExclusiveGroup;
    });
}

// `kind` 1 means gold, any other value chips.
bool IsOfKind(int itemId, int kind) {
    if (kind == 1) return itemId == GameConfig::ItemId::Gold;
    const auto* item = FindRow<ItemsCfg>(itemId);
    return item && item->Type == GameConfig::ResourceType::HeroChip;
}

bool LacksChipsForNextLevel(const HeroData& hero) {
    const HeroCfg* row = hero.Config();
    if (!row) return false;
    const int chip = row->ChipToHero[0];
    for (const CfgArray<int>& cost : HeroTool::GetHeroCost(*row).Get(hero.Lv))
        if (cost[0] == chip) return SimDataManager::Ins().GetResItemNum(chip) < cost[1];
    return false;
}

bool IsSeasonEnding(int kind, int days) {
    enum { Ladder = 1, Chess };
    const int64_t latest = GetUtcTimeStamp() + int64_t(days) * engine::SecondsPerDay;
    if (kind == Ladder) {
        SeasonManager& seasons = SeasonManager::Ins();
        seasons.RefreshSeasonCfg();
        return seasons.CurrentSeasonCfg && seasons.CurrentEndTimestamp <= latest;
    }
    if (kind != Chess) return true;
    const AutoChessSeasonCfg* season = ChessManager::Ins().FindCurrentSeasonCfg();
    return season && ChessManager::GetSeasonEndTimestamp(*season) <= latest;
}

}   // namespace

void GiftPackPushManager::Init() {
    InitGiftLevel();
    Listen();
    for (const int packId : GetNeedPushPacks())
        if (const TimeGiftPackCfg* pack = FindPack(packId)) ShowInCity(*pack);
}

void GiftPackPushManager::EnterScene(BaseScene*) {
    UpdataPushPackDict();
    OnConditionTrigger(Condition::ActiveEnd, IsSeasonEnding);
}

std::vector<int> GiftPackPushManager::GetNeedPushPacks() const { return Data().PushPackDict->Keys(); }

int64_t GiftPackPushManager::GetPushPackOpenTime(int packId) const { return Data().PushPackDict->Get(packId); }

int64_t GiftPackPushManager::GetRemainSeconds(int packId) const {
    const TimeGiftPackGroupCfg* group = FindGroupOf(packId);
    if (!group || !Data().PushPackDict->Has(packId)) return 0;
    return GetPushPackOpenTime(packId) + int64_t(group->Time) * 60 - GetUtcTimeStamp();
}

void GiftPackPushManager::OnConditionTrigger(Condition condition, const ConditionCheck& check) {
    if (!FindGiftLevels()) return;
    const int cups = GetData<PlayerDB>().CupNum;
    for (const TimeGiftPackGroupCfg& group : AllRows<TimeGiftPackGroupCfg>()) {
        const auto type = [&](size_t place) { return place < group.Type.size() ? group.Type[place] : 0; };
        const bool isOpen = group.ConditonPara[0] <= cups && cups < group.ConditonPara[1];
        if (isOpen && type(0) == int(condition) && check(type(1), type(2))) PushGroup(group);
    }
}

void GiftPackPushManager::AddPushPack(const TimeGiftPackCfg& pack) {
    Data().PushPackDict.Edit().Set(pack.ID, GetUtcTimeStamp());
    ShowInCity(pack);
    Analytics::Track(TAEvents::GiftPackPush, EventAbout<TAParams::GiftPackPush>(pack));
}

void GiftPackPushManager::OnGiftPackInvalid(int packId, GiftPackEnd end) {
    GiftPackPushData& data = Data();
    data.PushPackDict.Edit().Remove(packId);
    CityEntries::Remove(std::to_string(packId));
    const TimeGiftPackCfg* pack = FindPack(packId);
    if (!pack || !data.CDPackDict.Edit().Add(packId, GetUtcTimeStamp())) return;

    if (const TimeGiftPackLevelCfg* levels = FindGiftLevels())
        data.GiftLevel = end == GiftPackEnd::Bought ? std::min(data.GiftLevel + 1, levels->BannerGiftPack[1])
                                                    : std::max(data.GiftLevel - 1, levels->BannerGiftPack[0]);
    auto event = EventAbout<TAParams::GiftPackEnd>(*pack);
    event.end_tpye = int(end);
    Analytics::Track(TAEvents::GiftPackEnd, event);
}

// Called only at the start, so a pay level that changes later has no effect until the next start.
void GiftPackPushManager::InitGiftLevel() {
    const TimeGiftPackLevelCfg* levels = FindGiftLevels();
    if (!levels || levels->PlayPayLevel == Data().PayLevel) return;
    Data().PayLevel = levels->PlayPayLevel;
    Data().GiftLevel = levels->StartLevel;
}

void GiftPackPushManager::Listen() {
    engine::IntBus& events = ZaveDedi::EventMgr();
    _life.Keep(events.Add(EventConfig::OnRankUp, [this](const OnRankUpEventMsg& event) {
        OnConditionTrigger(Condition::RankUp, [&](int bigRank, int) { return event.BigRank == bigRank; });
    }));
    _life.Keep(events.Add(EventConfig::OnCombatFail, [this] {
        OnConditionTrigger(Condition::CombatFail,
                           [](int defeats, int) { return GetData<LevelData>().MainFailTimes >= defeats; });
    }));
    _life.Keep(events.Add(EventConfig::OnResourceNotEnough, [this](const ResourceNotEnoughEventMessage& event) {
        OnConditionTrigger(Condition::ResourceNotEnough, [&](int kind, int) { return IsOfKind(event.ItemsId, kind); });
    }));
    _life.Keep(events.Add(EventConfig::OnHeroUnlock, [this](const HeroUnLockEventMessage& event) {
        OnConditionTrigger(Condition::HeroUnlock, [&](int cid, int) { return event.HeroCid == cid; });
    }));
    _life.Keep(events.Add(EventConfig::OnHeroLevelUp, [this](const HeroLevelUpEventMessage& event) {
        OnConditionTrigger(Condition::MaterialNotEnough, [hero = event.HeroData](int cid, int level) {
            return hero && hero->Cid == cid && hero->Lv == level && LacksChipsForNextLevel(*hero);
        });
    }));
    _life.Keep(events.Add(EventConfig::OnLottery, [this](const LotteryEventMessage& event) {
        OnConditionTrigger(Condition::GuaranteeLow, [&](int type, int openings) {
            return event.Type == type && event.GuaranteeTimes < openings;
        });
    }));
    _life.Keep(events.Add(EventConfig::SystemUnlockFirst, [this](const SystemFirstUnlock& event) {
        OnConditionTrigger(Condition::FuncUnlock, [&](int rowId, int) {
            const auto* row = AllRows<SystemUnlockCfg>().Find(rowId);
            return row && row->SystemUnlock == event.Name;
        });
    }));
}

void GiftPackPushManager::UpdataPushPackDict() {
    for (const int packId : Data().CDPackDict->Keys()) {
        const TimeGiftPackGroupCfg* group = FindGroupOf(packId);
        const int64_t start = Data().CDPackDict->Get(packId), now = GetUtcTimeStamp();
        if (!group || start + int64_t(group->CD) * 60 < now || start > now)   // the clock was ahead then
            Data().CDPackDict.Edit().Remove(packId);
    }
    for (const int packId : GetNeedPushPacks())
        if (!FindGroupOf(packId) || GetRemainSeconds(packId) < 0) OnGiftPackInvalid(packId, GiftPackEnd::Expired);
}

void GiftPackPushManager::PushGroup(const TimeGiftPackGroupCfg& group) {
    if (engine::SharedRandom().Range(0, GameConfig::PERCENT_W) > group.GiftRate) return;
    for (const TimeGiftPackCfg* pack : PacksOf(group))
        if (CanPush(*pack)) AddPushPack(*pack);
}

void GiftPackPushManager::ShowInCity(const TimeGiftPackCfg& pack) {
    const int id = pack.ID;
    CityEntries::Register({.Id = std::to_string(id),
                           .Open = [id](engine::Args) { ShowWindow<GiftPackPushPresenter>(id); },
                           .RemainSeconds = [this, id] { return GetRemainSeconds(id); },
                           .OnExpired = [this, id] { OnGiftPackInvalid(id, GiftPackEnd::Expired); },
                           .Icon = std::string(pack.Icon),
                           .Order = orderInCity});
    // Entries stay in the pop-up queue. This one is only for the present offer, which may end before the queue runs.
    const auto isStillOffered = [this, id, pushedAt = GetPushPackOpenTime(id)] {
        return GetPushPackOpenTime(id) == pushedAt && GetRemainSeconds(id) > 0;
    };
    FuncPushManager::Register({.Window = "GiftPackPush",
                               .PopViewType = EnterGamePopView::GiftPackPush,
                               .PushType = EPushType::OncePerLifetime,
                               .CheckFunc = isStillOffered,
                               .GetArgsFunc = [id] { return engine::Args{id}; }});
}

}   // namespace game
