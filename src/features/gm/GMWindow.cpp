/*
 * A panel of test commands for resources, battles, clocks, ads and saved data. The table of
 * actions drives it: the list shows one row per entry, a tap passes the row's index as a GMEnum to
 * DoAction, and DoAction checks the place, runs the function and redraws the titles. Four input
 * fields work beside the table and give cards, reward bags or items by id. While a battle runs,
 * each update also holds the test speed and measures the damage per second. Switches live in
 * GMTools or in BattleHooks, outside the window.
 */
#include "features/gm/GMWindow.h"

#include "battle/board/SkillSelectionManager.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/RoundStateSystem.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "data/save/ServerDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/math/Random.h"
#include "engine/storage/Preferences.h"
#include "engine/text/Parse.h"
#include "engine/ui/UiRoot.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/scene/SceneManager.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/SDKUtils.h"
#include "net/sdk/ZKGSDK.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

namespace game {
namespace {

using battle::EBattleState;
using battle::GameManager;
using battle::MainBattle;
using engine::Clock;

// Passed along with the items and reward bags that the panel grants.
constexpr std::string_view reason = "GMItemAdd";

// Battle actions need a running battle.
enum class Place { Any, City, Battle };

// One row of the panel. Run and State are plain function pointers, which lets the table be
// constexpr but means that its lambdas can't capture anything.
struct Action {
    std::string_view Title;
    Place Where;
    void (*Run)();
    bool HidesPanel = false;
    std::string_view (*State)() = nullptr;   // of a switch
};

bool IsAt(Place place) {
    // There may be no battle at all, so the pointer is tested before it is asked.
    if (place == Place::Battle) return GameManager::Battle() && GameManager::Battle()->InBattle();
    return place == Place::Any || ZaveDedi::SceneMgr().CurScene()->Name() == CommonConfig::SceneConfig::SimSceneName;
}

std::string_view OnOrOff(bool isOn) { return isOn ? "开" : "关"; }
// Returns a reference to the flag in BattleHooks, so flipping or assigning the result changes the
// hook itself.
bool& CanDrag() { return battle::BattleHooks::Ins().CombatCanDrag; }
void Flip(bool& flag) { flag = !flag; }

void AddItem(int id, int count) {
    const engine::UiRoot& root = engine::UiRoot::Get();
    // The gain flies from the middle of the screen: a root of 1080 by 1920 gives the point (540,
    // 960).
    const GainDisplay display{.FlyFrom = engine::Vector2{root.Width() / 2, root.Height() / 2},
                              .IsShowSeniorReward = true};
    // Ids can be typed by hand, so one that isn't in the item table is ignored.
    if (AllRows<ItemsCfg>().Find(id)) SimDataManager::Ins().ChangeResItemNum(id, count, reason, display);
}

void AddResources() {
    for (const auto& [id, count] : GameConfig::GMcode::ResList) AddItem(id, count);
}

// The amount is a template argument because the table takes functions without parameters; each
// amount becomes a function of its own.
template <int Count>
void SetPendingTrophies() {
    GetData<PlayerDB>().CupAddNum = Count;
    FuncPushManager::Ins().PopViews();
}

void AddHeroes() {
    constexpr int draws = 5;
    std::vector<int> ids;
    for (const HeroCfg& hero : AllRows<HeroCfg>()) ids.push_back(hero.ID);
    // Draws with repetition and skips heroes the player already has, so one run adds at most five
    // and possibly none.
    for (int draw = 0; draw < draws; ++draw) {
        const int id = ids[size_t(engine::SharedRandom().Range(0, int(ids.size())))];
        if (!HeroSystemManager::Ins().GetHeroByCid(id)) HeroSystemManager::Ins().CreateHero(id, false);
    }
}

void SwitchClock() {
    // Stores the opposite of the current choice, 0 for the server's time and 1 for the local one.
    engine::DevicePreferences().Set(PlayerPrefsDefine::IsLocalTime, TimeManager::IsLocalTime() ? 0 : 1);
    TimeManager::GetServerSceonds();
}

template <EBattleState Result>
void EndBattle() {
    battle::RoundStateSystem& round = GameManager::Battle()->Round();
    // The result is shown only if the round accepts that the game is over.
    if (round.GameOver(Result)) round.ShowResult();
}

void SwitchSpeed() {
    Flip(GMTools::Ins().GMSpeedState);
    battle::BattleContext& context = GameManager::Battle()->Context;
    const battle::TimeSpeedState speed = context.GetCurTimeSpeedState();
    // Applies the battle's current speed again after the switch, but leaves a paused battle alone.
    // While the switch is on, OnUpdate sets the test speed.
    if (speed != battle::TimeSpeedState::Pause) context.RefreshTimeSpeed(speed);
}

void SwitchAdSkipping() {
    GMSkipAdState& state = GMTools::Ins().GMSkipAdState;
    // Any state other than Open becomes Open, including Default.
    state = state == GMSkipAdState::Open ? GMSkipAdState::Close : GMSkipAdState::Open;
}

// In the order of GMEnum.
constexpr Action actions[] = {
    {"增加金币", Place::City, [] { AddItem(GameConfig::ItemId::Gold, GameConfig::GMcode::AddedGoldNum); }},
    {"增加钻石", Place::City, [] { AddItem(GameConfig::ItemId::Diamond, GameConfig::GMcode::AddedDiamondNum); }},
    {"增加奖杯10", Place::Any, SetPendingTrophies<10>, true},
    {"增加奖杯220", Place::Any, SetPendingTrophies<220>, true},
    {"增加奖杯1000", Place::Any, SetPendingTrophies<1000>, true},
    {"增加资源", Place::City, AddResources, true},
    {"增加角色", Place::City, AddHeroes},
    {"时间切换", Place::Any, SwitchClock, false,
     [] { return std::string_view(TimeManager::IsLocalTime() ? "本地" : "服务器"); }},
    {"匹配自身", Place::Any, [] { Flip(GMTools::Ins().GMMatchSelf); }, false,
     [] { return OnOrOff(GMTools::Ins().GMMatchSelf); }},
    {"战斗成功", Place::Battle, EndBattle<EBattleState::Win>, true},
    {"战斗失败", Place::Battle, EndBattle<EBattleState::Lose>, true},
    {"战斗可拖拽", Place::Any, [] { Flip(CanDrag()); }, true, [] { return OnOrOff(CanDrag()); }},
    {"战斗加100银币", Place::Battle, [] { GameManager::Battle()->BottomPlayerEntity()->AddSilverCoin(100); }},
    {"战斗加速", Place::Battle, SwitchSpeed, true, [] { return OnOrOff(GMTools::Ins().GMSpeedState); }},
    {"切换波次", Place::Battle, [] { GameManager::Battle()->GMEndWave(); }, true},
    {"DPS显隐", Place::Battle, [] { GetWindow<GMPresenter>()->View().SetDpsVisible(); }},
    {"无敌开关", Place::Battle, [] {}},
    {"广告集成测试助手", Place::Any, ISSDK::LaunchTestSuite, true},
    {"主动补单", Place::Any, [] { ZKGSDK::Ins().ReplenishmentOrder(); }, true},
    {"跳过广告", Place::Any, SwitchAdSkipping, false,
     [] { return OnOrOff(GMTools::Ins().GMSkipAdState == GMSkipAdState::Open); }},
    {"跳转应用市场", Place::Any, SDKUtils::OpenStorePage},
    {"清除数据", Place::Any, [] { engine::Detach(ServerDataManager::Ins().CleanAllData()); }, true},
};
// Rows are found by their enum value, so a missing or extra row stops the build. Two swapped rows
// would go unnoticed.
static_assert(std::size(actions) == size_t(GMEnum::Count));

// Reads "id" or "id-count". Shows a tip and returns nullopt if it is neither.
std::optional<ItemsStruct> ReadIdAndCount(std::string_view text, int usualCount) {
    // Splits at the first dash: "12" gives id 12 with the usual count, and "12-5" gives id 12 and
    // count 5.
    const size_t dash = text.find('-');
    const std::optional<int> id = engine::ParseInt(text.substr(0, dash));
    const std::optional<int> count = dash == text.npos ? usualCount : engine::ParseInt(text.substr(dash + 1));
    if (id && count) return ItemsStruct{.Id = *id, .Num = *count};
    SimTools::ShowStringTipHud(Tip{.Content = "ID / ID-数量"});
    return std::nullopt;
}

void GiveCard(std::string_view input, battle::ECamp camp) {
    // Outside a battle the input isn't even read, so no tip appears and the battle pointer below
    // stays unused. Of the input, only the id matters here.
    const std::optional<ItemsStruct> card = IsAt(Place::Battle) ? ReadIdAndCount(input, 1) : std::nullopt;
    MainBattle* battle = GameManager::Battle();
    if (card) battle->Manager.SkillSelection().SelectSkillList(card->Id, battle->GetInsID(camp));
}

// The damage that the player's pirates have dealt in this battle, and the part of it that exceeded the victims' life.
std::pair<float, float> PlayerDamage() {
    const battle::HeroStatisticsManager* statistics = battle::HeroStatisticsManager::Ins();
    // Without statistics both numbers are 0.
    if (!statistics) return {};
    return {float(statistics->GetStatisticsData(true).TotalDamage), float(statistics->PlayerOverflow)};
}

// The list's four colours: the city, the battle, the kits, and danger.
int GroupOf(GMEnum action) {
    // Each comparison that holds adds 1, so the colour depends on the order of GMEnum: an action
    // before WinBattle gives 0, WinBattle gives 1, AdTestSuite 2 and ClearData 3. A new action
    // takes the colour of the place where it is inserted.
    return (action >= GMEnum::WinBattle) + (action >= GMEnum::AdTestSuite) + (action >= GMEnum::ClearData);
}

}   // namespace

GMTools& GMTools::Ins() {
    static engine::PerRun<GMTools> tools;
    return *tools;
}

// Opening switches the test speed and dragging off. Ad skipping starts as Open, but a choice made
// earlier is kept.
void GMPresenter::OnOpened() {
    GMTools& tools = GMTools::Ins();
    tools.GMSpeedState = CanDrag() = false;
    if (tools.GMSkipAdState == GMSkipAdState::Default) tools.GMSkipAdState = GMSkipAdState::Open;
    SetWaveTime();
    RefreshList();
}

void GMPresenter::OnClosed() { GMTools::Ins().GMSpeedState = false; }

// The battle resets its speed after each pause.
void GMPresenter::OnUpdate(float) {
    // A time scale of 0 is a pause. Setting the test speed then would end it, so nothing happens
    // until the battle moves again.
    if (!IsAt(Place::Battle) || Clock::TimeScale() == 0) return;
    if (GMTools::Ins().GMSpeedState) Clock::SetTimeScale(GMTools::GMSpeed);
    UpdateDps();
}

void GMPresenter::DoAction(GMEnum which) {
    // Guards the table against values outside it, such as GMEnum::Count.
    if (size_t(which) >= std::size(actions)) return;
    const Action& action = actions[size_t(which)];
    const bool canRun = IsAt(action.Where);
    // The panel is toggled before the action runs, so what the action shows isn't covered by it.
    // An action in the wrong place leaves the panel as it is, except AddResources, which toggles
    // it anyway.
    if (action.HidesPanel && (canRun || which == GMEnum::AddResources)) View().ChangeState();
    if (canRun) action.Run();
    // The titles contain the state of the switches, which the action may just have changed.
    RefreshList();
}

// Starts a new measurement. The statistics count from the start of the battle, so the present
// totals are kept and later subtracted.
void GMPresenter::SetWaveTime() {
    _waveTime = _timer = 0;
    std::tie(_damageBefore, _overflowBefore) = PlayerDamage();
}

void GMPresenter::OnPassClick() { GiveCard(View().GetInput("input_level"), battle::ECamp::Opponent); }

void GMPresenter::OnGetFruitClick() { GiveCard(View().GetInput("input_fruit"), battle::ECamp::Player); }

void GMPresenter::OnGetDropClick() {
    // The place is checked first, so outside the city the field isn't read and no tip appears.
    const auto bag = IsAt(Place::City) ? ReadIdAndCount(View().GetInput("input_drop"), 1) : std::nullopt;
    if (!bag) return;
    const std::vector<RewardShow> rewards = RewardTools::GetRewardsByBagIDNew(bag->Id, reason, bag->Num, true);
    ShowWindow<RewardPopPresenter>(rewards, engine::Callback<void()>(), Text("reward_tips"));
    View().ChangeState();
}

void GMPresenter::OnGetItemClick() {
    // An id without a count gives 100 items. Unlike the bags, this isn't limited to the city.
    if (const auto item = ReadIdAndCount(View().GetInput("input_item"), 100)) AddItem(item->Id, item->Num);
}

void GMPresenter::RefreshList() {
    std::vector<std::string> titles;
    for (const Action& action : actions) {
        std::string& title = titles.emplace_back(action.Title);
        // Switches get a second line with their current state in red.
        if (action.State) title += engine::Format("<br>当前：[color=#FF0000]{0}[/color]", action.State());
    }
    View().SetView(titles);
}

void GMPresenter::UpdateDps() {
    _timer += Clock::Dt();
    // Updates the numbers about once a second and carries the rest over: 0.9 plus a frame of 0.2
    // makes 1.1, which counts one second and leaves 0.1. As _waveTime is at least 1 afterwards,
    // the division below is never by zero.
    if (_timer <= 1) return;
    _timer -= 1;
    _waveTime += 1;
    const auto [dealt, overflow] = PlayerDamage();
    const float damage = dealt - _damageBefore;
    // Averages over the whole measurement, first without the overflow and then with it. After 3
    // seconds with 300 damage and 60 overflow the two are 100 and 120.
    View().UpdateDps(damage / _waveTime, (damage + overflow - _overflowBefore) / _waveTime);
}

void GMView::OnCreated() {
    OnClick("btn_action", [this] { OnActionClick(); });
    OnClick("group/btn_close", [this] { ChangeState(); });
    OnClick("group/btn_passLv", &GMPresenter::OnPassClick);
    OnClick("group/btn_getFruit", &GMPresenter::OnGetFruitClick);
    OnClick("group/btn_getDrop", &GMPresenter::OnGetDropClick);
    OnClick("group/btn_addItem", &GMPresenter::OnGetItemClick);
}

void GMView::SetView(const std::vector<std::string>& titles) {
    auto& list = Part<engine::List>("group/list");
    // The row index doubles as the GMEnum value, so the titles must stay in the order of the
    // table. The lambda keeps its own copy of them.
    list.SetRow([this, titles](int index, engine::UiObject& item) {
        item.SetTitle(titles[size_t(index)]);
        static_cast<engine::UiComponent&>(item).GetController("state").SetIndex(GroupOf(GMEnum(index)));
        OnClick(item, &GMPresenter::DoAction, GMEnum(index));
    });
    list.SetCount(int(titles.size()));
}

// Shows the panel if it is hidden and hides it if it is shown; the action button and the close
// button share it.
void GMView::ChangeState() { Part("group").SetVisible(!Part("group").IsVisible()); }

void GMView::SetDpsVisible() { Part("text_dps").SetVisible(!Part("text_dps").IsVisible()); }

void GMView::UpdateDps(float dps, float dpsWithOverflow) {
    Part("text_dps").SetTitle(engine::Format("非溢出DPS：{0:F2}<br>总DPS：{1:F2}", dps, dpsWithOverflow));
}

// Reads what was typed into the named field of the panel.
std::string GMView::GetInput(std::string_view name) const {
    return Part<engine::UiComponent>("group").Get<engine::UiComponent>(name).Get("input").Title();
}

void GMView::OpenGMSkipAd(engine::Callback<void()> then) { Content()->GetTransition("openAd").Play(std::move(then)); }

void GMView::OnActionClick() {
    constexpr double doubleTapSeconds = 0.5;
    // Unscaled time keeps the double tap independent of pauses and of the test speed.
    const bool isDouble = Clock::UnscaledTime() - _lastTapTime < doubleTapSeconds;
    // After a double tap the time is reset to -1, so a third quick tap starts anew: with taps at
    // 10.0, 10.3 and 10.6 the second toggles the panel, and the third is 11.6 away from -1 and
    // counts as a first tap.
    _lastTapTime = isDouble ? -1 : Clock::UnscaledTime();
    if (isDouble) ChangeState();
}

}   // namespace game
