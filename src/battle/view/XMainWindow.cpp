#include "battle/view/XMainWindow.h"

#include "battle/core/BaseBattle.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/view/StatisticsWindow.h"
#include "battle/view/ViewTools.h"
#include "battle/view/XBannerWindow.h"
#include "battle/view/XBossInfoWindow.h"
#include "battle/view/XCaptainSkillWindow.h"
#include "battle/view/XEmojiWindow.h"
#include "battle/view/XSurrenderWindow.h"
#include "engine/core/Callback.h"
#include "engine/input/Input.h"
#include "engine/tween/NodeTweens.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/SkillListCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/CommonTools.h"

namespace game::battle {
namespace {

using engine::UiComponent;
using engine::Vector2;
using engine::Vector3;

template <class T>
T& OpenOnce() {
    T* open = ZaveDedi::UIMgr().GetWindow<T>();
    return open ? *open : ZaveDedi::UIMgr().ShowWindow<T>();
}

PlayerEntity* SideOf(ECamp camp) { return CurrentBattle() ? CurrentBattle()->GetPlayerEntity(camp) : nullptr; }

bool IsUnderAttack(const BaseBattle& battle) {
    for (const auto& [id, monster] : battle.Entities().Monsters)
        if (monster->Camp == ECamp::Opponent && monster->IsBorn && !monster->IsDead()) return true;
    return false;
}

HudPopUps::StarNums CountStars(int insID) {
    HudPopUps::StarNums starNums{};
    if (const BattleContext* context = BattleContext::Current())
        for (const auto& [id, hero] : context->Entities().GetHeros(insID))
            ++starNums[size_t(std::clamp(hero->CurStar, 1, int(starNums.size())) - 1)];
    return starNums;
}

}   // namespace

void XMainPresenter::Open() {
    const BattleContext* context = BattleContext::Current();
    const CombatType type = context ? context->Type : CombatType::Main;
    View().ShowPlayers(type);
    if (type == CombatType::AutoChess) View().SetChessView();
}

void XMainPresenter::OnUpdate(float) {
    const BaseBattle* battle = CurrentBattle();
    View().ShowPhase(battle && battle->InBattle() && battle->Entities().GetHeros(LocalPlayerInsID).empty());

    // Most captains can only cast at a wave, so the button's glow comes and goes with it.
    const bool isUnderAttack = battle && IsUnderAttack(*battle);
    if (std::exchange(_isUnderAttack, isUnderAttack) != isUnderAttack && battle) battle->Context.RefreshCaptainSkill();
}

void XMainPresenter::SetPlayerHp(int hp, int maxHp) { View().SetHp(ECamp::Player, hp, maxHp); }
void XMainPresenter::SetOpponentHp(int hp, int maxHp) { View().SetHp(ECamp::Opponent, hp, maxHp); }
void XMainPresenter::SetWave(int wave) { View().SetWave(wave); }
void XMainPresenter::SetTime(int time) { View().SetTime(time); }
void XMainPresenter::SetTimeCommEnable(bool isShow) { View().Part("channel/TimeText").SetVisible(isShow); }
void XMainPresenter::SetEndCD(bool isShow, int cdNum) { View().SetEndCD(isShow, cdNum); }

void XMainPresenter::SetCoin(int num) { View().GetExpIconObj().SetTitle(std::to_string(num)); }

void XMainPresenter::CoinIncreaseAnim(ECamp, int num, std::optional<Vector2> uiPos) {
    if (num == 0) return;
    View().PopUps().ShowGain("LabelItemFloat", num, uiPos.value_or(GetCoinPos()));
    View().Content()->GetTransition("CoinIncrease").Play();
}

void XMainPresenter::ExpIncreaseAnim(ECamp camp, int num, std::optional<Vector2> uiPos) {
    View().PopUps().ShowGain("LabelItemFloat_Exp", num, uiPos.value_or(GetCoinPos()));
    if (camp == ECamp::Player) View().Content()->GetTransition("CoinIncrease").Play();
}

Vector2 XMainPresenter::GetCoinPos() { return View().GetExpIconObj().Position(); }

void XMainPresenter::SetMonsterCount(ECamp camp, std::span<const int> counts) {
    View().Waves().SetMonsterCount(camp, counts);
}
void XMainPresenter::UpdateMonsterCount(ECamp camp, std::span<const int> counts) {
    View().Waves().UpdateMonsterCount(camp, counts);
}
void XMainPresenter::UpdateMonsterHP(ECamp camp, int hp, float ratio) {
    View().Waves().UpdateMonsterHp(camp, hp, ratio);
}
void XMainPresenter::ShowMonsterList(bool boss) { View().Waves().ShowMonsterList(boss); }
void XMainPresenter::HideMonstersList() { View().Waves().HideMonstersList(); }
void XMainPresenter::PlayMonsterInfoTS(bool down) { View().Waves().PlayMonsterInfoTS(down); }

void XMainPresenter::MonsterFlyToUIAnim(int effectId, Vector3 from, int quality, const std::vector<int>&) {
    const std::optional<Vector3> counter = View().Waves().GetQualityPos(quality);
    EffectManager* effects = EffectManager::Ins();
    const EffectRef effect = counter && effects ? effects->ShowEffect(effectId, from) : nullptr;
    if (!effect) return;
    TweenPosition(effect->Object(), *counter, 1).OwnedBy(_life).OnDone([this, effect] {
        if (effect) effect->Stop();
        ShowMonsterList(false);
    });
}

// The panels are docked in the two decks, so that they never cover a cell.
void XMainPresenter::InitCaptainLevelInfo(Vector2, Vector2) {
    View().Captain(ECamp::Player).InitUpLevel();
    View().Captain(ECamp::Opponent).InitUpLevel();
}

void XMainPresenter::ShowCaptainLevel(bool isShow) {
    View().Captain(ECamp::Player).ShowLevelPanel(isShow);
    View().Captain(ECamp::Opponent).ShowLevelPanel(isShow);
}

void XMainPresenter::SetCaptainLevel(int lv, ECamp camp, bool isLvUp) {
    View().Captain(camp).SetLevel(lv, isLvUp);
    if (!isLvUp || camp != ECamp::Player) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::LevelUp);
    ShowSummonProbability(camp);
    View().Captain(camp).SummonProbabilityInfoAutoHide();
}

