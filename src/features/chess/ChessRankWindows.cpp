/*
 * Fills the auto-chess leaderboards and the list of their rewards from one reply of the server.
 * The tag bar keeps that reply and hands parts of it to the area board or the global board while
 * hiding the other, so switching tabs needs no new request. Both boards remember the player's rank
 * when they open and pass it to the reward window, which marks the band that holds it. Their lists
 * share FillBoard, and their rows share FillRow, which is also used for the player's own row above
 * the area list.
 */
#include "features/chess/ChessRankWindows.h"

#include "battle/view/ViewTools.h"
#include "data/blocks/ChessData.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "features/chess/ChessAreas.h"
#include "framework/ui/WindowKit.h"
#include "tables/AutoChessRewardCfg.h"
#include "ui_common/rewards/RewardList.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;

namespace {

// noMedal is also the index just after the last medal, so std::min(index, noMedal) turns a list
// position into a page: position 0 gives 0, position 2 gives 2, and position 7 gives 3.
constexpr int medals = 3, noMedal = 3;   // the pages of "rank_type" are gold, silver, bronze and none

int OwnArea() { return GetData<ChessData>().CurArenaId; }

struct BoardRow {
    int Medal = noMedal;
    std::string Rank, Name;
    int64_t Score = 0;
    bool IsSelf = false;
};

void FillRow(UiComponent& item, const BoardRow& row) {
    item.GetController("rank_type").SetIndex(row.Medal);
    item.GetController("is_self").SetIndex(row.IsSelf);
    item.Get("no").SetTitle(row.Rank);
    item.Get("name").SetTitle(row.Name);
    item.Get("score").SetTitle(CommonTools::FormatNum(row.Score));
}

// Both boards have these parts.
void FillBoard(UiComponent& board, size_t rows, List::RowFunction fill) {
    // Page 1 of "empty" belongs to a board without rows, page 0 to one with rows.
    board.GetController("empty").SetIndex(rows == 0);
    List& list = board.Get<List>("rank_list");
    list.SetRow(std::move(fill));
    list.SetCount(int(rows));
    // An empty board has no row 0 to scroll to.
    if (rows > 0) list.ScrollTo(0);
}

}   // namespace

void ChessRankTagPresenter::Open(ChessService::RankList boards) {
    _boards = std::move(boards);
    OnAreaBtnClick();
}

// The boards are windows of their own, so closing the bar has to hide them as well.
void ChessRankTagPresenter::OnClosed() {
    HideWindow<ChessRankAreaPresenter>();
    HideWindow<ChessRankGlobalPresenter>();
}

// Open calls this too, which makes the area board the first one shown.
void ChessRankTagPresenter::OnAreaBtnClick() {
    View().SetTab(EChessRankType::Area);
    ShowWindow<ChessRankAreaPresenter>(_boards.rank_value, _boards.rank, _boards.rank_list);
    HideWindow<ChessRankGlobalPresenter>();
}

void ChessRankTagPresenter::OnGlobalBtnClick() {
    View().SetTab(EChessRankType::Global);
    ShowWindow<ChessRankGlobalPresenter>(_boards.area_rank_list);
    HideWindow<ChessRankAreaPresenter>();
}

void ChessRankTagView::OnCreated() {
    CloseOnClick("BottomBar/btn_return");
    OnClick("BottomBar/btn_area", &ChessRankTagPresenter::OnAreaBtnClick);
    OnClick("BottomBar/btn_global", &ChessRankTagPresenter::OnGlobalBtnClick);
}

void ChessRankTagView::SetTab(EChessRankType board) {
    Part<UiComponent>("BottomBar").GetController("tab").SetIndex(board == EChessRankType::Global);
}

void ChessRankAreaPresenter::Open(int64_t ownScore, int ownRank, std::vector<ChessRankItem> players) {
    _rank = ownRank;
    View().SetArea(OwnArea());
    View().SetOwnRow(ownScore, ownRank);
    View().SetPlayers(std::move(players), ownRank);
}

void ChessRankAreaPresenter::OnRewardBtnClick() { ShowWindow<ChessRankRewardPresenter>(EChessRankType::Area, _rank); }

void ChessRankAreaView::SetArea(int areaId) {
    Part("level_title").SetTitle(Text("R7_Chess_12", ChessAreas::NameOf(areaId)));
    Part("emblem").SetIcon(ChessAreas::IconOf(areaId));
}

void ChessRankAreaView::SetOwnRow(int64_t score, int rank) {
    auto& row = Part<UiComponent>("self_rank");
    // A rank below 1 means there is no number to show, so a text takes its place.
    FillRow(row, {.Medal = rank == 1 || rank == 2 ? rank - 1 : noMedal,
                  .Rank = rank < 1 ? Text("ArenaLeaderboard_02") : std::to_string(rank),
                  .Name = PlayerManager::Ins().GetPlayerName(),
                  .Score = score,
                  .IsSelf = true});
    battle::PlayerBadge::OfPlayer().ShowOn(row.Get<UiComponent>("avatar"));
}

