#include "ui_common/city/CityWindow.h"

#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/ProgressBar.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaRankCfg.h"
#include "tables/PlayerIconCfg.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/UiEffects.h"
#include "ui_common/tools/UiPlaces.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

namespace {

using enum ECityListType;

struct Place {
    ECityListType Type;
    std::string_view Path;
};
constexpr Place places[] = {{RightTop, "list_rightTop_btn_system"},
                            {Right, "list_right_btn_system"},
                            {Left, "list_left_btn_system"},
                            {Up, "Btn_Active"},
                            {SeasonPass, "Btn_ArenaSeasonPass"},
                            {Vip, "com_vip/loader_vip"},
                            {NoAd, "com_vip/loader_ad"},
                            {PvP, "Com_Pvp"},
                            {MainTask, "Com_MainTask"}};

bool IsOnSide(ECityListType type) { return type == Left || type == Right || type == RightTop; }

constexpr int newerVersionNeeded = 1003;

// The server asks the game to end: the player has to log in anew.
engine::Task<> TellAndQuit() {
    const ConfirmDialog notice{.Title = Text("Notice_tips"), .Desc = Text("GAME_RELOGIN_EXIT"), .OnlyConfirm = true};
    const engine::Completion<ConfirmAnswer> answer = ConfirmDialogTool::ShowConfirmDialog(notice);
    co_await answer;
    engine::App::Quit();
}

}   // namespace

void CityPresenter::OnCreated() {
    using namespace EventConfig;
    engine::IntBus& events = ZaveDedi::EventMgr();
    _life.Keep(events.Add(OnSelectPropChange, [this] { RefreshSystemRedState("Bag"); }));
    _life.Keep(events.Add(EXPChange, [this] { RefreshSystemRedState("Fund"); }));
    _life.Keep(events.Add(CityViewRedPoint, [this] { RefreshSystemRedState("Power"); }));
    _life.Keep(events.Add(OnTaskRedPointEvent, [this] {
        RefreshSystemRedState("TaskDay");
        RefreshSystemRedState("Task7Day");
    }));
    _life.Keep(events.Add(ExitApplication::MsgID, [this] { OnExitRequest(); }));
    const engine::AnyEventId changes[] = {DailyChange, SystemUnlockFirst, CityLvUp};
    for (const engine::AnyEventId change : changes) _life.Keep(events.Add(change, [this] { RefreshAllBtn(); }));
    _life.Keep(PlayerManager::Ins().AvatarsUnlocked.Add([this] { SetPlayerInfo(); }));
}

void CityPresenter::OnOpened() {
    RefreshAllBtn();
    SetPlayerInfo();
    RefreshTrophyView();
    if (ZaveDedi::ExitRequest()) OnExitRequest();
}

void CityPresenter::OnExitRequest() {
    if (std::exchange(_isQuitting, true)) return;
    if (ZaveDedi::ExitRequest() == newerVersionNeeded)
        engine::App::Quit();
    else
        Detach(TellAndQuit());
}

void CityPresenter::OnUpdate(float) {
    if (!_second.Tick()) return;
    ExpireEntries();
    RefreshTimers();
}

void CityPresenter::RefreshAllBtn() {
    for (const Place& place : places) RefreshListBtnShow(place.Type);
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->RefreshStatus();
}

void CityPresenter::RefreshListBtnShow(ECityListType type) {
    std::vector<const CityEntry*> shown = CityEntries::OfList(type);
    for (const CityEntry* entry : shown)
        if (entry->RemainSeconds && entry->RemainSeconds() > 0) _counting.Add(entry->Id);
    std::erase_if(shown, [](const CityEntry* entry) { return !CityEntries::IsShown(*entry); });
    View().RefreshBtnList(shown, type);
    for (const CityEntry* entry : shown) RefreshSystemRedState(entry->Id);
    RefreshTimers();
}

void CityPresenter::RefreshEntry(std::string_view id) {
    const CityEntry* entry = CityEntries::Find(id);
    if (entry && CityEntries::IsShown(*entry) != (GetBtnByName(id) != nullptr)) RefreshListBtnShow(entry->List);
    RefreshSystemRedState(id);
}

void CityPresenter::RefreshSystemRedState(std::string_view id) {
    RedDotManager::Ins().RefreshAll(id);
    const CityEntry* entry = CityEntries::Find(id);
    if (entry) View().RefreshBtnState(id, CityEntries::StateOf(id));
    if (entry && entry->Progress && GetBtnByName(id)) View().RefreshBtnProgress(id, entry->Progress());
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->RefreshStatus(id);
}

void CityPresenter::RefreshTimers() {
    for (const std::string& id : View().GetBtnDic().Keys()) {
        const CityEntry* entry = CityEntries::Find(id);
        if (!entry || !entry->RemainSeconds || !entry->ShowsTime) continue;
        const int64_t seconds = entry->RemainSeconds();
        if (seconds != CityEntry::NotCounting) View().RefreshBtnTime(id, CommonTools::GetRemainFormatTime(seconds));
    }
}