void XMainPresenter::UpdateUpLvCost(bool isNotFull, bool isEnough, int price) {
    View().Captain(ECamp::Player).UpdateUpLvCost(isNotFull, isEnough, price);
}

void XMainPresenter::InitCaptainSkillInfo(ECamp camp, CaptainEntity* captain) {
    if (!captain) return;
    const std::string_view head = captain->Config->HeroIcon;
    const SkillListCfg* skill = captain->SkillListCfg;
    View().Captain(camp).InitCaptainSkillInfo(head, skill && !skill->SkillIcon.empty() ? skill->SkillIcon : head);
}

void XMainPresenter::UpdateCaptainSkillCD(ECamp camp, CaptainEntity* captain) {
    HudCaptain& shown = View().Captain(camp);
    if (!captain) return shown.ShowCaptainSkill(false);
    // In auto-chess the opponent's button stays hidden between two pairings.
    if (camp == ECamp::Player || captain->Battle->Context.Type == CombatType::Main) shown.ShowCaptainSkill(true);
    shown.UpdateCaptainSkillCD(captain->SkillSumCd, captain->SkillRemainCd, captain->CheckCaptainSkill());
}

void XMainPresenter::ShowCaptainSilenceEffect(ECamp camp, bool isShow) {
    View().Captain(camp).ShowSilenceEffect(isShow);
}
void XMainPresenter::ShowCaptainFrozenEffect(ECamp camp, bool isShow) { View().Captain(camp).ShowFrozenEffect(isShow); }
void XMainPresenter::ShowCaptainReleaseEffect(ECamp camp) { View().Captain(camp).ShowReleaseEffect(); }

void XMainPresenter::ShowCaptainSkillBanner(ECamp camp, std::string_view skillImage) {
    OpenOnce<XCaptainSkillPresenter>().PlayAnim(camp, skillImage);
}

void XMainPresenter::RefreshChessView(const LobbyStandings& allData, int curOppoInsId, int selfInsId, bool isRoundEnd) {
    View().Lobby().Refresh(allData, curOppoInsId, selfInsId, isRoundEnd);
    for (const LobbyEntry& entry : allData)
        if (entry.Player->InsID == selfInsId) SetPlayerHp(entry.Player->HP, entry.Player->MaxHP);
}

void XMainPresenter::SetEnemyUpLvInfoShow(bool isShow) {
    View().Captain(ECamp::Opponent).ShowLevelPanel(isShow);
    View().Captain(ECamp::Opponent).ShowCaptainSkill(isShow);
}

void XMainPresenter::ShowHeroTextBubble(std::string_view text, Vector3 pos) {
    View().PopUps().ShowHeroTextBubble(text, pos);
}