void ChessRankAreaView::SetPlayers(std::vector<ChessRankItem> players, int ownRank) {
    // The count is taken before the call because the lambda moves the vector away, and C++ doesn't
    // fix the order in which a call's arguments are evaluated. The lambda then owns the players,
    // so filling rows doesn't depend on the caller's vector.
    const size_t rows = players.size();
    FillBoard(*Content(), rows, [players = std::move(players), ownRank](int index, engine::UiObject& item) {
        const ChessRankItem& player = players[size_t(index)];
        // The player's own row is recognised by its rank. It takes the name from PlayerManager and
        // not from the reply.
        const bool isSelf = player.rank == ownRank;
        auto& row = static_cast<UiComponent&>(item);
        // The medal follows the position in the list, while the number shown is the rank in the
        // reply.
        FillRow(row, {.Medal = std::min(index, noMedal),
                      .Rank = std::to_string(player.rank),
                      .Name = isSelf ? PlayerManager::Ins().GetPlayerName() : player.name,
                      .Score = player.rank_value,
                      .IsSelf = isSelf});
        battle::PlayerBadge::OfIcons(player.icon, player.frame).ShowOn(row.Get<UiComponent>("avatar"));
    });
}

void ChessRankGlobalPresenter::Open(std::vector<ChessAreaRankItem> areas) {
    // Looks for the player's area by its id. If it isn't listed the rank becomes 0, for which
    // SetBands marks no band.
    const auto own = std::ranges::find(areas, OwnArea(), &ChessAreaRankItem::area);
    _rank = own == areas.end() ? 0 : own->rank;
    // SetMap only reads the areas and must come first, since the next call moves them away.
    View().SetMap(areas, OwnArea());
    View().SetAreas(std::move(areas), OwnArea());
}

void ChessRankGlobalPresenter::OnRewardBtnClick() {
    ShowWindow<ChessRankRewardPresenter>(EChessRankType::Global, _rank);
}

void ChessRankGlobalView::SetMap(const std::vector<ChessAreaRankItem>& areas, int ownAreaId) {
    auto& map = Part<UiComponent>("world");
    ChessAreas::FillMap(map, ownAreaId);
    // Goes through all three medals even if fewer areas are listed, so that a medal without an
    // island is hidden and doesn't keep an earlier place. Place 0 uses "icon_no1".
    for (size_t place = 0; place < medals; ++place) {
        engine::UiObject& medal = map.Get(engine::Format("icon_no{0}", place + 1));
        const UiComponent* island = place < areas.size() ? ChessAreas::FindIsland(map, areas[place].area) : nullptr;
        medal.SetVisible(island != nullptr);
        // Puts the medal at the middle of the island: with X 100 and width 60 it gets X 130.
        if (island) medal.SetPosition(island->X() + island->Width() / 2, island->Y() + island->Height() / 2);
    }
}

void ChessRankGlobalView::SetAreas(std::vector<ChessAreaRankItem> areas, int ownAreaId) {
    // Counted before the lambda takes the vector, as in SetPlayers.
    const size_t rows = areas.size();
    FillBoard(*Content(), rows, [areas = std::move(areas), ownAreaId](int index, engine::UiObject& item) {
        const ChessAreaRankItem& area = areas[size_t(index)];
        item.SetIcon(ChessAreas::IconOf(area.area));
        FillRow(static_cast<UiComponent&>(item), {.Medal = std::min(index, noMedal),
                                                  .Rank = std::to_string(area.rank),
                                                  .Name = ChessAreas::NameOf(area.area),
                                                  .Score = area.rank_value,
                                                  .IsSelf = area.area == ownAreaId});
    });
}

void ChessRankRewardPresenter::Open(EChessRankType board, int rank) {
    if (board == EChessRankType::Area)
        View().SetTexts(Text("R7_Chess_14", ChessAreas::NameOf(OwnArea())), Text("R7_Chess_16"));
    else
        View().SetTexts(Text("R7_Chess_13"), Text("R7_Chess_15"));
    // Collects the bands of this board in table order. A row without exactly two bounds is
    // skipped, because SetBands reads Rank[0] and Rank[1] unchecked.
    std::vector<const AutoChessRewardCfg*> bands;
    for (const AutoChessRewardCfg& band : AllRows<AutoChessRewardCfg>())
        if (band.Group == int(board) && band.Rank.size() == 2) bands.push_back(&band);
    View().SetBands(bands, rank);
}

void ChessRankRewardView::OnCreated() {
    CloseOnClick("btn_mask");
    CloseOnClick("act_main/btn_close");
}

void ChessRankRewardView::SetTexts(std::string_view title, std::string_view hint) {
    Part("act_main/title").SetTitle(title);
    Part("act_main/last_result_text").SetTitle(hint);
}

void ChessRankRewardView::SetBands(const std::vector<const AutoChessRewardCfg*>& bands, int rank) {
    List& list = Part<List>("act_main/rank_list");
    // The rows of an earlier filling go back first, so that the new bands don't join them.
    list.ReturnAll();
    for (const AutoChessRewardCfg* band : bands) {
        const int first = band->Rank[0], last = band->Rank[1];
        UiComponent& row = list.TakeItem();
        // A band of one rank shows a single number, a wider one its range: 1 and 1 give "1", 4 and
        // 10 give "4~10".
        row.Get("level").SetTitle(first == last ? std::to_string(first) : engine::Format("{0}~{1}", first, last));
        // Only a band of a single rank can have a medal. Rank 1 gives page 0, rank 3 gives page 2,
        // and from rank 4 on the result is noMedal.
        row.GetController("rank_type").SetIndex(first == last && first >= 1 ? std::min(first - 1, noMedal) : noMedal);
        // A rank below 1 means the player isn't ranked, so it is ruled out before the band is
        // asked.
        row.GetController("isSelf").SetIndex(rank >= 1 && ChessManager::IsInBand(*band, rank));
        RewardList::FillFromBag(row.Get<List>("rewardList"), band->Reward);
    }
}

}   // namespace game
