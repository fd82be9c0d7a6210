#include "data/items/SimDataManager.h"

#include "data/analytics/Analytics.h"
#include "data/blocks/LevelData.h"
#include "data/items/ItemEffects.h"
#include "data/items/ItemsData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/log/Debugger.h"
#include "framework/table/TableManager.h"
#include "framework/time/TimeManager.h"
#include "tables/ItemsCfg.h"

#include <algorithm>

namespace game {
namespace {

namespace ItemId = GameConfig::ItemId;
namespace ResourceType = GameConfig::ResourceType;

constexpr int fewDiamonds = GameConfig::PiggyBank::ConsumeDiamonds - 1;

const ItemsCfg* RowOf(int id) { return TableManager::Ins().GetTableData<ItemsCfg>(id); }

bool IsItem(int id) { return id >= GameConfig::IdArea::ItemsMin && id <= GameConfig::IdArea::ItemsMax; }

// The event of a counter on the screen, which waits for the icons that fly there, or nullopt for items without a
// counter.
std::optional<engine::EventId<ItemsFly>> CounterEvent(int id) {
    switch (id) {
        case ItemId::Gold:
            return EventConfig::OnGoldChange;
        case ItemId::Diamond:
            return EventConfig::OnDiamondChange;
        case ItemId::Ticket:
            return EventConfig::OnTicketChange;
        case ItemId::Wood:
            return EventConfig::OnWoodChange;
        case ItemId::Food:
            return EventConfig::OnFoodChange;
        case ItemId::Stone:
            return EventConfig::OnStoneChange;
        default:
            return std::nullopt;
    }
}

void TellTasks(engine::EventId<OnTaskItemsChanged> event, int id, int num) {
    ZaveDedi::EventMgr().Send(event, OnTaskItemsChanged{{{RowOf(id), id, num}}});
}

void Tell(engine::EventId<> event) { ZaveDedi::EventMgr().Send(event); }

}   // namespace

SimDataManager::SimDataManager() = default;
SimDataManager::~SimDataManager() = default;

struct SimDataManager::Change {
    int Id;
    int Num;
    std::string_view Reason;
    bool IsFly;
    engine::Vector2 Pos;
    bool IsUpSpring;
    bool IsShowSeniorReward;
    int ShownId;   // the id shown to the player: the bag, not its contents
};

void SimDataManager::Init() {
    const std::string& lastVersion = LocalDataManager::Ins().GetSavedAppVer();
    auto& isOldUser = GetData<PlayerDB>().IsOldUser;
    if (isOldUser == -1 && !lastVersion.empty()) isOldUser = lastVersion == "3.1";
}

int SimDataManager::GetResItemNum(int itemsID) const { return GetData<ItemsData>().GetNumById(itemsID); }

std::vector<ItemsStruct> SimDataManager::GetAllItems() const {
    std::vector<ItemsStruct> items;
    for (const int id : GetData<ItemsData>().ItemsDic->Keys())
        if (const int count = GetResItemNum(id)) items.push_back({RowOf(id), id, count});
    return items;
}

int SimDataManager::ChangeResItemNum(int itemsID, int num, std::string_view reason, const GainDisplay& display) {
    const bool mayFly = itemsID != ItemId::SevenDayActivity && itemsID != ItemId::RichDice;
    const Change change{itemsID,
                        num,
                        reason,
                        display.FlyFrom && mayFly,
                        display.FlyFrom.value_or(engine::Vector2()),
                        display.IsUpSpring,
                        display.IsShowSeniorReward,
                        itemsID};
    const ItemsCfg* row = RowOf(itemsID);
    return row && row->Type == ResourceType::RandomDrop && num > 0 ? OpenBags(*row, change) : Apply(change);
}

int SimDataManager::OpenBags(const ItemsCfg& bag, const Change& change) {
    if (change.Num == 1) return OpenBag(bag, change);
    Change one = change;
    one.Num = 1;
    one.IsShowSeniorReward = true;
    for (int i = 0; i < change.Num; ++i) OpenBag(bag, one);
    return 0;
}

int SimDataManager::OpenBag(const ItemsCfg& bag, Change change) {
    const ItemEffects& effects = ItemEffects::Ins();
    const auto rewards = effects.RollBag(bag.TypePar[0], change.Reason);
    if (rewards.size() != 1) Debugger::LogError(LogKey::LE, "DropId:", bag.ID, "没有对应的掉落种类或不为1");
    if (rewards.empty()) return 0;

    change.Id = rewards[0].Id;
    if (!IsItem(change.Id)) {
        effects.GrantOther(change.Id, change.Reason);
        if (change.IsShowSeniorReward) effects.ShowSeniorReward(change.Id);
        return 0;
    }
    change.Num = rewards[0].Num;
    change.Pos.x += float(engine::SharedRandom().Range(-50, 50));
    change.Pos.y += float(engine::SharedRandom().Range(-50, 50));
    return Apply(change);
}

int SimDataManager::Apply(const Change& change) {
    const ItemEffects& effects = ItemEffects::Ins();
    if (ItemId::IsMonthCard(change.Id)) {
        effects.Item2MonthCard(change.Id, change.Num);
        return 0;
    }
    const ItemsCfg* row = RowOf(change.Id);
    const int type = row ? row->Type : ResourceType::Other;
    if (type == ResourceType::HeroCard) effects.CardExchange(change.Id, change.Num);
    if (change.Id == PlayerExp::ItemId())
        return AddExp(change.Num, change.Reason, change.Pos, change.IsFly, change.IsUpSpring);

    const int count = change.Num > 0 ? Gain(change) : Spend(change);
    if (type == ResourceType::ChipBox || type == ResourceType::SelectDrop) Tell(EventConfig::OnSelectPropChange);
    Tell(EventConfig::Upgrade);
    PlayerManager::Ins().UpdateAvatorUnlockState();
    return count;
}

int SimDataManager::Gain(const Change& change) {
    const ItemEffects& effects = ItemEffects::Ins();
    if (change.IsShowSeniorReward) effects.ShowSeniorReward(change.ShownId);

    const int count = GetData<ItemsData>().AddItem(change.Id, change.Num, change.Reason);
    const auto counterEvent = CounterEvent(change.Id);
    const auto tellCounter = [counterEvent, count] { ZaveDedi::EventMgr().Send(*counterEvent, ItemsFly{count}); };
    if (!counterEvent) Tell(EventConfig::OnResourceChange);
    if (counterEvent == EventConfig::OnTicketChange) tellCounter();

    effects.Gained(change.Id, change.Num, change.Reason);
    PlayerManager::Ins().UpdateGetItmesNum(change.Id, change.Num);
    TellTasks(EventConfig::OnTaskGetItem, change.Id, change.Num);

    if (change.IsFly) {
        effects.Fly({.StartPos = change.Pos,
                     .Id = change.Id,
                     .Num = change.Num,
                     .IsScale = true,
                     .IsUpSpring = change.IsUpSpring,
                     .callback = counterEvent ? engine::Callback<void()>(tellCounter) : nullptr});
    } else {
        Tell(EventConfig::OnResourceChange);
    }
    return count;
}

int SimDataManager::Spend(const Change& change) {
    ItemsData& items = GetData<ItemsData>();
    const int amount = engine::ClampToInt(-int64_t(change.Num));
    const bool isHeld = items.ItemsDic->Has(change.Id) && items.GetNumById(change.Id) >= amount;
    const int count = items.SubItem(change.Id, amount, change.Reason);
    if (change.Id == ItemId::Diamond && isHeld) Analytics::LogSocialOnce(PlayerPrefsDefine::SpentCredits);
    if (change.Id == ItemId::Diamond && count <= fewDiamonds) Tell(EventConfig::Check);
    if (isHeld) {
        PlayerManager::Ins().UpdateCostItmesNum(change.Id, amount);
        TellTasks(EventConfig::OnResCost, change.Id, amount);
    }
    Tell(EventConfig::OnResourceChange);
    return count;
}

bool SimDataManager::CanAfford(const std::vector<ItemsStruct>& costs) const {
    return std::ranges::all_of(costs, [&](const ItemsStruct& cost) {
        int64_t needed = 0;   // an item may be listed twice
        for (const ItemsStruct& other : costs) needed += other.Id == cost.Id ? other.Num : 0;
        return cost.Num >= 0 && needed <= GetResItemNum(cost.Id);
    });
}

bool SimDataManager::TrySpend(const std::vector<ItemsStruct>& costs, std::string_view reason) {
    if (!CanAfford(costs)) return false;
    for (const ItemsStruct& cost : costs)
        if (cost.Num > 0) ChangeResItemNum(cost.Id, -cost.Num, reason);
    return true;
}

bool SimDataManager::TrySpend(int itemsID, int num, std::string_view reason) {
    return TrySpend({{.Id = itemsID, .Num = num}}, reason);
}

SimDataManager::HeldAndMissing SimDataManager::ConsumeResItemList(const std::vector<ItemsStruct>& resList,
                                                                  std::string_view reason) {
    HeldAndMissing result;
    for (ItemsStruct item : resList) {
        const int missing = std::max(item.Num - GetResItemNum(item.Id), 0);
        item.Num -= missing;
        result.first.push_back(item);
        item.Num = missing;
        if (missing > 0) result.second.push_back(item);
    }
    for (const ItemsStruct& item : resList) ChangeResItemNum(item.Id, -item.Num, reason);
    Tell(EventConfig::Upgrade);
    return result;
}

bool SimDataManager::TicketChanged(int num, std::string_view reason) {
    if (int64_t(num) + GetResItemNum(ItemId::Ticket) < 0) {
        engine::Log(engine::LogLevel::Log, "门票不足！");
        return false;
    }
    if (num < 0) GetData<LevelData>().UpdateTiming(TimeManager::GetCurSeconds());
    ChangeResItemNum(ItemId::Ticket, num, reason);
    ZaveDedi::EventMgr().Send(EventConfig::OnTicketChange, {GetResItemNum(ItemId::Ticket)});
    return true;
}

std::vector<ItemsStruct> SimDataManager::GetSingleItemByType(int type) const {
    std::vector<ItemsStruct> items;
    for (const ItemsStruct& item : GetAllItems()) {
        if (item.Num < 0 || !item.Config || item.Config->Type != type) continue;
        if (item.Config->Overlay) {
            items.push_back(item);
        } else {
            items.insert(items.end(), size_t(item.Num), {item.Config, item.Id, 1});
        }
    }
    return items;
}

const ItemsCfg* SimDataManager::GetItemsByTypeAndTypeParAndQuality(int type, int typePar, int quality) const {
    for (const ItemsCfg& row : TableManager::Ins().GetTable<ItemsCfg>())
        if (row.Type == type && !row.TypePar.empty() && row.TypePar[0] == typePar && row.Quality == quality)
            return &row;
    return nullptr;
}

void SimDataManager::AddResItemList(const std::vector<ItemsStruct>& resList, std::string_view reason,
                                    const GainDisplay& display) {
    for (const ItemsStruct& item : resList) ChangeResItemNum(item.Id, item.Num, reason, display);
    Tell(EventConfig::Upgrade);
}

void SimDataManager::ChangeTowerBoxNum(int id, int num, std::string_view reason) {
    GetData<ItemsData>().SubItem(id, engine::ClampToInt(-int64_t(num)), reason);
}

}   // namespace game