void XMainPresenter::ShowExchangeHero(const HeroData& myHeroData, const HeroData& enemyHeroData) {
    View().PopUps().ShowExchangeHero(myHeroData, enemyHeroData);
}

void XMainPresenter::SendMainEmoji(ECamp camp, int emojiId) {
    if (auto* emoji = ZaveDedi::UIMgr().GetWindow<XEmojiPresenter>()) emoji->SendMainEmoji(camp, emojiId);
}

void XMainPresenter::ShowRoundBannerStart() { XBannerTool::ShowRoundBannerStart(); }

void XMainPresenter::ShowRoundBannerReward(ERoundDefensive defensive, bool playerOnHurt, int silver) {
    XBannerTool::ShowRoundBannerReward(defensive, playerOnHurt, silver);
}

engine::Task<> XMainPresenter::ShowSurrenderBanner(ECamp camp) { return XBannerTool::ShowSurrenderBanner(camp); }

void XMainPresenter::SetBannerCloseCallback(engine::Callback<void()> callback) {
    XBannerTool::AfterBanners(std::move(callback));
}

void XMainPresenter::ShowBossNotice(const XMonsterCfg& boss, int bossWave) {
    OpenOnce<XBossInfoPresenter>().RandomBoss(boss, bossWave);
}

void XMainPresenter::HideBossNotice() {
    View().Part("boss").SetVisible(false);
    ZaveDedi::UIMgr().HideWindow<XBossInfoPresenter>();
}

void XMainPresenter::DOUpLv() {
    PlayerEntity* player = SideOf(ECamp::Player);
    if (!player || CurrentBattle()->IsFinished()) return;
    if (player->DOUpCaptainLevel(true) == ECaptainUpgrade::NotAffordable) SimTools::ShowStringTipHud("R7_Battle_Tip2");
}

bool XMainPresenter::AskSurrender() {
    UIManager& windows = ZaveDedi::UIMgr();
    if (!CurrentBattle() || !CurrentBattle()->InBattle() || windows.GetWindow<XSurrenderPresenter>()) return false;
    windows.ShowWindow<XSurrenderPresenter>(&XMainPresenter::Surrender);
    return true;
}

void XMainPresenter::DOCaptainSkill() {
    const BaseBattle* battle = CurrentBattle();
    CaptainEntity* captain = battle && battle->InBattle() ? battle->Entities().FindCaptain(LocalPlayerInsID) : nullptr;
    if (captain) captain->DoCaptainSkill(false);
}

void XMainPresenter::ShowSummonProbability(ECamp camp) {
    if (const PlayerEntity* side = SideOf(camp))
        View().Captain(camp).ShowSummonProbability(side->CaptainLevel, side->GetSommonProbability());
}

void XMainPresenter::SetMainBattleArray(ECamp camp) {
    const BaseBattle* battle = CurrentBattle();
    if (battle) View().PopUps().ShowLineUp(camp, CrewOf(camp), CountStars(battle->GetInsID(camp)));
}

void XMainPresenter::SetChessBattleArray(const Combatant& combatant, Vector2 uiPos) {
    View().PopUps().ShowLobbyLineUp(combatant, CountStars(combatant.InsID), uiPos);
}

void XMainPresenter::Surrender() {
    ZaveDedi::UIMgr().HideWindow<StatisticsPresenter>();
    BaseBattle* battle = CurrentBattle();
    if (battle && battle->InBattle()) battle->Surrender(ECamp::Player);
}

void XMainView::OnCreated() {
    _waves.emplace(Part<UiComponent>("com_monsters"));
    _ownCaptain.emplace(Part<UiComponent>("myUpLvInfo"), Part<UiComponent>("captain_self"), true);
    _enemyCaptain.emplace(Part<UiComponent>("enemyUpLvInfo"), Part<UiComponent>("captain_oppo"), false);
    _lobby.emplace(Part<UiComponent>("list_chess_avatar"),
                   [this](const Combatant& player, Vector2 uiPos) { Presenter().SetChessBattleArray(player, uiPos); });
    _popUps.emplace(*Content());
    _phase = &Part<UiComponent>("channel").GetController("phase");
    _hint = &Content()->GetController("hint");
    Part("list_hp_player").SetVisible(false);
    Part("list_hp_oppnent").SetVisible(false);
    SetWave(1);

    OnClick("btn_surrender", &XMainPresenter::AskSurrender);
    OnClick("myUpLvInfo/upBtn", &XMainPresenter::DOUpLv);
    OnClick("myUpLvInfo/mybg", &XMainPresenter::ShowSummonProbability, ECamp::Player);
    OnClick("enemyUpLvInfo/enemybg", &XMainPresenter::ShowSummonProbability, ECamp::Opponent);
    OnClick("captain_self", &XMainPresenter::DOCaptainSkill);
    OnClick("avatar_player/frame", &XMainPresenter::SetMainBattleArray, ECamp::Player);
    OnClick("avatar_opponent/frame", &XMainPresenter::SetMainBattleArray, ECamp::Opponent);
    OnClick("btn_data", [] { ZaveDedi::UIMgr().ShowWindow<StatisticsPresenter>(); });
    OnClick("btn_emoji", [] {
        if (auto* emoji = ZaveDedi::UIMgr().GetWindow<XEmojiPresenter>()) emoji->ClickEmojiBtn();
    });
    OnClick("boss_icon_loader", [] {
        if (auto* boss = ZaveDedi::UIMgr().GetWindow<XBossInfoPresenter>()) boss->View().ShowBossInfo();
    });
}

