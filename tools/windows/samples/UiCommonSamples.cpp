#include "data/SimDataManager.h"
#include "engine/math/Vector.h"
#include "framework/define/ItemsStruct.h"
#include "framework/table/TableManager.h"
#include "tables/ItemsCfg.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/windows/ConfirmDialogWindow.h"

namespace tools {

using namespace game;

namespace {

constexpr int gold = 100001, diamonds = 100002, tickets = 100003, experience = 100004, bronzeKey = 100129,
              silverKey = 100130, goldKey = 100131;

// A player who has collected for some weeks, but whose level stays.
engine::Args FillBackpack() {
    for (const ItemsCfg& item : TableManager::Ins().GetTable<ItemsCfg>())
        if (item.ID != experience) SimDataManager::Ins().ChangeResItemNum(item.ID, 12 + item.ID % 7 * 130, "");
    return {};
}

std::vector<RewardShow> Rewards() {
    std::vector<RewardShow> rewards;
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
    const std::function<void()> nothing = [] {};
    return {
        {"Backpack", "full", FillBackpack},
        {"City", "rich", FillBackpack},
        {"CommonRules", "",
         [] {
             return Args{std::string("Rules"), std::string("Five heroes fight at a time.\n\nWhoever loses all of them "
                                                           "loses the battle.\n\nEach victory brings trophies.")};
         }},
        {"ConfirmDialog", "tick",
         [] {
             return Args{ConfirmDialog{.Title = "Set sail?",
                                       .Desc = "The crew is tired. Do you want to go on anyway?",
                                       .IsShowCheckBox = true,
                                       .CheckBoxTitle = "Don't ask again today"}};
         }},
        {"ConfirmDialog", "confirm",
         [] { return Args{ConfirmDialog{.Title = "Set sail?", .Desc = "The wind is good.", .OnlyConfirm = true}}; }},
        {"GoodsTips", "",
         [=] {
             FillBackpack();
             return Args{nothing, ItemsStruct{TableManager::Ins().GetTableData<ItemsCfg>(bronzeKey), bronzeKey, 20}};
         }},
        {"PopUp", "",
         [] {
             return Args{engine::Vector2{540, 700}, std::string("A key for wooden and iron chests")};
         }},
        {"ProsperityUpgrade", "",
         [] {
             return Args{7, RewardMap{{gold, 600}, {diamonds, 20}, {silverKey, 1}}};
         }},
        {"ResLackPop", "",
         [=] {
             return Args{diamonds, 120, nothing};
         }},
        {"ResPop", "",
         [] {
             return Args{silverKey, false};
         }},
        {"RewardPop", "",
         [=] {
             return Args{Rewards(), nothing};
         }},
        {"TipHud", "",
         [] {
             SimTools::ShowStringTipHud(Tip{.Content = "Not enough diamonds", .Time = 5});
             return Args{};
         }},
    };
}

}   // namespace tools
