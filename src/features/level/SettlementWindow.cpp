#include "features/level/SettlementWindow.h"

#include "battle/core/BattleHooks.h"
#include "battle/core/XGameConfig.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/view/StatisticsWindow.h"
#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/ChessData.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/TextField.h"
#include "features/level/AutoChessReport.h"
#include "features/level/SettlementRules.h"
#include "features/shop/ADTool.h"
#include "framework/define/CommonConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/TASDK.h"
#include "tables/ItemsCfg.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiEffects.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace game {

using battle::BattleHooks;
using battle::CombatType;
using battle::EBattleState;
using battle::GameManager;
using battle::MainBattle;
using engine::Task;

namespace {

constexpr int adBonusItem = battle::XGameConfig::Player::ADAddReward[0];
constexpr int adBonusPercent = battle::XGameConfig::Player::ADAddReward[1];
constexpr int adTypeId = 11;

// A battle that the player gave up doesn't count as completed. Both sides still stand then.
void CountIfCompleted(int playerHp, int opponentHp) {
    if (playerHp >= 1 && opponentHp >= 1) return;
    ZaveDedi::EventMgr().Send(EventConfig::OnTaskChallenge);
    ++GetData<PlayerDB>().CompleteTimes;
}

}   // namespace

void SettlementPresenter::Open(EBattleState state, CombatType combatType) {
    MainBattle* battle = GameManager::Battle();
    if (battle) battle->Context.RefreshTimeSpeed(battle::TimeSpeedState::Pause);
    _hasAdBonus = _isAwaitingServer = false;
    View().RefreshView(state, combatType);
    View().RefreshMainReward({});
    View().SetAdShow(false);
    View().Part("btn_statistic").SetVisible(battle);
    if (combatType == CombatType::AutoChess) Spawn(_openLife, SettleAutoChess());
    if (combatType == CombatType::Main) {
        const CombatLog last = SettlementRules::LastBattle();
        _rewardShowData = SettlementRules::MainSettlement(state);
        View().RefreshMainReward(_rewardShowData);
        View().RefreshSettleItem(state, last.DifCup);
        View().SetAdShow(true);
        CountIfCompleted(last.PlayerHP, last.OpponentHP);
    } else if (battle) {
        CountIfCompleted(battle->PlayerHp(), battle->OpponentHp());
    }
}

void SettlementPresenter::ExitXGame() {
    if (_isAwaitingServer) return;
    Close();
    const MainBattle* battle = GameManager::Battle();
    if (!battle) {
        // In the city already. Entering it again leads to the screen that the player has chosen.
        if (CommonConfig::Ins().OpenSimState != OpenSimState::Default) BattleHooks::Ins().BackToCity({});
        return;
    }
    engine::Args args;
    if (battle->Context.Type == CombatType::Main) args = {CombatType::Main, battle->MainLevelId, battle->IsMainNewLV};
    battle->Context.RefreshTimeSpeed(battle::TimeSpeedState::Default);
    GameManager::Ins()->ExitBattle();
    BattleHooks::Ins().BackToCity(std::move(args));
}

void SettlementPresenter::GoHeroClick() {
    CommonConfig::Ins().OpenSimState = OpenSimState::Hero;
    ExitXGame();
}

void SettlementPresenter::GoTalentClick() {
    if (!SystemUnlockManager::Ins().CheckOrTell(PlayerSystemUnlock::Power)) return;
    CommonConfig::Ins().OpenSimState = OpenSimState::TechWin;
    ExitXGame();
}

void SettlementPresenter::OnClickCoinAdBtn() {
    TASDK::Ins().Track(TAEvents::ButtonClick, TAParams::ButtonClick{"ad_click_result_extracoin"});
    ADTool::CheckOrShowAdConfirmDialog(Text("R7_AD_Tip1"), [window = engine::Ref<SettlementPresenter>(this)] {
        if (window) window->AdSuccess();
    });
}

Task<> SettlementPresenter::SettleAutoChess() {
    const auto& unpaid = GetData<ChessData>().UnpaidGames;
    if (unpaid->empty()) co_return;
    const UnpaidChessGame game = unpaid->back();
    View().RefreshAutoChessView({}, game.Place);
    _isAwaitingServer = true;
    const SettlementRules::AutoChessResult result = co_await SettlementRules::AutoChessSettlement(game);
    _isAwaitingServer = false;
    _rewardShowData = result.Paid;
    View().RefreshAutoChessView(_rewardShowData, game.Place);
    View().RefreshSettleItem(EBattleState::Win, result.Score);
    View().SetAdShow(true);
    if (MainBattle* battle = GameManager::Battle()) AutoChessResultTA(*battle, result);
}

void SettlementPresenter::AdSuccess() {
    if (std::exchange(_hasAdBonus, true)) return;
    TASDK::Ins().Track(TAEvents::AdPlaySuccess, TAParams::AdPlaySuccess{adTypeId});
    int gold = 0;
    for (const RewardShow& reward : _rewardShowData)
        if (reward.Id == adBonusItem) gold = reward.Number;
    const int bonus = gold * adBonusPercent / 100;
    RewardTools::ReceiveCommonItem(adBonusItem, TAEvents::NewResChangeReason::FightEndAd, bonus);
    _rewardShowData.push_back(RewardTools::GetRewardShowById(adBonusItem, bonus));
    SoundManager::Ins().PlayEft(SoundNameDefine::GetCoins);
    View().RefreshMainReward(_rewardShowData);
    View().SetAdShow(false);
}

bool& SettlementView::VipBenefitFlag() {
    struct Flag {
        bool IsSet = false;
    };
    static engine::PerRun<Flag> flag;
    return flag->IsSet;
}

