/*
 * Shows the day's challenge and lets the player start a run, get more attempts and take score
 * boxes. The presenter changes data through the rules class and then calls the view's refresh
 * methods, which read the shared daily block anew and keep no copy of it. A day change refreshes
 * the buffs, boxes and main button, while a resource change refreshes just the button. The
 * purchase and confirm panels are parts of the same window: ShowPanel opens them, and the handlers
 * made by OnPanelClick close them.
 */
#include "features/level/challenge/DailyChallengeWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/DailyChallengeData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/level/challenge/DailyChallengeManager.h"
#include "features/shop/ADTool.h"
#include "features/shop/offers/GetTicketWindow.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/FightDayCfg.h"
#include "tables/MapTitleCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XMonsterCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/rewards/BoxPreview.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/OfferTexts.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>

namespace game {

using engine::UiComponent;
using Rules = DailyChallengeManager;
namespace Config = GameConfig::DailyChallengeConfig;
namespace Reason = TAEvents::NewResChangeReason;

namespace {

// Its number matters too: RefreshBuffList uses it to limit how many buffs are shown.
constexpr Rules::Difficulty difficulty = Rules::Difficulty::Normal;
// The layout has to contain this many boxes, and the table row needs at least as many entries in
// RewardWave.
constexpr size_t boxCount = 3;
constexpr float modelScale = 130;
constexpr const char *buyPanel = "comp_buy_times", *confirmPanel = "comp_confirm";

DailyChallengeData& Today() { return GetData<DailyChallengeData>(); }

// Only the icon is used, so the count of 0 has no effect on the result.
std::string IconOf(int itemId) { return RewardTools::GetRewardShowById(itemId, 0).Icon; }

const char* PictureEnding(TaskBoxState state) {
    return state == TaskBoxState::Opened ? "_open" : state == TaskBoxState::Available ? "_on" : "_close";
}

}   // namespace

void DailyChallengePresenter::OnCreated() {
    _life.Keep(ZaveDedi::EventMgr().Add(EventConfig::DailyChange, [this] { RefreshView(); }));
    // Of the parts refreshed here, only the main button depends on what the player owns, through
    // its mark for a price that is too high.
    _life.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, [this] { View().RefreshChallenge(); }));
}

void DailyChallengePresenter::Open() {
    // An empty boss list means that today's draw hasn't been made. Later openings keep the same
    // monsters and map. The draw has to come before SetMap, which reads its result.
    if (Today().BossList->empty()) Rules::SetDifficulty(difficulty);
    View().SetMap();
    RefreshView();
}

void DailyChallengePresenter::RefreshView() {
    View().RefreshBuffList();
    View().RefreshBoxList();
    View().RefreshChallenge();
}

void DailyChallengePresenter::ChallengeClick() {
    const DailyChallengeState state = Rules::GetChallengeState();
    if (state == DailyChallengeState::Purchasable) View().ShowBuyTimes();
    if (state != DailyChallengeState::Challengeable) return;
    // An attempt is known to be there at this point, so a refusal can only mean too few tickets,
    // and the ticket window is the right answer.
    if (Rules::Challenge())
        View().RefreshChallenge();
    else
        ShowWindow<GetTicketPresenter>(false);
}

void DailyChallengePresenter::BuyTimesCost() {
    // The attempt is added only after the payment has succeeded. On failure the player gets a tip
    // and the check for the lacking item, and the counters stay as they were.
    if (!SimDataManager::Ins().TrySpend(Config::ExtraCostId, Config::ExtraCostCount,
                                        Reason::DailyChallengeBuyChallengeTimes)) {
        SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
        PopUpTools::CheckResLackPop(Config::ExtraCostId, Config::ExtraCostCount);
        return;
    }
    Rules::AddAttempt();
    // Needed besides the refresh on resource changes, because the payment comes before the new
    // attempt is counted.
    View().RefreshChallenge();
}

void DailyChallengePresenter::BuyTimesAd() {
    // The callback captures nothing and looks the window up again, since the window may be gone by
    // the time the ad has ended. The attempt is granted either way.
    ADTool::CheckOrShowAdConfirmDialog(Text("AD_WATCH_DailyChallenge"), [] {
        Rules::AddAttempt();
        if (auto* window = GetWindow<DailyChallengePresenter>()) window->View().RefreshChallenge();
    });
}

