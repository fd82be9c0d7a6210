/*
 * Builds samples of the city, the backpack and the shared dialogs, tips and reward windows. Work
 * that only needs data, such as FillBackpack or OpenEverything, happens while the arguments are
 * made; work on controls, such as ShowEquipment or ShowCityFlight, sits in a callback that fetches
 * the open window. The samples write to the same player data and city entries, and nothing here
 * restores them, so a new sample should set up what it depends on.
 */
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/math/Vector.h"
#include "engine/ui/control/List.h"
#include "features/activity/OperationActivityManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "features/shop/offers/GiftPackPushManager.h"
#include "framework/define/GameConfig.h"
#include "framework/define/ItemsStruct.h"
#include "framework/table/Rows.h"
#include "framework/table/TableManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/EquipCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/TimeGiftPackCfg.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace tools {

using namespace game;

namespace {

constexpr int gold = 100001, diamonds = 100002, tickets = 100003, experience = 100004, bronzeKey = 100129,
              silverKey = 100130, goldKey = 100132, welcomeChest = 100131, powderMonkey = 506001, choicePack = 100201;

// A player who has collected for some weeks, but whose level and crew stay.
engine::Args FillBackpack() {
    // The amount follows from the ID and runs from 12 to 792 in steps of 130: 100002 leaves 0 when
    // divided by 7 and gets 12, while 100001 leaves 6 and gets 12 + 780 = 792. It is a change and
    // not a total, so a second call adds the same amounts again. Experience and hero cards are
    // skipped to keep level and crew, and so are the week to forever VIP cards, both ends
    // included, and random drops.
    for (const ItemsCfg& item : TableManager::Ins().GetTable<ItemsCfg>())
        if (item.ID != experience &&
            (item.ID < GameConfig::ItemId::VipWeekCard || item.ID > GameConfig::ItemId::VipForeverCard) &&
            item.Type != GameConfig::ResourceType::HeroCard && item.Type != GameConfig::ResourceType::RandomDrop)
            SimDataManager::Ins().ChangeResItemNum(item.ID, 12 + item.ID % 7 * 130, "");
    return {};
}

// The marks that only equipment has.
void ShowEquipment() {
    BackpackView& view = GetWindow<BackpackPresenter>()->View();
    // The items below go straight into the list control and not through the player's stock, so the
    // notice for an empty backpack has to be hidden by hand.
    view.Part("ActMain/text_empty").SetVisible(false);
    // Six items spread the marks so that they can be told apart: the quality level runs from -2 to
    // 3, the level from 9 to 54 and the state through 1, 2, 0 twice. Only the fourth has a red
    // dot, the fifth and sixth have the green arrow, and the even ones show their info.
    for (int quality = 1; quality <= 6; ++quality) {
        const EquipCfg equip{.ID = quality, .Icon = "icon_crown", .Quality = quality, .QualityLv = quality - 3};
        BackpackView::SetItemLabel(view.Part<engine::List>("ActMain/list_content").TakeItem<engine::Button>(), equip,
                                   {.Level = quality * 9,
                                    .State = quality % 3,
                                    .Reddot = quality == 4,
                                    .GreenArrow = quality > 4,
                                    .ShowInfo = quality % 2 == 0});
    }
}

void ShowCityFlight() {
    CityView& view = GetWindow<CityPresenter>()->View();
    view.RefreshArenaBtn(BtnState::ShowRedPonit);
    // The flight runs on by itself; this function returns without waiting for its end.
    Detach(view.EffectFlyToBtn({200, 1000}, {800, 500}));
}

// Every feature that a player can open, with a season, an activity and a special offer running.
engine::Args OpenEverything() {
    PlayerDB& player = GetData<PlayerDB>();
    // Raises a low level to 20 but never lowers one: 12 becomes 20, and 35 stays 35.
    player.Lv = std::max(player.Lv.Get(), 20);
    player.CupNum = player.MaxCupNum = 1310;
    // Level and trophies are already set here, so the unlock state is worked out from the new
    // values.
    SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState();
    ArenaSeasonPassManager::Ins().CheckUpdateSeason();
    OperationActivityManager::Ins().UpdateAllOperationActivites();
    GiftPackPushManager::Ins().AddPushPack(GetRow<TimeGiftPackCfg>(1011));
    // Follows the season, activity and gift pack calls, so that the entries are refreshed with all
    // three in place.
    CityEntries::RefreshAll();
    // The city window must exist by now, although this function also supplies its arguments.
    GetWindow<CityPresenter>()->RefreshTrophyView();
    return {};
}

// More entries than the game ever shows at once.
engine::Args CrowdCity() {
    using enum ECityListType;
    // Shared by all calls of `add` through the reference capture; it numbers the entries from 1 to
    // 22, which keeps their IDs distinct.
    int count = 0;
    const auto add = [&](ECityListType list, std::string icon, std::string titleKey, bool isCounting = false) {
        // Members are initialised in order, so `.Id` raises the count before HasRedDot copies it.
        // Each entry thus keeps its own number, and entries 1, 4, 7 and so on to 22 have a red
        // dot. RemainSeconds names std::function because a lambda and nullptr have no common type
        // for the conditional; it returns the same 200,000 seconds each time, a little over two
        // days, so the time does not run down.
        CityEntries::Register({.Id = fmt::format("Sample{}", ++count),
                               .List = list,
                               .HasRedDot = [count] { return count % 3 == 1; },
                               .RemainSeconds = isCounting ? std::function<int64_t()>([] { return 200'000; }) : nullptr,
                               .Progress =
                                   [] {
                                       return CityProgress{12, 40, 100};
                                   },
                               .Icon = std::move(icon),
                               .TitleKey = std::move(titleKey)});
    };
    // Only the last three of the ten, with i from 7 to 9, show a remaining time.
    for (int i = 0; i < 10; ++i) add(Left, "icon_gift", "SYSTEM_DAILYGIFTPACK", i > 6);
    for (int i = 0; i < 4; ++i) add(RightTop, "icon_mail", "SYSTEM_MAIL");
    for (int i = 0; i < 4; ++i) add(Right, "icon_task", "SYSTEM_TASKDAY");
    add(Up, "icon_map", "SYSTEM_GIFTPACKPUSH", true);
    add(SeasonPass, "", "SYSTEM_ARENASEASONPASS");
    add(Vip, "", "");
    add(NoAd, "", "");
    return {};
}

std::vector<RewardShow> Rewards() {
    std::vector<RewardShow> rewards;
    // Only the first entry names std::pair. That fixes the element type of the list, and the bare
    // braces after it are converted to it.
    for (const auto& [id, count] : {std::pair(gold, 2500),
                                    {diamonds, 80},
                                    {tickets, 5},
                                    {bronzeKey, 3},
                                    {silverKey, 2},
                                    {goldKey, 1},
                                    {1001001, 1}})
        rewards.push_back(RewardTools::GetRewardShowById(id, count));
    return rewards;
}

}   // namespace

std::vector<WindowSample> UiCommonSamples() {
    using engine::Args;
    // The samples that use this capture it by copy, since they outlive this function.
    const engine::Callback<void()> nothing = [] {};
    return {
        {"City", "open", OpenEverything},
        {"Backpack", "full", FillBackpack},
        {"Backpack", "equipment", [] { return Args{}; }, false, ShowEquipment},
        {"City", "rich", FillBackpack},
        {"City", "flight", [] { return Args{}; }, false, ShowCityFlight},
        {"CommonRules", "",
         [] {
             return Args{Text("HUNT_PIRATE"), Text("HUNT_RULES")};
         }},
        {"ConfirmDialog", "tick",
         [] {
             return Args{ConfirmDialog{.Title = Text("Commom_InformationTitle"),
                                       .Desc = Text("ITEM_ARENA_TICKET_TIPS"),
                                       .IsShowCheckBox = true,
                                       .CheckBoxTitle = Text("Common_Get_Rewards_Before")}};
         }},
        {"ConfirmDialog", "confirm",
         [] {
             return Args{ConfirmDialog{
                 .Title = Text("Commom_InformationTitle"), .Desc = Text("ITEM_TICKET_TIPS"), .OnlyConfirm = true}};
         }},
        {"GoodsTips", "",
         [=] {
             // Fills the stock behind the window; the 20 in the next line is passed separately and
             // does not come from that stock.
             FillBackpack();
             return Args{ItemsStruct{TableManager::Ins().GetTableData<ItemsCfg>(bronzeKey), bronzeKey, 20}, nothing};
         }},
        {"FuncPushMask", "", [] { return Args{}; }},
        {"MainTag", "", [] { return Args{}; }},
        {"RewardAnim", "",
         [] {
             // The window gets no arguments. The change of stock itself carries the starting point
             // of the flight, and it is made before the window receives its empty arguments.
             SimDataManager::Ins().ChangeResItemNum(silverKey, 8, "", {.FlyFrom = {{540, 900}}, .IsUpSpring = true});
             return Args{};
         }},
        {"PlayerInfo", "", [] { return Args{}; }},
        {"PopUp", "",
         [] {
             return Args{engine::Vector2{540, 700}, Text("ITEM_KEY_SILVER_TIPS")};
         }},
        {"ProsperityUpgrade", "",
         [] {
             return Args{7, RewardMap{{gold, 600}, {diamonds, 20}, {silverKey, 1}}};
         }},
        {"PropSelectInfo", "",
         [] {
             return Args{choicePack, true};
         }},
        {"PropSelect", "",
         [] {
             FillBackpack();
             return Args{choicePack};
         }},
        {"ResLackPop", "",
         [=] {
             return Args{diamonds, 120, nothing};
         }},
        {"ResPop", "",
         [] {
             // The same window as in the "chest" sample further down, which passes a chest and
             // true instead.
             return Args{silverKey, false};
         }},
        {"RewardPop", "",
         [=] {
             return Args{Rewards(), nothing};
         }},
        {"ResPop", "chest",
         [] {
             return Args{welcomeChest, true};
         }},
        {"SeniorReward", "", [] { return Args{powderMonkey}; }},
        {"SeniorReward", "chips",
         [] {
             const HeroCfg& hero = GetRow<HeroCfg>(powderMonkey);
             // HeroToChip holds an item ID and then an amount. Adding two more than that amount
             // means an amount of 10 gives 12 chips. The arguments equal those of the sample
             // above, so only the stock sets the two apart.
             SimDataManager::Ins().ChangeResItemNum(hero.HeroToChip[0], hero.HeroToChip[1] + 2, "");
             return Args{powderMonkey};
         }},
        {"TipHud", "",
         [] {
             // The tip is requested here, while the arguments are made, and they stay empty
             // because the text and the time of 5 travel in the Tip.
             SimTools::ShowStringTipHud(Tip{.Content = Text("Common_Get_Rewards_Before"), .Time = 5});
             return Args{};
         }},
        {"City", "crowded", CrowdCity},   // last, because its entries stay
    };
}

}   // namespace tools
