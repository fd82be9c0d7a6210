#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/Callback.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace game {
struct HeroData;
struct XMonsterCfg;
}   // namespace game

namespace game::battle {

class CaptainEntity;
struct Combatant;

// A player of an auto-chess lobby and his slot in the HUD, which he keeps for the whole game. The local player's is 0.
struct LobbyEntry {
    int Slot = 0;
    const Combatant* Player = nullptr;
};
using LobbyStandings = std::vector<LobbyEntry>;   // from the first place down

// What the battle shows in windows: battle.Display(). The HUD, XMainPresenter, derives from it and passes on what
// belongs to the banner, emoji, boss and captain windows. The defaults show nothing, so a battle also runs without it.
class BattleDisplay {
public:
    static BattleDisplay& Nothing();

    virtual ~BattleDisplay() = default;

    // Hearts, turn and clocks. Times are whole seconds, and a negative one is ignored.
    virtual void SetPlayerHp(int /*hp*/, int /*maxHp*/) {}
    virtual void SetOpponentHp(int /*hp*/, int /*maxHp*/) {}
    virtual void SetWave(int /*wave*/) {}
    virtual void SetTime(int /*time*/) {}
    virtual void SetTimeCommEnable(bool /*isShow*/) {}
    virtual void SetEndCD(bool /*isShow*/, int /*cdNum*/) {}

    // Silver. Without a position the gain appears at the coin label.
    virtual void SetCoin(int /*num*/) {}
    virtual void CoinIncreaseAnim(ECamp /*camp*/, int /*num*/, std::optional<engine::Vector2> /*uiPos*/ = {}) {}
    virtual engine::Vector2 GetCoinPos() { return {}; }

    // The waves' panel. `camp` sends the monsters; `counts` are per quality, `qualityList` holds running totals. The
    // first hides the counters of a new wave until ShowMonsterList, the second keeps them up to date.
    virtual void SetMonsterCount(ECamp /*camp*/, std::span<const int> /*counts*/) {}
    virtual void UpdateMonsterCount(ECamp /*camp*/, std::span<const int> /*counts*/) {}
    virtual void UpdateMonsterHP(ECamp /*camp*/, int /*hp*/, float /*ratio*/) {}
    virtual void ShowMonsterList(bool /*boss*/) {}
    virtual void HideMonstersList() {}
    virtual void PlayMonsterInfoTS(bool /*down*/) {}
    // Shows the effect at a world position, flies it to the counter of its quality and releases it.
    virtual void MonsterFlyToUIAnim(int /*effectId*/, engine::Vector3 /*from*/, int /*quality*/,
                                    const std::vector<int>& /*qualityList*/) {}

    // The captains. The two positions are in the window layer; a captain may be null.
    virtual void InitCaptainLevelInfo(engine::Vector2 /*mySpawn*/, engine::Vector2 /*enemySpawn*/) {}
    virtual void ShowCaptainLevel(bool /*isShow*/) {}
    virtual void SetCaptainLevel(int /*lv*/, ECamp /*camp*/, bool /*isLvUp*/) {}
    virtual void UpdateUpLvCost(bool /*isNotFull*/, bool /*isEnough*/, int /*price*/) {}
    virtual void InitCaptainSkillInfo(ECamp /*camp*/, CaptainEntity* /*captain*/) {}
    virtual void UpdateCaptainSkillCD(ECamp /*camp*/, CaptainEntity* /*captain*/) {}
    virtual void ShowCaptainSilenceEffect(ECamp /*camp*/, bool /*isShow*/) {}
    virtual void ShowCaptainFrozenEffect(ECamp /*camp*/, bool /*isShow*/) {}
    virtual void ShowCaptainReleaseEffect(ECamp /*camp*/) {}
    virtual void ShowCaptainSkillBanner(ECamp /*camp*/, std::string_view /*skillImage*/) {}

    // Auto-chess. At a round's end the lobby slides into its new order.
    virtual void RefreshChessView(const LobbyStandings& /*allData*/, int /*curOppoInsId*/, int /*selfInsId*/,
                                  bool /*isRoundEnd*/) {}
    virtual void SetEnemyUpLvInfoShow(bool /*isShow*/) {}   // the opponent's level and skill button

    // The board. The position is in the world.
    virtual void ShowHeroTextBubble(std::string_view /*text*/, engine::Vector3 /*pos*/) {}
    virtual void ShowExchangeHero(const HeroData& /*myHeroData*/, const HeroData& /*enemyHeroData*/) {}
    virtual void SendMainEmoji(ECamp /*camp*/, int /*emojiId*/) {}

    // Banners. `silver` is what the turn paid.
    virtual void ShowRoundBannerStart() {}
    virtual void ShowRoundBannerReward(ERoundDefensive /*defensive*/, bool /*playerOnHurt*/, int /*silver*/) {}
    virtual engine::Task<> ShowSurrenderBanner(ECamp camp);   // completes when the banner is gone
    // Called when the banner that is showing has closed; at once when there is none.
    virtual void SetBannerCloseCallback(engine::Callback<void()> callback) { callback(); }
    virtual void ShowBossNotice(const XMonsterCfg& /*boss*/, int /*bossWave*/) {}
    virtual void HideBossNotice() {}   // no boss is left to come

    // Nothing in the game calls this yet.
    virtual void ExpIncreaseAnim(ECamp /*camp*/, int /*num*/, std::optional<engine::Vector2> /*uiPos*/ = {}) {}
};

}   // namespace game::battle