void DailyChallengePresenter::BoxClick(size_t index) {
    // Rolled before the state is known, because both the preview and the grant need rewards. Each
    // tap rolls anew, so a preview doesn't fix what the box will give later.
    const RewardMap rewards = Rules::GetBoxReward(index);
    const TaskBoxState state = Rules::GetBoxState(index);
    const UiComponent& box = View().Box(index);
    if (state != TaskBoxState::Available)
        return RewardTools::ShowBoxReward(View().Part<UiComponent>("comp_box_reward"), rewards, state, box);

    const GainDisplay flight{
        .FlyFrom = CommonTools::GetGObjCenter(box), .IsUpSpring = true, .IsShowSeniorReward = true};
    for (const auto& [id, count] : rewards)
        SimDataManager::Ins().ChangeResItemNum(id, count, Reason::DailyChallengeBoxReceive, flight);
    // From here on the box counts as opened, so another tap leads to the preview and grants
    // nothing. The boxes must be redrawn after this mark, as a resource change alone doesn't
    // redraw them.
    Rules::MarkBoxTaken(index);
    SoundManager::Ins().PlayEft(SoundNameDefine::OpenBox);
    View().RefreshBoxList();
}

void DailyChallengeView::OfferToGuide() {
    // Two of the guide entries point to the same start button under different names, so moving
    // that button affects both.
    constexpr std::string_view window = "DailyChallenge", button = "comp_challenge_main/btn_challeng";
    CommonTools::AddGuideSight(window, "GetChallengeBtnGuide", "OnChallengeBtnClickGuide", std::string(button));
    CommonTools::AddGuideSight(window, "GetStartChallengeBtnGudie", "StartChallengeBtnClickGudie", std::string(button));
    CommonTools::AddGuideSight(window, "GetChallengeBuffGuide", "OnChallengeBuffClickGuide",
                               "comp_challenge_main/loader_buff_bg");
}

void DailyChallengeView::OnCreated() {
    _resBar.emplace(Part<UiComponent>("ResBar"));
    _resBar->SetShopCallback([this] { Close(); });   // the shop opens on a lower layer
    CloseOnClick("btn_return");
    OnClick("comp_challenge_main/btn_challeng", &DailyChallengePresenter::ChallengeClick);
    // The index is passed on to BoxClick and counts from 0, although the boxes in the layout are
    // numbered from 1.
    for (size_t index = 0; index < boxCount; ++index) OnClick(Box(index), &DailyChallengePresenter::BoxClick, index);

    Part("comp_buy_times/act/btn_buy").SetIcon(IconOf(Config::ExtraCostId));
    Part("comp_buy_times/act/btn_buy").SetTitle(std::to_string(Config::ExtraCostCount));
    OnPanelClick(buyPanel, "act/btn_buy", [this] { Presenter().BuyTimesCost(); });
    OnPanelClick(buyPanel, "act/btn_ad", [this] { Presenter().BuyTimesAd(); });
    // An empty handler makes a button that just closes its panel.
    OnPanelClick(buyPanel, "act/btn_close", {});
    OnPanelClick(confirmPanel, "act/btn_confirm", [this] { Presenter().ChallengeClick(); });
    for (const char* button : {"act/btn_cancle", "act/btn_close", "btn_mask"}) OnPanelClick(confirmPanel, button, {});
}

void DailyChallengeView::OnUpdate(float) {
    Part("comp_challenge_main/text_time").SetTitle(DailyRefreshText());
    // Checked on every update, because the reward preview closes on a touch and has no button
    // handler here.
    RewardTools::HideBoxRewardOnTouch(Part("comp_box_reward"));
}

void DailyChallengeView::OnClosed() {
    // The view is configured with CacheTime::Max and can be shown again after closing. Without
    // this, a panel left open would still be there at the next opening.
    for (const char* panel : {buyPanel, confirmPanel, "comp_box_reward"}) Part(panel).SetVisible(false);
}

// The saved rows may no longer be in the tables.
void DailyChallengeView::SetMap() {
    const auto* map = FindRow<MapTitleCfg>(Today().MapLevelID);
    Part("comp_challenge_main/loader_map").SetIcon(map ? PathDF::XCommon + map->Picture : "");
    // The last monster of the list stands for the whole group. The empty check has to come first,
    // since back() is undefined on an empty vector.
    const auto* monster = Today().MonsterList->empty() ? nullptr : FindRow<XMonsterCfg>(Today().MonsterList->back());
    auto& holder = Part<engine::Graph>("comp_challenge_main/graph_boss");
    holder.SetVisible(monster != nullptr);
    if (monster)
        HeroTool::ShowModel(holder, std::string("Monsters/").append(monster->MonsterModel),
                            modelScale * monster->Scale);
}

