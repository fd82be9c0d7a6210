#pragma once

#include "battle/core/BattleDisplay.h"
#include "battle/view/HudCaptain.h"
#include "battle/view/HudLobby.h"
#include "battle/view/HudPopUps.h"
#include "battle/view/HudWavePanel.h"
#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <optional>

namespace game::battle {

class XMainView;

// The battle's HUD. It shows what the battle tells it through `BattleDisplay`, and passes on what belongs to the
// banner, emoji, cut-in and boss windows.
class XMainPresenter final : public PresenterOf<XMainView>, public BattleDisplay {
public:
    void Open();
    void OnUpdate(float dt) override;
    void OnDestroy() override { ForgetRefs(); }   // the battle lives on for a moment, and must show nothing here

    void SetPlayerHp(int hp, int maxHp) override;
    void SetOpponentHp(int hp, int maxHp) override;
    void SetWave(int wave) override;
    void SetTime(int time) override;
    void SetTimeCommEnable(bool isShow) override;
    void SetEndCD(bool isShow, int cdNum) override;

    void SetCoin(int num) override;
    void CoinIncreaseAnim(ECamp camp, int num, std::optional<engine::Vector2> uiPos = {}) override;
    void ExpIncreaseAnim(ECamp camp, int num, std::optional<engine::Vector2> uiPos = {}) override;
    engine::Vector2 GetCoinPos() override;

    void SetMonsterCount(ECamp camp, std::span<const int> counts) override;
    void UpdateMonsterCount(ECamp camp, std::span<const int> counts) override;
    void UpdateMonsterHP(ECamp camp, int hp, float ratio) override;
    void ShowMonsterList(bool boss) override;
    void HideMonstersList() override;
    void PlayMonsterInfoTS(bool down) override;
    void MonsterFlyToUIAnim(int effectId, engine::Vector3 from, int quality,
                            const std::vector<int>& qualityList) override;

    void InitCaptainLevelInfo(engine::Vector2 mySpawn, engine::Vector2 enemySpawn) override;
    void ShowCaptainLevel(bool isShow) override;
    void SetCaptainLevel(int lv, ECamp camp, bool isLvUp) override;
    void UpdateUpLvCost(bool isNotFull, bool isEnough, int price) override;
    void InitCaptainSkillInfo(ECamp camp, CaptainEntity* captain) override;
    void UpdateCaptainSkillCD(ECamp camp, CaptainEntity* captain) override;
    void ShowCaptainSilenceEffect(ECamp camp, bool isShow) override;
    void ShowCaptainFrozenEffect(ECamp camp, bool isShow) override;
    void ShowCaptainReleaseEffect(ECamp camp) override;
    void ShowCaptainSkillBanner(ECamp camp, std::string_view skillImage) override;

    void RefreshChessView(const LobbyStandings& allData, int curOppoInsId, int selfInsId, bool isRoundEnd) override;
    void SetEnemyUpLvInfoShow(bool isShow) override;

    void ShowHeroTextBubble(std::string_view text, engine::Vector3 pos) override;
    void ShowExchangeHero(const HeroData& myHeroData, const HeroData& enemyHeroData) override;
    void SendMainEmoji(ECamp camp, int emojiId) override;

    void ShowRoundBannerStart() override;
    void ShowRoundBannerReward(ERoundDefensive defensive, bool playerOnHurt, int silver) override;
    engine::Task<> ShowSurrenderBanner(ECamp camp) override;
    void SetBannerCloseCallback(engine::Callback<void()> callback) override;
    void ShowBossNotice(const XMonsterCfg& boss, int bossWave) override;
    void HideBossNotice() override;

    // The player's taps.
    void DOUpLv();
    bool AskSurrender();   // false if the question is open already, or there is nothing to give up
    void DOCaptainSkill();
    void ShowSummonProbability(ECamp camp);
    void SetMainBattleArray(ECamp camp);
    void SetChessBattleArray(const Combatant& combatant, engine::Vector2 uiPos);
    static void Surrender();

private:
    bool _isUnderAttack = false;
};

class XMainView final : public ViewOf<XMainPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_MainView", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float dt) override;
    void OnDestroy() override;

    void ShowPlayers(CombatType type);
    void SetChessView() { _lobby->AllowRefresh(); }   // without it the lobby list stays hidden
    void SetHp(ECamp camp, int hp, int maxHp);
    void SetWave(int wave);
    void SetTime(int seconds);
    void SetEndCD(bool isShow, int cdNum);
    // A clock with nothing to count gives way to a sign, and between two waves an empty board gets a hint.
    void ShowPhase(bool isBoardEmpty);

    HudWavePanel& Waves() { return *_waves; }
    HudCaptain& Captain(ECamp camp) { return camp == ECamp::Player ? *_ownCaptain : *_enemyCaptain; }
    HudLobby& Lobby() { return *_lobby; }
    HudPopUps& PopUps() { return *_popUps; }
    engine::UiObject& GetExpIconObj() const { return Part("lab_coin1"); }
    engine::UiObject& GetBossIconLoader() const { return Part("boss_icon_loader"); }

    // The tutorial calls these by name.
    engine::UiObject* GetGuideUpBtn() const { return &Part("myUpLvInfo/upBtn"); }
    void OnGuideUpBtn() { GetGuideUpBtn()->FireClick(); }
    engine::UiObject* GetGuideMySummon() const { return &Part("myUpLvInfo/mybg"); }
    void OnGuideMySummon();
    engine::UiObject* GetCaptainGuideBtn() const { return &Part("captain_self"); }
    void OnCaptainGuideBtn();

    // Nothing in the game calls this yet.
    void SetTimeOverShow();

private:
    std::optional<HudWavePanel> _waves;
    std::optional<HudCaptain> _ownCaptain, _enemyCaptain;
    std::optional<HudLobby> _lobby;
    std::optional<HudPopUps> _popUps;
    engine::Controller *_phase = nullptr, *_hint = nullptr;
    int _clockSeconds = 0;
};

}   // namespace game::battle
