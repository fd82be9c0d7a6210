// The errands that cost nothing, or only items that have no other use.
#include "support/daily/Errands.h"

#include "data/DataManager.h"
#include "data/items/SimDataManager.h"
#include "engine/text/Format.h"
#include "engine/ui/UiPath.h"
#include "features/activity/gift/EndlessGiftPrice.h"
#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "features/ladder/R7RankTools.h"
#include "features/level/idle/AFKTool.h"
#include "features/progress/chest/ChestCountdown.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/shop/offers/DailyGifts.h"
#include "features/system/mail/MailManager.h"
#include "features/task/SevenDayGift.h"
#include "features/task/TaskManager.h"
#include "features/task/checkin/CheckInStrip.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "support/daily/DailyPlayer.h"
#include "tables/ItemsCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/items/BackpackWindow.h"

using namespace game;
using namespace std::chrono_literals;
using engine::FindPart;
using engine::Format;
using engine::UiObject;
using screen::IsOnPage;
using screen::IsOpen;

namespace errands {

namespace {

void PressChest(DailyPlayer& player, int slot) { player.Press(Format("TreasureChest/list_chest/{0}", slot)); }

// Claims one finished task after another until no button is left, then the boxes. The boxes come
// last so that those which the claims have just made available are taken too.
void ClaimTasksAndBoxes(DailyPlayer& player, std::string_view window) {
    player.Repeat(window, [&] {
        player.Step(0.5s);   // the rows close up after a claim
        UiObject* button = screen::FindBelow(window, [](UiObject& part) {
            // The pages of "state" are numbered one below the values of TaskState, and those of
            // the boxes one below TaskBoxState.
            return part.Name() == "btn_task" && IsOnPage(part, "state", int(TaskState::Completed) - 1);
        });
        if (button) player.Press(*button);
        return button != nullptr;
    });
    PressAll(player, window, [](UiObject& part) {
        return part.Name().starts_with("box") && IsOnPage(part, "state", int(TaskBoxState::Available) - 1);
    });
}

void DigForTreasure(DailyPlayer& player) {
    player.Repeat("the treasure hunt", [&] {
        // The price is asked again before each dig. At a price of 2, five items pay for two digs
        // and one is left over.
        const ItemsStruct price = ActiveFindTreasureTool::GetPrice(*ActiveFindTreasureTool::CurActiveTemplateCfg(),
                                                                   FindTreasureDrawNum::Once);
        if (Held(price.Id) < price.Num) return false;
        player.Press("ActiveFindTreasure/btn_start_1times");
        // The next dig has to wait until the mask over the window is gone.
        player.Await("the prize", [] { return !screen::Find("ActiveFindTreasure/mask"); });
        player.Settle();
        return true;
    });
    PressAll(player, "ActiveFindTreasure/progress_bar", [](UiObject& stage) { return IsOnPage(stage, "isRed", 1); });
}

void TakeChainGifts(DailyPlayer& player) {
    PressAll(player, "EndlessGift/list", [](UiObject& button) {
        // Both tests are needed: a red dot alone doesn't say that the gift is free.
        return IsOnPage(button, "reddot", 1) && IsOnPage(button, "state", int(EndlessGiftPrice::Free));
    });
}

// Acts on whichever of these windows the last press has opened, and does nothing if it was
// another.
void JoinOpenActivity(DailyPlayer& player) {
    if (IsOpen("ActiveFindTreasure")) DigForTreasure(player);
    if (IsOpen("ActiveSeasonPass")) player.Press("ActiveSeasonPass/btn_getAll");
    if (IsOpen("EndlessGift")) TakeChainGifts(player);
}

// A city button leads to one activity, or to a hub with several. Returns null past the last.
UiObject* FindHubButton(int index) {
    // The two kinds of hub name their buttons differently, but both count from 0.
    UiObject* tab = screen::Find(Format("ActiveTag/list/{0}", index));
    return tab ? tab : screen::Find(Format("ActiveSum/btn_{0}", index));
}

void VisitActivities(DailyPlayer& player, const std::string& entry) {
    // Each round enters again because the last one ended in the harbour. If the entry leads
    // straight to an activity, no button is found at index 0 and that activity is handled at once.
    // A hub with three buttons is entered three times.
    for (int index = 0; player.Enter(entry); ++index) {
        if (UiObject* button = FindHubButton(index)) player.Press(*button);
        JoinOpenActivity(player);
        // Looked up before he leaves, while the hub can still be found on the screen.
        const bool hasMore = FindHubButton(index + 1) != nullptr;
        player.GoToHarbour();
        if (!hasMore) return;
    }
}

}   // namespace

// Opens the chests that are ready, then sets the next one counting down. The list is held by
// reference, so the second half sees what the first has changed.
void OpenChests(DailyPlayer& player) {
    const auto& chests = TreasureChestManager::Ins().GetChests();
    for (const int slot : chests.Keys())
        if (chests.Find(slot)->State == ETreasureChestState::Open) PressChest(player, slot);
    // A slot of 0 or more means that a chest is counting already, and then no other is started.
    if (chests.empty() || ChestCountdown::CountingSlot() >= 0) return;
    PressChest(player, chests.Keys().front());
    if (IsOpen("TreasureChestDetail")) player.Press("TreasureChestDetail/btn_unlock");
}

void ReadMail(DailyPlayer& player) {
    // The red dot is asked first, so the window isn't opened for nothing.
    if (!MailManager::Ins().CheckRedDot() || !player.Enter("Mail")) return;
    player.Repeat("the mail", [&] {
        UiObject* mail =
            screen::FindBelow("MailList/list_mail", [](UiObject& row) { return IsOnPage(row, "reddot", 1); });
        // The search starts afresh after each mail, and the errand ends when no row has a red dot.
        if (!mail) return false;
        player.Press(*mail);
        if (screen::Find("Mail/btn_receive")) player.Press("Mail/btn_receive");
        // The mail may have closed by itself after the claim.
        if (IsOpen("Mail")) player.Press("Mail/btn_close");
        return true;
    });
}

// The window takes his claim as it does when it pops up.
void CheckIn(DailyPlayer& player) {
    if (CheckInStrip::CanCheckIn()) player.Enter("CheckIn7");
}

void CollectIdleRewards(DailyPlayer& player) {
    if (AFKTool::GetUnits(false) > 0 && player.Enter("AFK")) player.Press("AFK/btn_get");
}

void Patrol(DailyPlayer& player) {
    // A patrol is paid with one item of the first kind in the setting, or else with enough
    // tickets. This is asked again for each press of the confirm button, since the one before may
    // have used up the last.
    const auto canPay = [] {
        return Held(DataManager::GlobalInt("PatrolTicketConsumption", 0)) > 0 ||
               Held(GameConfig::ItemId::Ticket) >= DataManager::GlobalInt("PatroCostAndReward");
    };
    if (!canPay() || !player.Enter("AFK")) return;
    player.Press("AFK/btn_quick");
    PressAll(player, "MainLevelPatrol", [&](UiObject& part) {
        return part.Name() == "btn_confirm" && IsOnPage(part, "color", "gold") && canPay();
    });
}

void ClaimRankRewards(DailyPlayer& player) {
    if (!R7RankTools::GetRankCabGetReward()) return;
    player.Press("MainLevel/cup");
    PressAll(player, "R7Rank/list_rank", [](UiObject& card) {
        // The button itself doesn't tell whether the reward can be had. The state is on its
        // parent, which must also show an item.
        return card.Name() == "n18" && IsOnPage(*card.Parent(), "status", int(RankItemState::Normal)) &&
               FindPart(*card.Parent(), "item1");
    });
}

void ClaimDailyTasks(DailyPlayer& player) {
    // The entry is called TaskDay, but the window that it opens is found as PeriodicTask.
    if (player.Enter("TaskDay")) ClaimTasksAndBoxes(player, "PeriodicTask");
}

void ClaimFirstWeek(DailyPlayer& player) {
    if (!player.Enter("Task7Day")) return;
    for (int day = 1; day <= TaskManager::GetUnlockedDays(); ++day) {
        // Days count from 1 and the list from 0, so day 3 is list_btn/2.
        player.Press(Format("SevenDayTask/list_btn/{0}", day - 1));
        if (SevenDayGift::HasRedDot(day)) {
            player.Press("SevenDayTask/btn_mod2");
            // He takes the day's gift only if its price is 0.
            if (SevenDayGift::GetGift(day)->Config->Price[1] == 0) player.Press("SevenDayTask/btn_gift");
        }
        // Returns from the page with the gift to the one with the tasks, which the claims below
        // need.
        player.Press("SevenDayTask/btn_mod1");
        ClaimTasksAndBoxes(player, "SevenDayTask");
    }
}

void ClaimFreeGifts(DailyPlayer& player) {
    if (!player.Enter("DailyGiftPack")) return;
    // The tabs are numbered from 1 in the order of the enum, so its first type belongs to
    // btn_gift1.
    for (int tab = 1; const DailyGiftPackType type : engine::ValuesOf<DailyGiftPackType>()) {
        player.Press(Format("DailyGiftPack/btn_gift{0}", tab++));
        for (const GiftStruct& gift : DailyGifts::GetGifts(type))
            if (gift.ResidueNum > 0 && DailyGifts::IsFreeNow(*gift.Config))
                player.Press(Format("DailyGiftPack/gift{0}/btn_buy", gift.Config->Stall));
    }
}

void ClaimSeasonPass(DailyPlayer& player) {
    if (player.Enter("ArenaSeasonPass"))
        PressAll(player, "ArenaSeasonPass/list", [](UiObject& cell) { return IsOnPage(cell, "state", "ready"); });
}

void VisitFestival(DailyPlayer& player) {
    // The ids are gathered before the first visit, so that no entry is held while he moves between
    // screens.
    std::vector<std::string> ids;
    for (const ECityListType list : {ECityListType::Up, ECityListType::Left, ECityListType::Right})
        for (const CityEntry* entry : CityEntries::OfList(list))
            if (entry->Id.starts_with(CommonConfig::ActiveBtn)) ids.push_back(entry->Id);
    for (const std::string& id : ids) VisitActivities(player, id);
}

// From a choice of supplies he takes the third, a key.
void EmptyBag(DailyPlayer& player) {
    namespace Type = GameConfig::ResourceType;
    // Each round opens one kind of box and starts again from a new list, since the contents can
    // change what the bag shows and where.
    player.Repeat("the bag", [&] {
        const std::vector<ItemsStruct> items = BackpackPresenter::ShownItems();
        const auto box = std::ranges::find_if(items, [](const ItemsStruct& item) {
            return item.Num > 0 && (item.Config->Type == Type::ChipBox || item.Config->Type == Type::SelectDrop);
        });
        if (box == items.end() || !player.Enter("Bag")) return false;
        // The position among the shown items is also the position in the window's list.
        player.Press(Format("Backpack/list_content/{0}", int(box - items.begin())));
        if (box->Config->Type == Type::SelectDrop) {
            for (const char* path :
                 {"PropSelectInfo/btn_submit", "PropSelect/list_item/2/plus", "PropSelect/btn_submit"})
                player.Press(path);
        } else {
            // Such a box opens one of two windows, and the button that is there tells which.
            player.Press(screen::Find("ResPop/btn_open") ? "ResPop/btn_open" : "ResPop/confirm_btn");
        }
        // The next round enters the bag from the harbour again.
        player.GoToHarbour();
        return true;
    });
}

}   // namespace errands
