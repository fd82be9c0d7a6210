#include "ui_common/city/CityWindow.h"

#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/core/Wait.h"
#include "framework/event/EventPayloads.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaRankCfg.h"
#include "tables/PlayerIconCfg.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

namespace {

constexpr ECityListType lists[] = {ECityListType::RightTop, ECityListType::Right, ECityListType::Left};

bool IsShown(const CityEntry& entry) {
    if (entry.RemainSeconds && entry.RemainSeconds() < 1) return false;
    if (entry.IsShown) return entry.IsShown();
    const auto system = engine::ParseEnum<PlayerSystemUnlock>(entry.Id);
    return !system || SystemUnlockManager::Ins().CheckSystemCanShow(*system);
}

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
    _life.Keep(events.Add(ExitApplication::MsgID, [this] { OnExitRequest(); }));
    const engine::AnyEventId changes[] = {DailyChange, SystemUnlockFirst, CityLvUp, OnTaskRedPointEvent};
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
    if (_second.Tick()) RefreshTimers();
}

void CityPresenter::RefreshAllBtn() {
    for (const ECityListType list : lists) RefreshListBtnShow(list);
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->RefreshStatus();
}

void CityPresenter::RefreshListBtnShow(ECityListType type) {
    std::vector<const CityEntry*> shown = CityEntries::OfList(type);
    for (const CityEntry* entry : shown)
        if (entry->HasRedDot) RedDotManager::Ins().Register(entry->Id, nullptr, entry->HasRedDot);
    std::erase_if(shown, [](const CityEntry* entry) { return !IsShown(*entry); });
    View().RefreshBtnList(shown, type);
    for (const CityEntry* entry : shown) RefreshSystemRedState(entry->Id);
    RefreshTimers();
}

void CityPresenter::RefreshSystemRedState(std::string_view id) {
    RedDotManager::Ins().RefreshAll(id);
    View().RefreshBtnState(id, CityEntries::StateOf(id));
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->RefreshStatus(id);
}

void CityPresenter::RefreshTimers() {
    for (const std::string& id : View().GetBtnDic().Keys()) {
        const CityEntry* entry = CityEntries::Find(id);
        if (!entry || !entry->RemainSeconds) continue;
        const int64_t seconds = entry->RemainSeconds();
        if (seconds < 1) return RefreshListBtnShow(entry->List);
        View().RefreshBtnTitle(id, CommonTools::GetRemainFormatTime(seconds));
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

engine::List& CityView::ListOf(ECityListType type) const {
    switch (type) {
        case ECityListType::Right:
            return Part<engine::List>("list_right_btn_system");
        case ECityListType::RightTop:
            return Part<engine::List>("list_rightTop_btn_system");
        case ECityListType::Left:
            break;
    }
    return Part<engine::List>("list_left_btn_system");
}

void CityView::RefreshBtnList(const std::vector<const CityEntry*>& entries, ECityListType type) {
    for (const CityEntry* known : CityEntries::OfList(type)) _btnDic.Remove(known->Id);
    engine::List& list = ListOf(type);
    list.ReturnAll();
    for (const CityEntry* entry : entries) {
        auto& button = list.TakeItem<engine::Button>();
        const auto system = engine::ParseEnum<PlayerSystemUnlock>(entry->Id);
        const std::string icon = system ? SystemUnlockManager::Ins().GetSystemUnlockIcon(*system) : entry->Icon;
        button.SetIcon(PathDF::City + icon);
        button.SetTitle(system ? SystemUnlockManager::Ins().GetSystemName(*system) : "");
        button.SetClick([id = entry->Id] { CityEntries::Open(id); });
        if (entry->PlayAnim)
            button.GetTransition("anim").Play(-1);
        else
            button.GetTransition("anim").Stop();
        _btnDic.Set(entry->Id, &button);
    }
    list.FitToRows();
}

void CityView::RefreshBtnTitle(std::string_view id, std::string_view title) {
    if (engine::Button* button = _btnDic.Get(id)) button->SetTitle(title);
}

void CityView::RefreshBtnState(std::string_view id, BtnState state) {
    if (engine::Button* button = _btnDic.Get(id)) button->GetController("status").SetIndex(int(state));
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
    engine::List& list = ListOf(type);
    const engine::Vector2 size = list.ItemSize();
    return list.ToRoot({size.x / 2, (float(index) + 0.5f) * size.y});
}

}   // namespace game
