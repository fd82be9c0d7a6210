/*
 * Draws the shop page and connects its buttons to ShopPresenter. OnCreated looks up the parts and
 * binds the fixed buttons; Refresh then fills the stalls, and RefreshTimers renews just the
 * countdowns, box states and navigation marks. Daily goods and resource rows are first turned into
 * a GoodCard by CardOf, which AddGood writes into a list item, so both kinds share one look. The
 * navigation bar and the scroll position follow each other through the table of sections, and
 * _chapterGifts decides whether the first section can be reached.
 */
#include "data/items/SimDataManager.h"
#include "data/player/RankTool.h"
#include "engine/text/Date.h"
#include "features/shop/market/ShopBoxDetailWindow.h"
#include "features/shop/market/ShopPopWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/ui/WindowKit.h"
#include "tables/ItemsCfg.h"
#include "tables/ShopBoxCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/ShopResourceCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/OfferTexts.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

namespace game {

using engine::List;
using engine::UiComponent;

namespace {

struct Section {
    EShopModule Module;
    const char *Button, *Stall;
};
// The order matters to OnShopScroll. Stalls must stand here as they do on the page from top to
// bottom, because the last match wins. ChapterGift has to stay first, since the search skips the
// first entry and handles it apart.
constexpr Section sections[] = {
    {EShopModule::ChapterGift, "btn_chapter", "com_chapter_gift"},
    {EShopModule::Box, "btn_box", "com_box"},
    {EShopModule::Key, "btn_key", "com_key"},
    {EShopModule::Diamond, "btn_diamond", "com_diamond"},
    {EShopModule::Gold, "btn_gold", "com_gold"},
    {EShopModule::DailyShop, "btn_daily", "com_daily_goods"},
    {EShopModule::Chest, "btn_chest", "com_chest"},
};
constexpr TreasureBoxType boxes[] = {TreasureBoxType::Merge_S, TreasureBoxType::Merge_Superior,
                                     TreasureBoxType::Merge_Normal};
constexpr float counterHeight = 64;   // of a stall, below its goods
// Both are in tenths of the full price, so a good at 6 tenths or less, which is 40% off or more,
// gets the sign for a big discount.
constexpr int fullPrice = 10, bigDiscount = 6;

// What a <Good> shows. The pages are in the order of its controllers.
struct GoodCard {
    enum class State { Money, Item, Free, Video, SoldOut };