void CityPresenter::ExpireEntries() {
    // Over a copy: OnExpired may register and remove entries.
    for (const std::string& id : _counting.Keys()) {
        const CityEntry* entry = CityEntries::Find(id);
        if (entry && entry->RemainSeconds && entry->RemainSeconds() > 0) continue;
        _counting.Remove(id);
        if (!entry || !entry->RemainSeconds) continue;
        const auto onExpired = entry->OnExpired;
        RefreshListBtnShow(entry->List);
        if (onExpired) onExpired();
    }
}

void CityPresenter::SetPlayerInfo() {
    PlayerManager& player = PlayerManager::Ins();
    const PlayerIconCfg* avatar = player.GetPlayerAvatar();
    const PlayerIconCfg* frame = player.GetPlayerAvatarFrame();
    const auto icons = AllRows<PlayerIconCfg>();
    const bool hasNew = std::any_of(icons.begin(), icons.end(),
                                    [&](const PlayerIconCfg& icon) { return player.IsNewUnlockAvatar(icon.ID); });
    View().SetPlayerInfoView(avatar ? avatar->Icon : "", frame ? frame->Icon : "", hasNew);
}

void CityPresenter::RefreshTrophyView() { View().SetTrophyView(RankTool::GetRankPre(), GetData<PlayerDB>().CupNum); }

engine::Vector2 CityPresenter::GetBtnFlyPos(std::string_view id) const {
    const CityEntry* entry = CityEntries::Find(id);
    if (!entry) {
        engine::Log(engine::LogLevel::Error, id, "不是列表中按钮");
        return {};
    }
    int place = 0;
    for (const CityEntry* each : CityEntries::OfList(entry->List)) {
        if (each == entry) break;
        place += View().GetBtnDic().Find(each->Id) != nullptr;
    }
    return View().GetBtnPos(place, entry->List);
}

engine::UiObject* CityPresenter::GetBtnByName(std::string_view id) const { return View().GetBtnDic().Get(id); }

void CityView::OnCreated() {
    _resBar.emplace(Part<engine::UiComponent>("ResBar"));
    Part("com_avator").SetClick([] { ZaveDedi::UIMgr().ShowWindowWithName("PlayerInfo"); });
}

void CityView::OnUpdate(float) {
    if (std::exchange(_fittedHeight, Height()) == Height()) return;
    PlaceSide(false);
    PlaceSide(true);
}

engine::UiObject& CityView::PlaceOf(ECityListType type) const {
    return Part(std::ranges::find(places, type, &Place::Type)->Path);
}

void CityView::RefreshBtnList(const std::vector<const CityEntry*>& entries, ECityListType type) {
    for (const std::string& id : std::exchange(_shownIds[type], {})) _btnDic.Remove(id);
    engine::UiObject& place = PlaceOf(type);
    if (!IsOnSide(type)) {
        place.SetVisible(!entries.empty());
        if (!entries.empty()) FillButton(dynamic_cast<engine::Button&>(place), *entries.front());
        if (type == PvP) PlaceSide(true);
        return;
    }
    auto& buttons = static_cast<engine::UiComponent&>(place);
    while (buttons.ChildCount() > int(entries.size())) buttons.ChildAt(buttons.ChildCount() - 1)->Dispose();
    auto& maker = Part<engine::List>("list_new_btn");   // unlike its package, it lasts as long as the window
    while (buttons.ChildCount() < int(entries.size())) buttons.Add(maker.Remove(maker.TakeItem()));
    for (size_t i = 0; i < entries.size(); ++i)
        FillButton(dynamic_cast<engine::Button&>(*buttons.ChildAt(int(i))), *entries[i]);
    PlaceSide(type != Left);
}

void CityView::FillButton(engine::Button& button, const CityEntry& entry) {
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(entry.Id);
    const std::string icon = system ? SystemUnlockManager::Ins().GetSystemUnlockIcon(*system) : entry.Icon;
    if (!icon.empty()) button.SetIcon(PathDF::City + icon);
    if (button.Child("title"))
        button.SetTitle(!entry.TitleKey.empty() ? Text(entry.TitleKey)
                        : system                ? SystemUnlockManager::Ins().GetSystemName(*system)
                                                : "");
    if (engine::UiObject* time = button.Child("text_time")) time->SetTitle("");
    OnClick(button, [id = entry.Id] { CityEntries::Open(id); });
    if (engine::Transition* wiggle = button.FindTransition("anim")) {
        if (entry.PlayAnim)
            wiggle->Play(-1);
        else
            wiggle->Stop();
    }
    _btnDic.Set(entry.Id, &button);
    _shownIds[entry.List].push_back(entry.Id);
}

int CityView::CountOf(ECityListType type) const {
    return static_cast<engine::UiComponent&>(PlaceOf(type)).ChildCount();
}

