#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/progress/chest/ChestCountdown.h"
#include "features/progress/chest/ChestRoll.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/progress/tech/TechLadder.h"
#include "features/progress/tech/TechnologyWindow.h"
#include "features/progress/tree/DivineFruitDetailWindow.h"
#include "features/progress/tree/DivineFruitRefineWindow.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/RankBoxCfg.h"
#include "tables/TechnologyCfg.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/tools/CommonTools.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

void Give(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count, ""); }

void EmptySlots() {
    TreasureChestManager& chests = TreasureChestManager::Ins();
    chests.ClearAutoOpenQueue();
    while (!chests.GetChests().empty()) chests.RemoveChest(chests.GetChests().begin()->Key);
}

// One is open, one counts down and one waits.
Args ThreeChests() {
    EmptySlots();
    for (const int id : {1001001, 1001007, 1001010}) TreasureChestManager::Ins().CreateTreasureChest(id);
    ChestCountdown::ReduceCountdown(0, 300);
    ChestCountdown::Unlock(1);
    return {};
}

Args QueuedChest() {
    ThreeChests();
    GetData<PlayerDB>().DiamondMonthCardDeadline = CommonTools::GetUtcTimeStamp() + 100'000;
    TreasureChestManager::Ins().AddTreasureToAutoOpenQueue(2);
    return {};
}

Args LockedChest() {
    EmptySlots();
    TreasureChestManager::Ins().CreateTreasureChest(1001004);
    return {0};
}

Args Opened(int chestId, int cups) {
    GetData<PlayerDB>().CupNum = cups;
    const TreasureChest chest(chestId);
    OpenedChest opened{chest, chest.Config()->NormalReward};
    for (const auto& [chip, count] : RollChest(*chest.Config())) {
        Give(chip, count);
        opened.Items.push_back(GetShopPopItem(chip, count, false));
    }
    return {opened};
}

Args SevenTechnologies() {
    GetData<PlayerDB>().Lv = 4;
    Give(GameConfig::ItemId::Gene, 18);
    for (const int id : {1001, 1002, 1003, 1004, 1005, 1006, 1007, 2001}) TechLadder::Buy(GetRow<TechnologyCfg>(id));
    return {};
}

Args OneTechnology(int id) {
    SevenTechnologies();
    ShowWindow<TechnologyPresenter>();
    return {id, engine::Vector2{420, 1000}};
}

Args Orchard() {
    DivineTreeManager& trees = DivineTreeManager::Ins();
    for (const int id : {160115, 160124, 160133, 160143, 160154, 160164, 160125, 160113, 160214, 160223})
        trees.AddFruit(id, id % 3 + 1);
    int slot = 0;
    for (const int id : {160115, 160124, 160133, 160154})
        trees.EditTree(1).AttachFruit(*trees.GetFruitByCid(id), slot++);
    trees.EditTree(2).AttachFruit(*trees.GetFruitByCid(160214), 0);
    return {0};
}

Args OverTree(engine::Value argument) {
    Orchard();
    ShowWindow<DivineTreeDetailPresenter>(0);
    return {std::move(argument)};
}

Args FullTree() {
    Args args = OverTree(160164);
    DivineTreeManager& trees = DivineTreeManager::Ins();
    trees.EditTree(1).AttachFruit(*trees.GetFruitByCid(160143), 4);
    return args;
}

void ShowTreeTab() { GetWindow<DivineTreeDetailPresenter>()->View().SwitchType(DivineTreeDetailView::Tab::Tree); }
void ChooseSlot() { GetWindow<DivineFruitDetailPresenter>()->OnAttachFruitBtnClick(); }
void ShowResults() { GetWindow<DivineFruitRefinePresenter>()->View().Part("ActMain/btn_notice").FireClick(); }

}   // namespace

std::vector<WindowSample> ProgressSamples() {
    return {
        {"Advertisement", "chest", [] { return Args{Text("R7_AD_Tip3")}; }},
        {"TreasureChest", "three", ThreeChests},
        {"TreasureChest", "queued", QueuedChest},
        {"TreasureChestDetail", "locked", LockedChest},
        {"TreasureChestDetail", "counting",
         [] { return ThreeChests(), Give(GameConfig::ItemId::Diamond, 80), Args{1}; }},
        {"TreasureChestDetail", "waiting", [] { return ThreeChests(), Args{2}; }},
        {"TreasureChestDetail", "queued", [] { return QueuedChest(), Args{2}; }},
        {"BoxReward", "wooden", [] { return Opened(1001001, 0); }, false, {}, 1.5},
        {"BoxReward", "kraken", [] { return Opened(1005001, 1200); }, false, {}, 4},
        {"Technology", "climbing", SevenTechnologies},
        {"TechnologyPop", "next", [] { return OneTechnology(1008); }},
        {"TechnologyPop", "locked", [] { return OneTechnology(2002); }},
        {"TechnologyPop", "owned", [] { return OneTechnology(1004); }},
        {"DivineTree", "orchard", Orchard},
        {"DivineTreeDetail", "fruits", Orchard},
        {"DivineTreeDetail", "skills", Orchard, false, ShowTreeTab},
        {"DivineTreeDetail", "bare", [] { return Args{2}; }},
        {"DivineFruitDetail", "spare", [] { return OverTree(160125); }},
        {"DivineFruitDetail", "choosing", FullTree, false, ChooseSlot},
        {"DivineFruitMix", "mix",
         [] {
             return OverTree(FruitMix{{{160133, 2}, {160143, 1}, {160113, 3}}, {{160114, 2}}});
         }},
        {"DivineFruitRefine", "price", [] { return OverTree(160125); }},
        {"DivineFruitRefine", "results", [] { return OverTree(160164); }, false, ShowResults},
    };
}

}   // namespace tools
