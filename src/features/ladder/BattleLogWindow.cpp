/*
 * Shows the stored battles as a scrolling list with result, score, age, trophies and both
 * line-ups. OpenOrTell is the entrance that answers an empty log with a tip. Open hands the view a
 * copy of the records and one reading of the clock, so all ages are measured from the same moment.
 * The list then asks for its rows by index, and RefreshRecord fills each from that copy. A click
 * on a hero card goes back to the presenter, which picks the detail window.
 */
#include "features/ladder/BattleLogWindow.h"

#include "data/hero/HeroData.h"
#include "data/player/PlayerManager.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "features/hero/detail/CaptainWindow.h"
#include "features/hero/detail/HeroInfoWindow.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/PlayerIconCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/hero/HeroLabel.h"

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;

namespace {

constexpr int mostHeroes = 9;   // four pirates, four sea monsters and the captain

// Uses the largest unit that fits and rounds down: 7199 seconds are 1 hour, 86400 are 1 day. A
// record dated ahead of the clock counts as 0 minutes instead of a negative age.
std::string AgeText(int64_t seconds) {
    constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
    if (seconds < hour) return Text("R7BattleReport4", std::max<int64_t>(seconds, 0) / minute);
    if (seconds < day) return Text("R7BattleReport5", seconds / hour);
    return Text("R7BattleReport6", seconds / day);
}

// The values double as page indexes of the row's "win" controller, so their order must match its
// pages.
enum Result { Defeat, Victory, Draw };

// Both ships go down in a draw, which the record doesn't count as won.
Result ResultOf(const CombatLog& record) {
    if (record.Win == 1) return Victory;
    // Needs both ships below 1: a lost record with 0 - 0 is a draw, one with 0 - 3 a defeat.
    return record.PlayerHP < 1 && record.OpponentHP < 1 ? Draw : Defeat;
}

std::string ResultText(Result result) {
    if (result == Draw) return "[color=#ffe7a8]" + Text("R7_Battle_Tip12");
    return result == Victory ? "[color=#9bd6ff]" + Text("R7BattleReport2")
                             : "[color=#e94281]" + Text("R7BattleReport3");
}

// The colour tag stands in front of the change only, so the trophy count that RefreshRecord writes
// before it keeps its own colour. The minus sign is part of the format, so -12 is passed as 12.
// Widening to 64 bits before negating keeps the smallest int from overflowing.
std::string CupChangeText(int change) {
    if (change == 0) return " +0";
    return change > 0 ? engine::Format("[color=#64ff27] +{0}", change)
                      : engine::Format("[color=#ff6666] -{0}", -int64_t(change));
}

std::string AddressOf(const PlayerIconCfg* icon) { return icon ? PathDF::Common + icon->Icon : ""; }

}   // namespace

void BattleLogPresenter::OpenOrTell() {
    if (GetData<LevelData>().CombatLogs->empty()) return SimTools::ShowStringTipHud("R7BattleReport7");
    ShowWindow<BattleLogPresenter>();
}

void BattleLogPresenter::Open() {
    const std::vector<CombatLog>& records = GetData<LevelData>().CombatLogs;
    // Covers openings that don't come through OpenOrTell, so the view never gets an empty list
    // from here.
    if (records.empty()) {
        engine::Log(engine::LogLevel::Error, "没有战斗记录");
        return Close();
    }
    View().SetRecords(records, TimeManager::GetCurSeconds());
}

void BattleLogPresenter::OnHeroClick(int heroId, int level) {
    if (GetRow<HeroCfg>(heroId).CampType == int(EFilterType::Captain))
        ShowWindow<CaptainPresenter>(EHeroInfoType::Cid, heroId, level);
    else
        ShowWindow<HeroInfoPresenter>(EHeroInfoType::Cid, heroId, level);
}