void SettlementView::OnCreated() {
    OnClick("btn_exit", &SettlementPresenter::ExitXGame);
    OnClick("btn_statistic", [] { ShowWindow<battle::StatisticsPresenter>(); });
    OnClick("btn_ad", &SettlementPresenter::OnClickCoinAdBtn);
    OnClick("group_fail/btn_fail_hero", &SettlementPresenter::GoHeroClick);
    OnClick("group_fail/btn_fail_talent", &SettlementPresenter::GoTalentClick);
    Part("btn_ad").SetIcon(PathDF::Common + GetRow<ItemsCfg>(adBonusItem).Icon);
    Part("btn_ad/text_add").SetTitle(engine::Format("+{0}%", adBonusPercent));
}

Task<> SettlementView::DoOpenAnimation() {
    Content()->GetTransition("open").Play();
    co_await engine::NextFrame();
}

// Auto-chess always ends in the victory layout, with the place as its title.
void SettlementView::RefreshView(EBattleState state, CombatType type) {
    const bool isChess = type == CombatType::AutoChess, isVictory = isChess || state == EBattleState::Win;
    Content()->GetController("combatType").SetIndex(isChess);
    Content()->GetController("state").SetPage(isVictory ? "win" : state == EBattleState::Tie ? "tie" : "lose");
    RefreshVipView(state, type);
    if (!isVictory) return RefreshFailView(state);
    SetTitleVar("title_over_success", Text("X_FINISHWIN_04"));
    SetTitleVar("title_award_success", Text("X_FINISHWIN_02"));
    SetTitleVar("title_cup_success", "");
    Spawn(_openLife, PlaySucceedEffect());
}

void SettlementView::RefreshMainReward(const std::vector<RewardShow>& rewards) {
    auto& list = Part<engine::List>("reward_list");
    list.ReturnAll();
    for (const RewardShow& reward : rewards) {
        engine::UiComponent& cell = list.TakeItem();
        cell.SetIcon(reward.Icon);
        cell.SetTitle("x" + std::to_string(reward.Number));
        cell.Get("frame").SetIcon(PathDF::Common + SimTools::GetFloorQualityBgIcon(reward.Quality));
        cell.Get("name").SetTitle(reward.Name);
        OnClick(cell, [id = reward.Id] { PopUpTools::ShowPopUp(id, false); });
    }
}

void SettlementView::RefreshAutoChessView(const std::vector<RewardShow>& rewards, int curRank) {
    SetTitleVar("title_over_success", Text("R7_Chess_20") + std::to_string(curRank));
    RefreshMainReward(rewards);
}

void SettlementView::RefreshSettleItem(EBattleState state, int num) {
    const char* sign = num < 0 ? "" : num == 0 && state == EBattleState::Lose ? "-" : "+";
    SetTitleVar(state == EBattleState::Win ? "title_cup_success" : "title_cup_fail", sign + std::to_string(num));
}

void SettlementView::SetAdShow(bool isUsable) { Part("btn_ad").SetEnabled(isUsable); }

void SettlementView::RefreshFailView(EBattleState state) {
    const bool isTie = state == EBattleState::Tie;
    SetTitleVar("title_award_fail", Text("X_FINISHWIN_02"));
    SetTitleVar("title_over_fail", Text(isTie ? "R7_Battle_Tip12" : "X_FINISHWIN_05"));
    SetTitleVar("title_sub_fail", Text(isTie ? "SETTLEMENT_TIE" : "R7_Battle_Tip11"));

    const BattleHooks& guide = BattleHooks::Ins();
    Part("group_fail").SetVisible(!guide.CheckSystemGuide() || guide.CheckGuideCombatComplete());
    SetTitleVar("group_fail/btn_fail_hero/title", Text("Common_Go"));
    SetTitleVar("group_fail/btn_fail_talent/title", Text("Common_Go"));
    const bool isLocked = !SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Power);
    Part<engine::UiComponent>("group_fail/btn_fail_talent").GetController("gray").SetIndex(isLocked);
}

// The flag is only ever set while the card is valid.
void SettlementView::RefreshVipView(EBattleState state, CombatType type) {
    const bool isShown =
        state != EBattleState::Tie && type == CombatType::Main && std::exchange(VipBenefitFlag(), false);
    const bool isWin = state == EBattleState::Win;
    Part("lab_vip_win").SetVisible(isShown && isWin);
    Part("lab_vip_lose").SetVisible(isShown && !isWin);
    Part("title_sub_fail").SetVisible(!isShown);
    if (!isShown) return;
    const PlayerDB& player = GetData<PlayerDB>();
    const int limit = DataManager::GlobalInt(isWin ? "WinTrophyBonus" : "LoseTrophyProtect");
    const int used = isWin ? player.ExtraCupReceiveCount.Get() : player.FailedCupProtectCount.Get();
    Part(isWin ? "lab_vip_win" : "lab_vip_lose")
        .SetTitle(Text(isWin ? "R7_Battle_Tip14" : "R7_Battle_Tip13", limit - used, limit));
}

void SettlementView::SetTitleVar(std::string_view path, const std::string& text) {
    auto& field = Part<engine::TextField>(path);
    field.SetVar("TITLE", text);
    field.ApplyVars();
}

Task<> SettlementView::PlaySucceedEffect() {
    const auto play = [this](std::string_view holder, std::string_view effect) {
        CommonTools::CreatEffect(Part<engine::Graph>(holder), CommonTools::EffectPath(effect), {350, 350, 350}, true);
    };
    co_await engine::DelayReal(700);
    play("onceEffect", "Combat/effect_ui_jiesuan_once");
    SoundManager::Ins().PlayEft(SoundNameDefine::RewardItem);
    co_await engine::DelayReal(500);
    play("loopEffect", "Combat/effect_ui_jiesuan_loop");
}

}   // namespace game
