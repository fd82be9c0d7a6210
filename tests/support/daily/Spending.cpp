// The errands that turn gold, diamonds, keys, chips and star charts into a stronger crew.
#include "support/daily/Errands.h"

#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "engine/text/Format.h"
#include "engine/ui/control/List.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/detail/HeroUpgrade.h"
#include "features/progress/tech/TechLadder.h"
#include "features/shop/market/ShopManager.h"
#include "features/shop/market/ShopPurchases.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "support/daily/DailyPlayer.h"
#include "tables/HeroCfg.h"
#include "tables/ShopBoxCfg.h"
#include "tables/ShopResourceCfg.h"
#include "tables/TaskCfg.h"
#include "ui_common/unlock/SystemUnlockManager.h"

using namespace game;
using engine::Format;
using engine::UiObject;
using GameConfig::ItemId::Diamond;
using GameConfig::ItemId::Gold;
using screen::IsOnPage;

namespace errands {

namespace {

constexpr int LevelsPerQuality = 2;   // what he thinks a better quality is worth
constexpr int PositionsPerCamp = HeroRoleManager::SlotCount / 2;

// Level 5 with quality 3 is worth 5 + 2 * 3 = 11, the same as level 7 with quality 2.
int WorthOf(const HeroData& hero) { return hero.Lv + LevelsPerQuality * hero.Quality(); }

bool CanRaise(const HeroData& hero) {
    const std::vector<ItemsStruct> cost = HeroTool::GetUpgradeCost(hero, hero.Lv);
    // An empty cost means that there is no level to buy, so it counts as no.
    return !cost.empty() && SimDataManager::Ins().CanAfford(cost);
}

// The gold for the next level of every hero in the line-up who has the chips for it.
int GoldWantedByCrew() {
    int gold = 0;
    for (const auto& hero : HeroRoleManager::Ins().GetLineUp())
        for (const ItemsStruct& item : HeroTool::GetUpgradeCost(*hero, hero->Lv))
            if (item.Id == Gold && HeroTool::CheckHeroCanUpgrade(*hero)) gold += item.Num;
    return gold;
}

void Buy(DailyPlayer& player, std::string_view stall, int index) {
    player.Press(Format("Shop/{0}/good{1}", stall, index));
    player.Press("ShopPop/btn_confirm");
}

void TakeFreeGoods(DailyPlayer& player) {
    // Asks first, because the same button leads to a video in WatchDailyVideo when the offer isn't
    // free.
    if (ShopPurchases::GetDiamondOffer().IsFree) player.Press("Shop/com_daily_goods/good0");
    if (ShopPurchases::GetGoldOffer().IsFree) player.Press("Shop/com_gold/good0");
}

void OpenHeroBoxes(DailyPlayer& player) {
    for (const auto& box : {std::pair(TreasureBoxType::Merge_S, "Shop/box_s/btn_open"),
                            {TreasureBoxType::Merge_Superior, "Shop/box_superior/btn_open"},
                            {TreasureBoxType::Merge_Normal, "Shop/box_normal/btn_open"}})
        player.Repeat(box.second, [&] {
            // OpenProp is the item that opens the box. Its count is read again after each opening,
            // so he goes on until he holds none.
            if (Held(ShopData::GetCfgByBoxType(box.first)->OpenProp) == 0) return false;
            player.Press(box.second);
            return true;
        });
}

bool IsDone(TaskType kind) {
    for (const NewTaskStruct& task : TaskManager::Ins().TasksOf(SubTaskType::DailyTask).Values())
        if (TaskTool::KindOf(GetRow<TaskCfg>(task.TaskID)) == kind) return task.IsCompleted == 1;
    // Without such a task today there is nothing left to do for it, so callers needn't spend
    // anything on its account.
    return true;
}

// With the gold that his crew can't use, and one of each good a visit. The daily task is worth the cheapest one anyway.
void BuyDailyGoods(DailyPlayer& player) {
    // Gold is counted again for each good. With 1000 gold and a crew that wants 700, a good for
    // 200 is bought, as 800 remain; a second one for 200 isn't, as 600 would.
    for (const DailyShopShow& good : ShopPurchases::GetDailyGoods(EDailyShopType::DailyShop))
        if (good.CurrencyType == ShopCurrency::Gold && good.ResiduesTimes > 0 &&
            Held(Gold) - good.Cost().Num >= GoldWantedByCrew())
            Buy(player, "com_daily_goods", good.Index);
    if (IsDone(TaskType::BuyShopGoods)) return;
    std::vector<DailyShopShow> goods = ShopPurchases::GetDailyGoods(EDailyShopType::DailyShop);
    // Here the crew's share is ignored, and a good stays if he can pay for it at all. If none is
    // left, the task stays open.
    std::erase_if(goods, [](const DailyShopShow& good) {
        return good.CurrencyType != ShopCurrency::Gold || good.ResiduesTimes == 0 || good.Cost().Num > Held(Gold);
    });
    if (!goods.empty())
        Buy(player, "com_daily_goods",
            std::ranges::min(goods, {}, [](const auto& good) { return good.Cost().Num; }).Index);
}

// On the second good of a stall, or the only one: gold while his crew waits for it, otherwise a chest.
void SpendDiamonds(DailyPlayer& player) {
    player.Repeat("his diamonds", [&] {
        // Decided anew in each round, so he can turn from gold to chests once the crew has enough.
        // If the diamonds don't reach for the stall chosen, he stops without trying the other.
        const bool wantsGold = Held(Gold) < GoldWantedByCrew();
        const auto goods = ShopManager::Ins().GetUnlocked(wantsGold ? ShopResType::Gold : ShopResType::Chest);
        // Three unlocked goods give place 1, and a single one gives place 0.
        const int place = std::min(1, int(goods.size()) - 1);
        if (Held(Diamond) < goods[size_t(place)]->Price[1]) return false;
        Buy(player, wantsGold ? "com_gold" : "com_chest", place);
        return true;
    });
}

// Leaves the card's pop-up open.
void PressCard(DailyPlayer& player, const HeroCfg& hero) {
    // Whatever an earlier errand left open with btn_done is ended first, and the tab is tapped
    // only if the collection isn't showing. This lets callers press one card after another from
    // any of these states.
    if (screen::Find("HeroV2/btn_done")) player.Press("HeroV2/btn_done");
    if (!screen::Find("HeroV2/com_collection")) player.Press("HeroV2/tag2");
    UiObject* card = screen::FindBelow("HeroV2/com_collection", [&](UiObject& part) {
        // A card is recognised by its picture: the icon of its label has to end in the hero's
        // HeroIcon.
        return part.Name() == "label" && part.Icon().ends_with(hero.HeroIcon);
    });
    if (!card) throw Stuck(Format("the collection has no card of hero {0}", hero.ID));
    player.Press(*card);
}

void SummonHeroes(DailyPlayer& player) {
    for (const HeroCfg* hero : HeroSystemManager::Ins().GetAllLockedHeros()) {
        // Heroes in any other state of chip progress are passed over, so no pop-up is opened for
        // them.
        if (HeroTool::GetHeroChipProgress(hero->ID).Type != EHeroChipType::Exchange) continue;
        PressCard(player, *hero);
        player.Press("HeroV2/pop_hero/btn_detail");
    }
}

void DeployTheBest(DailyPlayer& player, EFilterType camp) {
    const auto worthOf = [](const auto& hero) { return WorthOf(*hero); };
    // Each round puts the best of the bench in the place of the weakest aboard. With 11 and 8 on
    // the bench and 9 and 7 aboard, 11 replaces 7; then 8 is less than 9 and he stops.
    player.Repeat("the line-up", [&] {
        const HeroList bench = HeroSystemManager::Ins().GetAllUnlockedHeros(camp, true);
        if (bench.empty()) return false;
        const auto best = std::ranges::max(bench, {}, worthOf);
        const auto weakest = std::ranges::min(HeroSystemManager::Ins().GetDressedHero(camp), {}, worthOf);
        // A tie ends it too. Otherwise two heroes of equal worth would change places until Repeat
        // gives up.
        if (WorthOf(*best) <= WorthOf(*weakest)) return false;
        // The list on screen counts from 0 within the camp, while the dressed index runs through
        // the whole line-up. If SlotCount were 10, index 7 would be position 2. The captain has
        // the one place.
        const int position = camp == EFilterType::Captain ? 0 : weakest->GetDressedIndex() % PositionsPerCamp;
        PressCard(player, *best->Config());
        player.Press("HeroV2/pop_hero/btn_equip");
        player.Press(Format("HeroV2/lab_ready/list/{0}/hero", position));
        return true;
    });
}

// Each skill once, round after round, until the points are gone.
void LearnCaptainSkills(DailyPlayer& player, HeroData& captain) {
    player.Press("Captain/tab2");
    player.Repeat("the captain's skills", [&] {
        // Page 1 of the tab's red dot stands for points that are left. It is looked at before a
        // round, not between its skills.
        if (!IsOnPage(*screen::Find("Captain/tab2"), "reddot", 1)) return false;
        for (size_t index = 0; index < captain.Config()->SkilledText.size(); ++index)
            if (UiObject* button = screen::Find(Format("Captain/list_skill/{0}/btn_upgrade", int(index))))
                player.Press(*button);
        return true;
    });
}

void Raise(DailyPlayer& player, HeroData& hero) {
    const bool isCaptain = hero.IsOfCamp(EFilterType::Captain);
    const std::string window = isCaptain ? "Captain" : "HeroInfo";
    // Kept for comparison after the tap. If the level hasn't changed, RaiseHeroes would choose the
    // same hero again and again, so this ends it at once with the hero's id.
    const int level = hero.Lv;
    PressCard(player, *hero.Config());
    player.Press("HeroV2/pop_hero/btn_detail");
    player.Press(window + "/buttons/btn_upgrade");
    if (hero.Lv == level) throw Stuck(Format("hero {0} can't be raised", hero.Cid));
    // Done before the window is closed, as the skills are on another tab of it.
    if (isCaptain) LearnCaptainSkills(player, hero);
    player.Press(window + "/btn_close");
}

// The lowest of the line-up comes first. The others get only the gold that the line-up can't use, and one level on a
// day when he saves for the line-up, as the daily task is worth it.
void RaiseHeroes(DailyPlayer& player) {
    player.Repeat("the upgrades", [&] {
        HeroList heroes = HeroSystemManager::Ins().GetAllUnlockedHeros();
        std::erase_if(heroes, [](const auto& hero) { return !CanRaise(*hero); });
        const auto isAboard = [](const auto& hero) { return hero->GetDressedIndex() >= 0; };
        // If someone aboard can be raised, the others drop out. If nobody aboard can because gold
        // is short, the others get a level only until the daily task is done; after that the list
        // becomes empty and the upgrades end. Without such a shortage, the others are raised as
        // long as they can be.
        if (std::ranges::any_of(heroes, isAboard) || (GoldWantedByCrew() > 0 && IsDone(TaskType::HeroUpgradeTimes)))
            std::erase_if(heroes, std::not_fn(isAboard));
        if (heroes.empty()) return false;
        // One level a round, after which costs, gold and the lowest hero are all worked out again.
        Raise(player, *std::ranges::min(heroes, {}, [](const auto& hero) { return hero->Lv; }));
        return true;
    });
}

bool CanLearn(const TechItem& tech) { return TechLadder::FindObstacle(*tech.Config) == TechObstacle::None; }

// They have no button in the city. The daily task leads there until it is done, so he comes once a day.
bool EnterTechnologies(DailyPlayer& player) {
    for (const NewTaskStruct& task : TaskManager::Ins().TasksOf(SubTaskType::DailyTask).Values()) {
        if (TaskTool::KindOf(GetRow<TaskCfg>(task.TaskID)) != TaskType::PowerUpgrade) continue;
        // A false here also ends LearnTechnologies, even if a technology could be learned.
        if (task.IsCompleted == 1 || !player.Enter("TaskDay")) return false;
        player.Press(*screen::FindTaskButton("PeriodicTask", task.TaskID));
        return true;
    }
    return false;
}

}   // namespace

void GoShopping(DailyPlayer& player) {
    if (!SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Shop)) return;
    player.Press("MainTag/btn1");
    TakeFreeGoods(player);
    OpenHeroBoxes(player);
    // Comes before the daily goods because diamonds may turn into gold, and BuyDailyGoods spends
    // what exceeds the crew's needs.
    SpendDiamonds(player);
    BuyDailyGoods(player);
}