// A press dismisses what a tap has opened. The tap that opens it acts on release, so it comes later.
void XMainView::OnUpdate(float) {
    if (!engine::Input::PointerWentDown()) return;
    _popUps->HideLineUp();
    _ownCaptain->HideSummonProbability();
    _enemyCaptain->HideSummonProbability();
}

void XMainView::OnDestroy() {
    _lobby.reset();
    _popUps.reset();
    _ownCaptain.reset();
    _enemyCaptain.reset();
}

void XMainView::ShowPlayers(CombatType type) {
    Content()->GetController("type").SetIndex(int(type));
    const PlayerBadge player = PlayerBadge::OfPlayer();
    Part("text_name_player").SetTitle(player.Name);
    player.ShowOn(Part<UiComponent>("avatar_player"));
    if (type != CombatType::Main) return;
    const PlayerBadge opponent = PlayerBadge::OfOpponent();
    Part("text_name_opponent").SetTitle(opponent.Name);
    opponent.ShowOn(Part<UiComponent>("avatar_opponent"));
}

void XMainView::SetHp(ECamp camp, int hp, int maxHp) {
    const bool isPlayer = camp == ECamp::Player;
    auto& hearts = Part<UiComponent>(isPlayer ? "list_hp_player" : "list_hp_oppnent");
    const int count = std::clamp(maxHp, 0, hearts.ChildCount());
    const bool wasShown = hearts.IsVisible();
    hearts.SetVisible(true);
    for (int i = 0; i < hearts.ChildCount(); ++i) hearts.ChildAt(i)->SetVisible(i < count);
    for (int i = 0; i < count; ++i) {
        auto& heart = static_cast<UiComponent&>(*hearts.ChildAt(isPlayer ? i : count - 1 - i));
        engine::Controller& state = heart.GetController("state");
        if (wasShown && state.Index() == 1 && i >= hp) heart.GetTransition("lose").Play();
        state.SetIndex(i < hp);
    }
}

void XMainView::SetWave(int wave) {
    const std::string text = wave < 1 ? "" : Text("X_FINISHWIN_11", wave);
    engine::UiObject& label = Part("channel/WaveText");
    if (label.Title() == text) return;
    label.SetTitle(text);
    Part<UiComponent>("channel").GetTransition("next").Play();
}

void XMainView::SetTime(int seconds) {
    if (seconds < 0) return;
    _clockSeconds = seconds;
    engine::UiObject& clock = Part("channel/TimeText");
    clock.SetVisible(true);
    clock.SetTitle(CommonTools::GetFormatTime(seconds));
}

void XMainView::SetEndCD(bool isShow, int cdNum) {
    Part("channel/EndCDTips").SetVisible(isShow);
    if (!isShow) return;
    Part("channel/end_cd").SetTitle(CommonTools::GetFormatTime(cdNum));
    Part<UiComponent>("channel").GetTransition("tick").Play();
    SoundManager::Ins().PlaySkill("Countdown");
}

void XMainView::ShowPhase(bool isBoardEmpty) {
    const bool isFighting = _waves->IsShown();
    _phase->SetIndex(isFighting || _clockSeconds == 0);
    _hint->SetIndex(isBoardEmpty && !isFighting);
}

void XMainView::OnGuideMySummon() {
    Presenter().ShowSummonProbability(ECamp::Player);
    ResumeCombatSpeed();
}

void XMainView::OnCaptainGuideBtn() {
    ResumeCombatSpeed();
    GetCaptainGuideBtn()->FireClick();
}

void XMainView::SetTimeOverShow() { Part("channel/TimeText").SetTitle(Text("R7_Battle_Tip5")); }

}   // namespace game::battle
