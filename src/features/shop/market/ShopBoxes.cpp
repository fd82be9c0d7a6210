// The hero boxes of ShopManager.
#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/hero/HeroQuality.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/collection/StableSort.h"
#include "engine/json/JsonWriter.h"
#include "features/shop/market/ShopManager.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/sound/SoundManager.h"
#include "framework/time/TimeManager.h"
#include "tables/HeroCfg.h"
#include "tables/ShopBoxCfg.h"
#include "ui_common/rewards/RewardTools.h"

#include <algorithm>
#include <limits>

namespace game {

namespace {

constexpr std::string_view timeForm = "MM/dd/yyyy HH:mm:ss";

ShopData& Data() { return GetData<ShopData>(); }

// A guarantee is [threshold, bag].
size_t GuaranteeCount(const ShopBoxCfg& box) {
    return box.BoxRewardLast.empty() || box.BoxRewardLast[0].size() < 2 ? 0 : box.BoxRewardLast.size();
}

int CounterOf(const ShopBoxCfg& box, size_t guarantee) {
    return Data().BoxMultiLeast->Find(box.BoxType)->at(guarantee);
}

bool CanHold(int bagId, int rewardId) {
    bool isFound = false;
    DropBag::Of(bagId).ForEachPossible([&](int id, int) { isFound |= id == rewardId; });
    return isFound;
}

}   // namespace

void ShopManager::RepairAdTimes() {
    bool isReadable = true;
    for (const auto& [type, time] : Data().AdBoxTiming.Get())
        isReadable &= engine::ReadDate(time, timeForm).has_value();
    if (!isReadable) Data().AdBoxTiming.Edit() = {};   // AlignBoxesWithTable writes new ones
}

// The table may have new boxes and guarantees since the player's data was saved.
void ShopManager::AlignBoxesWithTable() {
    ShopData& data = Data();
    for (const TreasureBoxType type : engine::ValuesOf<TreasureBoxType>()) {
        const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type);
        if (!box) continue;
        if (!data.BoxTimes->Has(int(type))) data.BoxTimes.Edit().Set(int(type), box->BuyTimes);
        const bool wasAhead = box->ADCD > 0 && GetAdWaitSeconds(type) > int64_t(box->ADCD) * 3600;
        if (!data.AdBoxTiming->Has(int(type)) || wasAhead)
            data.AdBoxTiming.Edit().Set(int(type), ShopData::FirstAdTime(*box));
        const std::vector<int>* counters = data.BoxMultiLeast->Find(int(type));
        if (!counters || counters->size() < GuaranteeCount(*box))
            data.BoxMultiLeast.Edit()[int(type)].resize(GuaranteeCount(*box));
    }
}

int ShopManager::GetBoxTimes(TreasureBoxType type) const { return std::max(0, Data().BoxTimes->Get(int(type))); }

std::vector<int> ShopManager::GetLeastTimes(TreasureBoxType type) const {
    std::vector<int> left;
    if (const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type))
        for (size_t i = 0; i < GuaranteeCount(*box); ++i)
            left.push_back(std::max(1, box->BoxRewardLast[i][0] - CounterOf(*box, i)));
    return left;
}

int64_t ShopManager::GetAdWaitSeconds(TreasureBoxType type) const {
    const std::string* text = ShopData::GetCfgByBoxType(type) ? Data().AdBoxTiming->Find(int(type)) : nullptr;
    const auto date = text ? engine::ReadDate(*text, timeForm) : std::nullopt;
    return date ? engine::MomentOf(*date) - TimeManager::GetCurSeconds() : std::numeric_limits<int>::max();
}

bool ShopManager::IsAnyAdReady() const {
    return IsAdReady(TreasureBoxType::Merge_Superior) || IsAdReady(TreasureBoxType::Merge_Normal);
}