void LearnTechnologies(DailyPlayer& player) {
    player.Repeat("the technologies", [&] {
        // Built again in each round, since learning one technology changes what can be learned
        // next.
        const std::vector<TechSet> rows = TechLadder::Build();
        const auto row = std::ranges::find_if(rows, [](const TechSet& each) {
            return std::ranges::any_of(each.TechItems, CanLearn) || (each.Special && CanLearn(*each.Special));
        });
        // The way through the daily task is taken only when there is something to learn and the
        // window isn't open yet, so later rounds stay in it.
        if (row == rows.end() || (!screen::IsOpen("Technology") && !EnterTechnologies(player))) return false;
        // Rows out of view may have no parts to find, so the list is moved to the row before the
        // search for a red dot. This relies on the list showing the rows in the order of Build.
        static_cast<engine::List*>(screen::Find("Technology/list"))->ScrollTo(int(row - rows.begin()));
        UiObject* button =
            screen::FindBelow("Technology/list", [](UiObject& part) { return IsOnPage(part, "reddot", 1); });
        if (!button) throw Stuck("a technology that he can learn has no red dot");
        player.Press(*button);
        player.Press("TechnologyPop/btn_update");
        return true;
    });
}

void TendCrew(DailyPlayer& player) {
    player.Press("MainTag/btn2");
    // Newcomers come first, so that they can be raised and deployed in the same visit. Deploying
    // comes last because the levels just gained count in WorthOf.
    SummonHeroes(player);
    RaiseHeroes(player);
    for (const EFilterType camp : {EFilterType::Pirate, EFilterType::SeaMonster, EFilterType::Captain})
        DeployTheBest(player, camp);
}

}   // namespace errands