// Returns the middle of a button. They stand in a column at the edge of the screen. If they would become too small
// there, the last ones form a second column, which begins a row lower since the rank is in the way.
engine::Vector2 CityView::SpotOf(int index, int count, bool isRight, float& scale) const {
    constexpr float buttonSize = 150, smallest = 0.9f;
    const engine::UiObject &room = Part(isRight ? "room_right" : "room_left"),
                           &corner = Part(isRight ? "Com_Pvp" : "Com_Rank");
    const float height = corner.IsVisible() ? corner.Y() - room.Y() : room.Height();
    const auto scaleFor = [&](int rows) { return std::min(1.f, height / (float(std::max(rows, 1)) * buttonSize)); };
    const bool isOneColumn = scaleFor(count) >= smallest;
    const int rows = isOneColumn ? count : count / 2 + 1;
    scale = isOneColumn ? scaleFor(rows) : std::min(scaleFor(rows), room.Width() / (2 * buttonSize));

    const bool isInner = !isOneColumn && index >= rows;
    const int row = isInner ? index - rows + 1 : index;
    const float size = buttonSize * scale, fromEdge = size * (isInner ? 1.5f : 0.5f);
    return {isRight ? room.X() + room.Width() - fromEdge : room.X() + fromEdge, room.Y() + size * (float(row) + 0.5f)};
}

void CityView::PlaceSide(bool isRight) {
    std::vector<engine::UiObject*> buttons;
    for (const ECityListType type : isRight ? std::vector{RightTop, Right} : std::vector{Left})
        for (int i = 0; i < CountOf(type); ++i)
            buttons.push_back(static_cast<engine::UiComponent&>(PlaceOf(type)).ChildAt(i));
    for (size_t i = 0; i < buttons.size(); ++i) {
        engine::UiObject& button = *buttons[i];
        float scale = 1;
        const engine::Vector2 middle = SpotOf(int(i), int(buttons.size()), isRight, scale);
        button.SetScale(scale);
        button.SetPosition(middle - engine::Vector2{button.Width(), button.Height()} * 0.5f);
    }
}

void CityView::RefreshBtnTime(std::string_view id, std::string_view time) {
    engine::Button* button = _btnDic.Get(id);
    if (!button) return;
    engine::UiObject* own = button->Child("text_time");
    (own ? *own : *button).SetTitle(time);
}

void CityView::RefreshBtnProgress(std::string_view id, const CityProgress& progress) {
    engine::Button* button = _btnDic.Get(id);
    auto* bar = button ? button->Child<engine::ProgressBar>("probar") : nullptr;
    if (!bar) return;
    bar->SetValue(progress.Max == 0 ? 0 : int64_t(progress.Value) * 100 / progress.Max);
    bar->Get("text_value").SetTitle(fmt::format("{}/{}", progress.Value, progress.Max));
    bar->Get("text_lv").SetTitle(std::to_string(progress.Level));
}

void CityView::RefreshBtnState(std::string_view id, BtnState state) {
    engine::Button* button = _btnDic.Get(id);
    if (engine::Controller* status = button ? button->FindController("status") : nullptr) status->SetIndex(int(state));
}

void CityView::SetPlayerInfoView(std::string_view avatarIcon, std::string_view frameIcon, bool reddot) {
    auto& player = Part<engine::UiComponent>("com_avator");
    player.Get("avatar").SetIcon(PathDF::Common + avatarIcon);
    player.Get("frame").SetIcon(PathDF::Common + frameIcon);
    player.GetController("reddot").SetIndex(reddot);
    Part("text_nickname").SetTitle(PlayerManager::Ins().GetPlayerName());
}

void CityView::SetTrophyView(int bigRank, int cupNum) {
    Part("loader_level").SetIcon(PathDF::Common + fmt::format("rank_title_{}", bigRank));
    Part("text_trophy_num").SetTitle(std::to_string(cupNum));
}

engine::Vector2 CityView::GetBtnPos(int index, ECityListType type) const {
    if (!IsOnSide(type)) return CommonTools::GetGObjCenter(PlaceOf(type));
    const int above = type == Right ? CountOf(RightTop) : 0;
    const int count = type == Left ? CountOf(Left) : CountOf(RightTop) + CountOf(Right);
    float scale = 1;
    return Content()->ToRoot(SpotOf(above + index, std::max(count, above + index + 1), type != Left, scale));
}

void CityView::RefreshArenaBtn(BtnState status) {
    auto& entry = Part<engine::UiComponent>("Com_Rank");
    entry.SetVisible(status != BtnState::Hide);
    entry.GetController("status").SetIndex(int(status));
    PlaceSide(false);
}

engine::Task<> CityView::EffectFlyToBtn(engine::Vector2 startP, engine::Vector2 endP) {
    constexpr float seconds = 1;
    const engine::Ref<engine::Graph> light = &Part<engine::Graph>("effect_fly_graph");
    const engine::Ref<engine::UiObject> mask = &Part("mask");
    CommonTools::CreatEffect(*light, CommonTools::BattleEffectPath("Battle/eff_guangqiu"), {100, 100, 100});
    mask->SetVisible(true);
    light->SetVisible(true);
    light->SetPosition(startP.x, startP.y);
    // The tween hides them, so that the city takes taps again even if the caller stops waiting.
    engine::TweenPosition(*light, endP, seconds).OnDone([light, mask] {
        light->SetVisible(false);
        mask->SetVisible(false);
    });
    co_await engine::Delay(seconds * 1000);
}

}   // namespace game