    std::string Name = {}, Icon = {}, Amount = {};
    int Quality = 0;
    State Sale = State::Money;
    std::string Price = {}, PriceIcon = {};
    std::string Note = {};     // a small line above the price
    std::string Banner = {};   // the bonus
    int Discount = fullPrice;
    bool HasRedDot = false;
};

std::string IconOf(int itemId) { return PathDF::Common + GetRow<ItemsCfg>(itemId).Icon; }

// Expects the final cost. For daily goods the discount is already taken off by
// DailyShopShow::Cost, so it must not be applied again here.
void SetCost(GoodCard& card, const ItemsStruct& cost) {
    card.Sale = GoodCard::State::Item;
    card.Price = ItemPriceText(cost.Id, cost.Num);
    card.PriceIcon = IconOf(cost.Id);
}

// The free take goes before the videos, and without either the card is sold out. With 3 of 5
// videos left the price reads "3/5". Discount is set back to full, so that no reduction is shown
// on something that costs no items.
void SetOffer(GoodCard& card, const FreeOffer& offer) {
    card.Sale = offer.IsFree           ? GoodCard::State::Free
                : offer.VideosLeft > 0 ? GoodCard::State::Video
                                       : GoodCard::State::SoldOut;
    card.Price = offer.IsFree ? Text("Common_Free") : fmt::format("{}/{}", offer.VideosLeft, offer.VideosPerDay);
    card.PriceIcon = PathDF::Common + std::string("setting_tv");
    card.Discount = fullPrice;
    card.HasRedDot = offer.IsFree;
}

GoodCard CardOf(const DailyShopShow& good, EDailyShopType type) {
    const RewardShow reward = RewardTools::GetRewardShowById(good.Id, good.Number);
    GoodCard card{.Name = reward.Name,
                  .Icon = reward.Icon,
                  .Amount = fmt::format("x{}", good.Number),
                  .Quality = reward.Quality,
                  .Discount = good.Discount};
    // A gift's Price is handed to PayTool as a price row, not as an amount, and Sale keeps its
    // default, Money.
    if (type == EDailyShopType::DailyGift)
        card.Price = PayTool::PriceText(good.Price);
    else if (good.CurrencyType == ShopCurrency::Free) {
        const FreeOffer offer = ShopPurchases::GetDiamondOffer();
        SetOffer(card, offer);
        card.HasRedDot = offer.IsLeft();   // also for a video
    } else
        SetCost(card, good.Cost());
    // Comes after the price is set, so that a good with no purchases left shows as sold out
    // whatever it costs. The note on the remaining number is left out for goods that can be bought
    // only once.
    if (good.ResiduesTimes < 1)
        card.Sale = GoodCard::State::SoldOut;
    else if (good.LimitTimes > 1)
        card.Note = Text("Common_Forever_Limit_Buy", good.ResiduesTimes);
    return card;
}

GoodCard CardOf(const ShopResourceCfg& row) {
    GoodCard card{.Name = Text(row.ResourceName), .Quality = GetRow<ItemsCfg>(row.ResourceNum[0]).Quality};
    // By the order of ShopResType these are the diamond and gold rows, whose pictures lie in the
    // shop's own package. Keys and chests use the common icons.
    const bool isOwnPicture = row.ShopType <= int(ShopResType::Gold);
    card.Icon = isOwnPicture ? fmt::format("ui://ShopWin/{}", std::string_view(row.ResourceIcon))
                             : PathDF::Common + row.ResourceIcon;
    // A chest's card names the player's rank in the note and leaves the amount empty.
    if (row.ShopType == int(ShopResType::Chest))
        card.Note = Text(fmt::format("R7RankBoxRank{}", RankTool::GetRankPre()));
    else
        card.Amount = fmt::format("x{}", row.ResourceNum[1]);

    // ResourceType decides how Price is read: for Pay its first value is a price row, for Res it
    // is a pair of item ID and amount. Any other type ignores Price and shows the gold offer.
    if (row.ResourceType == int(EShopPayType::Pay))
        card.Price = PayTool::PriceText(row.Price[0]);
    else if (row.ResourceType == int(EShopPayType::Res))
        SetCost(card, {.Id = row.Price[0], .Num = row.Price[1]});
    else
        SetOffer(card, ShopPurchases::GetGoldOffer());
    if (ShopPurchases::HasExtraReward(row))
        card.Banner =
            Text(row.ExtraType == ShopPurchases::FirstPurchase ? "ShopDiamond_FirstCharge" : "ShopDiamond_ExtraReward",
                 row.ExtraReward[1]);
    return card;
}

// Goods are named after their place, so that tests and the guide can find them.
UiComponent& AddGood(List& list, const GoodCard& card) {
    auto& good = list.TakeItem();
    // The item is already in the list at this point, so Count() - 1 is its own place and the first
    // one becomes "good0".
    good.SetName(fmt::format("good{}", list.Count() - 1));
    good.SetTitle(card.Name);
    good.SetIcon(card.Icon);
    // Qualities start at 1, the controller's pages at 0.
    good.GetController("quality").SetIndex(card.Quality - 1);
    good.GetController("state").SetIndex(int(card.Sale));
    good.GetController("banner").SetIndex(!card.Banner.empty());
    // A sold-out card hides its discount. Otherwise 10 tenths gives page 0, 8 gives page 1 and 6
    // gives page 2; the text for 8 tenths is "-20%".
    const bool isReduced = card.Discount < fullPrice && card.Sale != GoodCard::State::SoldOut;
    good.GetController("discount").SetIndex(!isReduced ? 0 : card.Discount <= bigDiscount ? 2 : 1);
    good.Get("text_amount").SetTitle(card.Amount);
    good.Get("text_price").SetTitle(card.Price);
    good.Get("loader_currency").SetIcon(card.PriceIcon);
    good.Get("text_note").SetTitle(card.Note);
    good.Get("text_banner").SetTitle(card.Banner);
    good.Get("red_dot").SetVisible(card.HasRedDot);
    good.Get("text_discount").SetTitle(fmt::format("-{}%", 100 - card.Discount * 10));
    return good;
}

// Call it once the list is filled: the height of the stall is built on that of the list after
// FitToRows. A list at 80 with a height of 400 makes a stall of 80 + 400 + 64 = 544.
void FitStall(UiComponent& stall, List& goods) {
    goods.FitToRows();
    stall.SetHeight(goods.Y() + goods.Height() + counterHeight);
}

// Shows the keys owned against the keys needed, such as "3/10", with the first number marked when
// it is too small. The red dot appears as soon as the keys suffice, so 10 keys light it for ten.
void SetKeyButton(UiComponent& button, const ShopBoxCfg& box, int needed) {
    const int keys = SimDataManager::Ins().GetResItemNum(box.OpenProp);
    button.SetTitle(Text(needed > 1 ? "SHOP_BOX_BUY_TEN" : "SHOP_BOX_BUYONE"));
    button.SetIcon(IconOf(box.OpenProp));
    button.Get("text_key_price").SetTitle(fmt::format("{}/{}", RedIfShort(keys, keys < needed), needed));
    button.GetController("reddot").SetIndex(keys >= needed);
}

// Shows the two largest units that matter and cuts off the rest without rounding. A day, 2 hours
// and 3 minutes reads as 1 day and 2 hours; 7384 seconds read as 2 hours and 3 minutes; 184
// seconds as 3 minutes and 4 seconds. It expects no negative time, which RefreshTimers sees to.
std::string WaitText(int64_t seconds) {
    const int days = int(seconds / engine::SecondsPerDay), hours = int(seconds % engine::SecondsPerDay / 3600),
              minutes = int(seconds % 3600 / 60);
    return Text("SHOP__BOX_FREETIME1") + (days > 0    ? Text("SHOP__BOX_FREETIME2", days, hours)
                                          : hours > 0 ? Text("SHOP__BOX_FREETIME3", hours, minutes)
                                                      : Text("SHOP__BOX_FREETIME4", minutes, int(seconds % 60)));
}

}   // namespace

// Registers functions under the name "Shop" that the guide can call on an open view. The cast
// holds only as long as the views reached by that name are ShopViews. The lambdas keep action and
// reveal by value, because they run after this function has returned.
void ShopView::OfferToGuide() {
    const auto offer = [](std::string_view name, std::function<engine::Value(ShopView&)> action) {
        CommonTools::AddClassFunc("Shop", name, [action](BaseView& view, const engine::Args&) {
            return action(static_cast<ShopView&>(view));
        });
    };
    // The guide can only point at what is in view.
    const auto reveal = [](ShopView& view, engine::UiObject& part) {
        view._page->Scroll()->SetY(view.ScrollPosOf(EShopModule::Box));
        return engine::Value(&part);
    };
    offer("GetTwoBoxGuide", [reveal](ShopView& view) { return reveal(view, view.BoxPanel(TreasureBoxType::Merge_S)); });
    offer("TwoBoxClickGuide", [](ShopView&) { return engine::Value(); });
    offer("GetSuperBoxGuide",
          [reveal](ShopView& view) { return reveal(view, view.BoxPanel(TreasureBoxType::Merge_S).Get("btn_open")); });
    // Fires the button's own click, so the guide takes the same way as a player, through the
    // handler set in BindBox.
    offer("SuperBoxClickGuide", [](ShopView& view) {
        view.BoxPanel(TreasureBoxType::Merge_S).Get("btn_open").FireClick();
        return engine::Value();
    });
}

void ShopView::OnCreated() {
    _page = &Part<UiComponent>("com_shop");
    _page->On(engine::UiEvents::Scroll, [this] { OnShopScroll(); });
    _resBar.emplace(Part<UiComponent>("ResBar"));
    OnClick("btn_return", &ShopPresenter::OnReturnBtnClick);
    for (const Section& section : sections)
        OnClick(Part<UiComponent>("com_navigation").Get(section.Button),
                [this, module = section.Module] { OnNavigationClick(module); });
    for (const TreasureBoxType type : boxes) BindBox(type);

    _giftList = &_page->Get<List>("com_chapter_gift/list_gift");
    // The row reads _chapterGifts when it is drawn, so SetChapterGift has to store the gifts
    // before it sets the list's count.
    _giftList->SetRow([this](int index, engine::UiObject& card) {
        FillChapterGift(_chapterGifts[size_t(index)], static_cast<UiComponent&>(card));
    });
    _giftLeft = &_page->Get("com_chapter_gift/btn_left");
    _giftRight = &_page->Get("com_chapter_gift/btn_right");
    OnClick(*_giftLeft, [this] { _giftList->SetPage(_giftList->Page() - 1, true); });
    OnClick(*_giftRight, [this] { _giftList->SetPage(_giftList->Page() + 1, true); });
}

// The order counts. Gifts come first, because the navigation depends on whether there are any.
// Filling the stalls changes their heights, so the page is fitted after that, and the chosen
// section is worked out last from the new positions.
void ShopView::Refresh() {
    SetChapterGift(GiftPackTool::GetEnableGiftsByType(EGiftType::ChapterGift));
    for (const TreasureBoxType type : boxes) RefreshBox(type);
    for (const ShopResType type : {ShopResType::Key, ShopResType::Diamond, ShopResType::Gold, ShopResType::Chest})
        RefreshResShop(type);
    RefreshDaily(EDailyShopType::DailyShop);
    RefreshDaily(EDailyShopType::DailyGift);
    RefreshTimers();
    _page->Scroll()->FitContent();
    OnShopScroll();
}

void ShopView::RefreshTimers() {
    const std::string countdown = DailyRefreshText();
    Stall("com_daily_goods").Get("text_countdown").SetTitle(countdown);
    Stall("com_daily_gift").Get("text_countdown").SetTitle(countdown);
    // Merge_S is left out, as its panel has no video button and so no wait to show.
    for (const TreasureBoxType type : {TreasureBoxType::Merge_Normal, TreasureBoxType::Merge_Superior}) {
        const int64_t wait = ShopManager::Ins().GetAdWaitSeconds(type);
        // A negative wait gives page 0, while 0 and above give page 1 with the countdown, so the
        // last second is still shown as waiting.
        BoxPanel(type).GetController("state").SetIndex(wait >= 0);
        if (wait >= 0) BoxPanel(type).Get("text_box_time").SetTitle(WaitText(wait));
    }
    RefreshNavigation();
}

void ShopView::OnNavigationClick(EShopModule section) {
    // Without gifts the stall is hidden, so there is no place to scroll to and a tip is shown
    // instead.
    if (section == EShopModule::ChapterGift && _chapterGifts.empty())
        return SimTools::ShowStringTipHud("Tips_giftpack_error_1");
    _page->Scroll()->SetY(ScrollPosOf(section), true);
}

void ShopView::Scroll(float share) { _page->Scroll()->SetFractionY(share); }

// Merge_S has separate buttons for one and ten, so their counts are fixed here. The other panels
// have a single open button, which RefreshBox labels for one or ten by the keys owned, and a
// second one for the video.
void ShopView::BindBox(TreasureBoxType type) {
    UiComponent& panel = BoxPanel(type);
    OnClick(panel.Get("btn_info"), [type] { ShowWindow<ShopBoxDetailPresenter>(type); });
    if (type == TreasureBoxType::Merge_S) {
        OnClick(panel.Get("btn_open"), &ShopPresenter::OpenTreasureBox, type, 1);
        OnClick(panel.Get("btn_open10"), &ShopPresenter::OpenTreasureBox, type, 10);
    } else {
        OnClick(panel.Get("btn_open"), &ShopPresenter::OpenTreasureBox, type, 0);
        OnClick(panel.Get("btn_ad"), &ShopPresenter::OpenBoxByAd, type);
    }
}

void ShopView::RefreshBox(TreasureBoxType type) {
    const ShopManager& shop = ShopManager::Ins();
    UiComponent& panel = BoxPanel(type);
    const ShopBoxCfg* box = ShopData::GetCfgByBoxType(type);
    // A box type without a config row hides its panel, and nothing else in it is touched.
    panel.SetVisible(box);
    if (!box) return;
    auto* openTen = panel.Child<UiComponent>("btn_open10");
    if (openTen) SetKeyButton(*openTen, *box, 10);
    // Only for panels without a button for ten: there the one button switches over when the keys
    // suffice. With 12 keys it reads "12/10", with 9 it reads "9/1".
    const bool opensTen = !openTen && SimDataManager::Ins().GetResItemNum(box->OpenProp) >= 10;
    SetKeyButton(panel.Get<UiComponent>("btn_open"), *box, opensTen ? 10 : 1);
    panel.Get("text_residues").SetTitle(Text("SHOP_BOX_BUYTIME", shop.GetBoxTimes(type), box->BuyTimes));
    const std::vector<int> least = shop.GetLeastTimes(type);
    // An empty list clears the text, so that nothing stays from an earlier refresh.
    panel.Get("text_least")
        .SetTitle(least.empty() ? ""
                                : Text("SHOP_Hero_BOX_BAODI1", fmt::format("[color=#ECD000]{}[/color]", least[0])));
}

void ShopView::RefreshDaily(EDailyShopType type) {
    const bool isGift = type == EDailyShopType::DailyGift;
    UiComponent& stall = Stall(isGift ? "com_daily_gift" : "com_daily_goods");
    auto& list = stall.Get<List>("list");
    // The list is emptied first, so the names given by AddGood start again at "good0".
    list.ReturnAll();
    for (const DailyShopShow& good : ShopPurchases::GetDailyGoods(type))
        OnClick(AddGood(list, CardOf(good, type)), isGift ? &ShopPresenter::ClickGift : &ShopPresenter::ClickGoods,
                good);
    FitStall(stall, list);
}

void ShopView::RefreshResShop(ShopResType type) {
    // Follows the values of ShopResType, which begin at 1: Diamond is 1 and takes entry 0, Chest
    // is 4 and takes entry 3. A new type needs its stall at the matching place, or the index runs
    // past the end.
    constexpr const char* stalls[] = {"com_diamond", "com_gold", "com_key", "com_chest"};
    UiComponent& stall = Stall(stalls[int(type) - 1]);
    auto& list = stall.Get<List>("list");
    list.ReturnAll();
    for (const ShopResourceCfg* row : ShopManager::Ins().GetUnlocked(type))
        OnClick(AddGood(list, CardOf(*row)), &ShopPresenter::ClickResource, row);
    FitStall(stall, list);
}

void ShopView::SetChapterGift(std::vector<GiftStruct> gifts) {
    // Has to be compared before the new gifts replace the old. While the number stays the same the
    // player keeps the page they were on; when it changes, that page may be gone, so the list
    // returns to the first.
    const bool isSameOffer = gifts.size() == _chapterGifts.size();
    _chapterGifts = std::move(gifts);
    _giftList->SetCount(int(_chapterGifts.size()));
    if (!isSameOffer) _giftList->SetPage(0);
    Stall("com_chapter_gift").SetVisible(!_chapterGifts.empty());
    UpdateChapterArrows();
}

// Config must not be null. The click handler gets the address of the row, so the row has to live
// as long as the card can be clicked.
void ShopView::FillChapterGift(const GiftStruct& gift, UiComponent& card) {
    const ShopGiftPackCfg& row = *gift.Config;
    card.SetName(fmt::format("gift{}", row.ID));
    card.SetTitle(Text(row.Name));
    card.Get("loader_chapter_gift").SetIcon(fmt::format("ui://ShopWin/{}", std::string_view(row.Bg)));
    card.Get("text_title_discount")
        .SetTitle(fmt::format("[size=44]{}[/size]\n{}", Text(row.Discount), Text("chapter_gift_value")));
    RewardList::Fill(card.Get<List>("list_item"), gift.RwdDic);

    auto& button = card.Get<UiComponent>("btn_buy");
    SetGiftPrice(button, card.Get("title_old"), row);
    OnClick(button, &ShopPresenter::BuyChapterGift, &row);
}

// With three gifts, page 0 shows only the right arrow, page 1 both and page 2 only the left. An
// empty list hides both, because 0 is not below -1.
void ShopView::UpdateChapterArrows() {
    _giftLeft->SetVisible(_giftList->Page() > 0);
    _giftRight->SetVisible(_giftList->Page() < _giftList->Count() - 1);
}

void ShopView::RefreshNavigation() {
    const auto setStatus = [this](const char* button, const char* page) {
        Part<UiComponent>("com_navigation").Get<UiComponent>(button).GetController("status").SetPage(page);
    };
    setStatus("btn_chapter", _chapterGifts.empty() ? "off" : "normal");
    setStatus("btn_box", ShopManager::Ins().IsAnyAdReady() ? "red" : "normal");
    setStatus("btn_gold", ShopPurchases::GetGoldOffer().IsFree ? "red" : "normal");
    // The daily goods include the free diamonds, so this mark follows that offer and stays while
    // videos are left. The gold mark goes out once the free take is used.
    setStatus("btn_daily", ShopPurchases::GetDiamondOffer().IsLeft() ? "red" : "normal");
}

// The chosen section is the last one that begins in the upper quarter of the view, or the last of all at the page's
// end.
void ShopView::OnShopScroll() {
    const engine::ScrollPane& scroll = *_page->Scroll();
    // Stalls near the end may never reach the upper quarter, since the page cannot scroll further.
    // Without this case the last button could not be chosen.
    if (scroll.IsAtBottom()) return Choose(EShopModule::Chest);
    EShopModule chosen = _chapterGifts.empty() ? EShopModule::Box : EShopModule::ChapterGift;
    // With the page at 900 and a view of 1000 the limit is 900 + 250 = 1150: a stall at 1100
    // counts, one at 1200 does not yet. ChapterGift is skipped because the line above has already
    // chosen it if there are gifts.
    for (const Section& section : std::span(sections).subspan(1))
        if (Stall(section.Stall).Y() <= scroll.Y() + scroll.ViewHeight() / 4) chosen = section.Module;
    Choose(chosen);
}

// Sets every button, not just the new one, so that the one chosen before is switched off.
void ShopView::Choose(EShopModule chosen) {
    auto& bar = Part<UiComponent>("com_navigation");
    for (const Section& section : sections)
        bar.Get<UiComponent>(section.Button).GetController("style").SetIndex(section.Module == chosen);
}

// A module missing from the table gives 0, the top of the page. Positions are read anew at each
// call, as they move when stalls above grow or shrink.
float ShopView::ScrollPosOf(EShopModule module) const {
    const auto* section = std::ranges::find(sections, module, &Section::Module);
    return section == std::end(sections) ? 0 : Stall(section->Stall).Y();
}

// Any type other than Merge_S and Merge_Superior falls to the normal box, so a new type needs a
// case of its own here.
UiComponent& ShopView::BoxPanel(TreasureBoxType type) const {
    return Stall(type == TreasureBoxType::Merge_S          ? "com_box/box_s"
                 : type == TreasureBoxType::Merge_Superior ? "com_box/box_superior"
                                                           : "com_box/box_normal");
}

}   // namespace game
