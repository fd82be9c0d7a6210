#pragma once

#include "battle/core/BattleDefine.h"
#include "framework/define/SystemDefine.h"
#include "framework/ui/Window.h"
#include "ui_common/rewards/RewardShow.h"

#include <optional>
#include <vector>

namespace game {

class SettlementView;

// The result screen that ends every battle. Opening it grants the rewards (see SettlementRules.h). It shows them with
// the change of trophies, offers more gold for a video, and leads back to the city. If the player quits before it
// opens, it opens at the next start.
class SettlementPresenter final : public PresenterOf<SettlementView> {
public:
    void Open(battle::EBattleState state, battle::CombatType combatType);

    void ExitXGame();
    void GoHeroClick();
    void GoTalentClick();
    void OnClickCoinAdBtn();

private:
    engine::Task<> SettleAutoChess();
    void AdSuccess();

    std::vector<RewardShow> _rewardShowData;
    bool _hasAdBonus = false;
    bool _isAwaitingServer = false;   // leaving now would lose an auto-chess game's rewards
};

class SettlementView final : public ViewOf<SettlementPresenter> {
public:
    // The month card sets this when the battle has used one of its perks. The window shows that and clears it.
    static bool& VipBenefitFlag();

    void SetUIConfig() override { SetConfig("X_SettlementWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    engine::Task<> DoOpenAnimation() override;

    void RefreshView(battle::EBattleState state, battle::CombatType type);
    void RefreshMainReward(const std::vector<RewardShow>& rewards);
    void RefreshAutoChessView(const std::vector<RewardShow>& rewards, int curRank);
    void RefreshSettleItem(battle::EBattleState state, int num);
    void SetAdShow(bool isUsable);

private:
    void RefreshFailView(battle::EBattleState state);
    void RefreshVipView(battle::EBattleState state, battle::CombatType type);
    void SetTitleVar(std::string_view path, const std::string& text);
    engine::Task<> PlaySucceedEffect();
};

}   // namespace game