// The highest guarantee that is due wins.
int ShopManager::GetPool(const ShopBoxCfg& box) const {
    for (size_t i = GuaranteeCount(box); i-- > 0;)
        if (CounterOf(box, i) >= box.BoxRewardLast[i][0] - 1) return box.BoxRewardLast[i][1];
    return box.BoxReward;
}

// A reward of one guarantee also fulfils all below it.
void ShopManager::UpdateLeast(const ShopBoxCfg& box, int drawnId) {
    bool isFulfilled = false;
    for (size_t i = GuaranteeCount(box); i-- > 0;) {
        isFulfilled = isFulfilled || CanHold(box.BoxRewardLast[i][1], drawnId);
        int& counter = Data().BoxMultiLeast.Edit()[box.BoxType][i];
        counter = isFulfilled ? 0 : counter + 1;
    }
}

BoxResults ShopManager::OpenTreasureBoxes(TreasureBoxType type, int times, BoxCurrency currency) {
    const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type);
    if (!box) return {};
    SoundManager::Ins().PlayEft(SoundNameDefine::ShopBuy);
    SimDataManager& items = SimDataManager::Ins();
    const std::string reason = "ShopBox_" + std::string(engine::NameOf(type));
    for (const auto& extra : box->NormalReward) items.ChangeResItemNum(extra[0], extra[1] * times, reason);

    BoxResults results;
    std::vector<int> drawnIds;
    for (int i = 0; i < times; ++i) {
        const RewardMap roll = DropBag::Of(GetPool(*box)).Roll();
        if (roll.empty()) {
            engine::Log(engine::LogLevel::Error, "获取宝箱信息失败！boxType:", int(type));
            continue;
        }
        const auto& [id, count] = *roll.begin();
        UpdateLeast(*box, id);
        const bool isNewCard = HeroTool::CheckIsNewCard(id);
        RewardTools::ReceiveCommonItem(id, reason, count);
        if (HeroTool::FindHeroCfgByCardId(id) || HeroTool::FindHeroCfgByChipId(id))
            results.Heroes.push_back(GetShopPopItem(id, count, isNewCard));
        results.Rewards.push_back({.Id = id, .Num = count});
        drawnIds.push_back(id);
    }
    if (results.Heroes.size() < results.Rewards.size()) results.Heroes.clear();

    Data().BoxTimes.Edit()[int(type)] -= times;
    if (currency == BoxCurrency::Video) {
        const int64_t next = TimeManager::GetCurSeconds() + int64_t(box->ADCD) * 3600;
        Data().AdBoxTiming.Edit().Set(int(type), engine::WriteDate(engine::DateAt(next), timeForm));
    }
    Analytics::Track(TAEvents::ShopBox, TAParams::ShopBox{int(type), int(currency), drawnIds});
    PlayerManager::Ins().UpdateOpenTreasureBox(int(type), times);
    ZaveDedi::EventMgr().Send(EventConfig::OnOpenTreasureBox, {.BoxType = int(type), .OpenTimes = times});
    return results;
}

std::vector<BoxPoolShow> ShopManager::GetBoxPools(TreasureBoxType type) const {
    const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type);
    if (!box) return {};
    engine::OrderedMap<int, BoxPoolShow> groups;
    for (const RewardShow& reward : RewardTools::GetAllPossibleReward(box->BoxReward)) {
        const HeroCfg* hero = HeroTool::FindHeroCfgByCardId(reward.Id);
        if (!hero) continue;   // chips are not listed
        const bool isS = hero->Rarity == TopRarity;
        BoxPoolShow& group = groups[isS ? TopRarity : reward.Quality];
        if (group.ShowList.empty()) group = {.Quality = reward.Quality, .IsS = isS};
        group.ShowList.push_back(hero);
    }
    std::vector<BoxPoolShow> pools;
    for (const auto& [key, group] : groups) pools.push_back(group);
    engine::StableSortBy(pools, [](const BoxPoolShow& pool) { return pool.IsS ? -TopRarity : -pool.Quality; });
    return pools;
}

}   // namespace game