// The good buff, and one bad buff for each step of difficulty.
void DailyChallengeView::RefreshBuffList() {
    auto& list = Part<engine::List>("comp_challenge_main/list_buff");
    // Items from the previous refresh go back first; otherwise the new ones would be added to them
    // and the limit below would be reached too soon.
    list.ReturnAll();
    for (const int id : Today().BuffList.Get()) {
        const auto* buff = FindRow<SkillListCfg>(id);
        // Normal is 1, so an item is still added when the list holds 0 or 1, but not when it holds
        // 2. That shows the good buff and one bad one, even if more were drawn. Ids without a
        // table row are skipped and don't count.
        if (!buff || list.Count() > int(difficulty)) continue;
        UiComponent& item = list.TakeItem();
        // Any id other than the front one is marked as bad, which relies on RandomBuff putting the
        // good buff first.
        item.GetController("is_bad").SetIndex(id != Today().BuffList->front());
        item.SetIcon(PathDF::Common + buff->SkillIcon);
        item.SetTitle(Text(buff->SkillText));
    }
}

void DailyChallengeView::RefreshBoxList() {
    const FightDayCfg& row = Rules::GetCurDifficultyCfg();
    const int score = Today().Score;
    for (size_t index = 0; index < boxCount; ++index) {
        const TaskBoxState state = Rules::GetBoxState(index);
        UiComponent& box = Box(index);
        box.SetTitle(std::to_string(row.RewardWave[index]) + Text("FIGHT_DAY_REWARD_WAVE"));
        box.SetIcon(PathDF::Common + row.BoxIcon + PictureEnding(state));
        // The same box components are used by every refresh, so a box that is no longer available
        // has to have its shaking stopped.
        if (state == TaskBoxState::Available)
            box.GetTransition("shake").Play(-1);
        else
            box.GetTransition("shake").Stop();
        // The bars lie between neighbouring boxes, so the first box has none.
        if (index == 0) continue;

        auto& way = Part<engine::ProgressBar>(engine::Format("comp_challenge_main/loader_progress{0}", index));
        // Each bar covers only the stretch from the previous box to this one. With waves 5, 10 and
        // 20 and a score of 8, bar 1 shows 3 of 5, and bar 2 would be at -2 but is held at 0.
        way.SetMax(row.RewardWave[index] - row.RewardWave[index - 1]);
        way.SetValue(std::max(0, score - row.RewardWave[index - 1]));
    }
    Part("comp_challenge_main/text_score").SetTitle(Text("FIGHT_DAY_SCORE") + std::to_string(score));
}

// One button serves both to start a run and to offer another attempt, so its item, price and title
// must switch together. When nothing more can be bought, it keeps the ticket price but is greyed.
void DailyChallengeView::RefreshChallenge() {
    const DailyChallengeState state = Rules::GetChallengeState();
    const bool isOffer = state == DailyChallengeState::Purchasable;
    const int item = isOffer ? Config::ExtraCostId : GameConfig::ItemId::Ticket;
    const int price = isOffer ? Config::ExtraCostCount : Config::TicketCost;
    std::string title = isOffer ? Text("FIGHT_DAY_TIMES_BUY_TITLE") : Text("FIGHT_DAY_STRAT");
    if (state == DailyChallengeState::Challengeable)
        title += engine::Format(" {0}/{1}", Today().ChallengeTimes.Get(), Config::FreeDailyChallengTimes);

    auto& button = Part<UiComponent>("comp_challenge_main/btn_challeng");
    button.Get("text_title").SetTitle(title);
    button.Get("text_num").SetTitle(std::to_string(price));
    button.Get("loader_icon").SetIcon(IconOf(item));
    // Owning exactly the price is enough: with a price of 5, the mark appears at 4 but not at 5.
    button.GetController("is_short").SetIndex(SimDataManager::Ins().GetResItemNum(item) < price);
    button.SetGreyed(state == DailyChallengeState::UnChallengeable);
}

UiComponent& DailyChallengeView::Box(size_t index) const {
    return Part<UiComponent>(engine::Format("comp_challenge_main/btn_box{0}", index + 1));
}

void DailyChallengeView::ShowBuyTimes() { ShowPanel(buyPanel); }
void DailyChallengeView::ShowConfirm() { ShowPanel(confirmPanel); }

void DailyChallengeView::OnPanelClick(const std::string& panel, std::string_view button,
                                      engine::Callback<void()> handler) {
    auto& component = Part<UiComponent>(panel);
    // Capturing component by reference refers to the panel itself, not to a local of this
    // function, so it stays valid for as long as the panel exists. The handler is copied into the
    // lambda.
    OnClick(component.Get(button), [&component, handler] {
        if (!component.IsVisible() || component.GetTransition("Open").IsPlaying()) return;
        // Hidden before the handler runs, so that a panel the handler opens isn't closed again.
        component.SetVisible(false);
        if (handler) handler();
    });
}

void DailyChallengeView::ShowPanel(std::string_view panel) {
    auto& component = Part<UiComponent>(panel);
    component.SetVisible(true);
    // While this plays, OnPanelClick ignores taps on the panel's buttons.
    component.GetTransition("Open").Play();
}

}   // namespace game