void BattleLogView::OnCreated() {
    CloseOnClick("actMain/btn_close");
    Part<List>("actMain/list_record").SetRow([this](int index, engine::UiObject& item) {
        // An index past the records leaves the row as it is instead of reading outside the vector.
        if (index < int(_records.size())) RefreshRecord(_records[size_t(index)], static_cast<UiComponent&>(item));
    });
}

void BattleLogView::SetRecords(std::vector<CombatLog> records, int64_t now) {
    // The row callback reads both fields, so they must be set before SetCount asks for rows.
    _records = std::move(records);
    _now = now;
    List& list = Part<List>("actMain/list_record");
    list.SetCount(int(_records.size()));
    list.ScrollTo(0);
}

void BattleLogView::RefreshRecord(const CombatLog& record, UiComponent& item) {
    const Result result = ResultOf(record);
    item.GetController("win").SetIndex(result);
    item.Get("text_result").SetTitle(ResultText(result));
    item.Get("text_score").SetTitle(engine::Format("{0} - {1}", record.PlayerHP, record.OpponentHP));
    const int64_t time = FromDateList(record.Time);
    // A time of 0 leaves the field blank, as its age would be counted from 1970.
    item.Get("text_time").SetTitle(time != 0 ? AgeText(_now - time) : "");

    // Name, avatar and frame are the player's present ones, while trophies, score and line-up come
    // from the record. An old battle therefore shows a new avatar after a change.
    PlayerManager& player = PlayerManager::Ins();
    item.Get("avatar_player").SetIcon(AddressOf(player.GetPlayerAvatar()));
    item.Get("frame_player").SetIcon(AddressOf(player.GetPlayerAvatarFrame()));
    item.Get("text_cup_player").SetTitle(engine::Format("{0} {1}", record.PlayerCup, CupChangeText(record.DifCup)));
    item.Get("text_name_player").SetTitle(player.GetPlayerName());
    SetLineUp(item.Get<List>("list_player"), record.PlayerHeros);

    // The first entry is the avatar and the second the frame. Either may be absent, and then its
    // picture is cleared so that a reused row doesn't keep the last one.
    const std::vector<std::string>& icons = record.OpponentIcons;
    item.Get("avatar_opponent").SetIcon(icons.size() > 0 ? icons[0] : "");
    item.Get("frame_opponent").SetIcon(icons.size() > 1 ? icons[1] : "");
    item.Get("text_cup_op").SetTitle(std::to_string(record.OpponentCup));
    item.Get("text_name_op").SetTitle(record.OpponentName);
    SetLineUp(item.Get<List>("list_op"), record.OpponentHeros);
}

// An opponent's line-up comes from the server: it may be short, or name heroes that this version doesn't have.
void BattleLogView::SetLineUp(List& list, const std::vector<int>& idsAndLevels) {
    // Cards from the row's previous record go back first, or the new line-up would be added to
    // them.
    list.ReturnAll();
    // The list holds pairs of hero ID and level: {11, 5, 12, 7} gives two cards, and an ID at the
    // end without a level is dropped. The limit counts the cards taken, so unknown heroes don't
    // use up a place.
    for (size_t i = 0; i + 1 < idsAndLevels.size() && list.Count() < mostHeroes; i += 2)
        if (const auto* hero = FindRow<HeroCfg>(idsAndLevels[i]))
            SetHeroLab(list.TakeItem(), *hero, idsAndLevels[i + 1]);
}

// The card is too small for its own level text and chip bar.
void BattleLogView::SetHeroLab(UiComponent& item, const HeroCfg& hero, int level) {
    auto& card = item.Get<UiComponent>("lab");
    HeroTool::SetHeroLabelV2(card, HeroTool::HeroConfig2HeroItemShow(hero));
    for (const char* part : {"pb", "text_pb"}) card.Get(part).SetVisible(false);
    item.SetTitle(Text("EQUIP_LEVEL") + std::to_string(level));
    OnClick(item, &BattleLogPresenter::OnHeroClick, hero.ID, level);
}

}   // namespace game
