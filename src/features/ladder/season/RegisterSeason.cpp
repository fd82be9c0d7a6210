#include "features/ladder/season/RegisterSeason.h"

#include "battle/core/BattleHooks.h"
#include "data/blocks/SeasonData.h"
#include "data/items/ItemEffects.h"
#include "data/save/LocalDataManager.h"
#include "features/ladder/LadderHooks.h"
#include "features/ladder/SeasonManager.h"
#include "features/ladder/season/ArenaSeasonPassManager.h"
#include "features/ladder/season/ArenaSeasonPassWindow.h"
#include "features/ladder/season/SeasonRankResetWindow.h"
#include "features/ladder/season/SeasonSettlementWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/manager/GameModuleManager.h"
#include "framework/ui/UIManager.h"
#include "net/NetHooks.h"
#include "tables/ArenaSeasonCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

namespace game {

namespace {

SeasonManager& Seasons() { return SeasonManager::Ins(); }
auto& UnseenResult() { return GetData<SeasonData>().UnseenResult; }
ArenaSeasonPassManager& Pass() { return ArenaSeasonPassManager::Ins(); }

// Shows the season's rewards and then the trophy reset.
engine::Task<> ShowRewardAndReset() {
    const SeasonResult result = *std::exchange(UnseenResult().Edit(), std::nullopt);
    if (!result.Rewards.empty()) {
        const std::vector<RewardShow> rewards = RewardTools::CommonItemDict2RewardShowList(result.Rewards);
        const engine::Completion<> closed = ShowWindowAsync<RewardPopPresenter>(rewards);
        co_await closed;
    }
    const engine::Completion<> closed =
        ShowWindowAsync<SeasonRankResetPresenter>(result.LastCups, Seasons().CupThreshold(), result.ResetCups);
    co_await closed;
}

void RegisterSeasons() {
    GameModuleManager::Register<SeasonManager>();
    UIManager::Register<SeasonSettlementPresenter>();
    UIManager::Register<SeasonRankResetPresenter>();
    FuncPushManager::Register({.Window = "SeasonSettlement",
                               .PopViewType = EnterGamePopView::SeasonResult,
                               .CheckFunc = [] { return UnseenResult()->has_value(); },
                               .GetArgsFunc = [] { return engine::Args{UnseenResult().Get()->MaxCups}; },
                               .PostPopupAsync = ShowRewardAndReset});

    NetHooks::Ins().SeasonCupThreshold = [] { return Seasons().CupThreshold(); };
    battle::BattleHooks::Ins().IsJoinSeason = [] { return Seasons().IsJoinSeason(); };
    battle::BattleHooks::Ins().CurrentSeasonId = []() -> std::optional<int> {
        const ArenaSeasonCfg* running = Seasons().FindCurrentSeasonCfg();
        return running ? std::optional(running->ID) : std::nullopt;
    };
    LadderHooks::Ins().InitSeasonData = [] { Seasons().InitSeasonData(); };
    LadderHooks::Ins().JoinedSeasonEnd = []() -> std::optional<int64_t> {
        if (!Seasons().IsJoinSeason() || !Seasons().IsDuringSeason()) return std::nullopt;
        Seasons().RefreshSeasonCfg();
        return Seasons().CurrentEndTimestamp;
    };
}

void RegisterPass() {
    GameModuleManager::Register<ArenaSeasonPassManager>();
    UIManager::Register<ArenaSeasonPassPresenter>();
    CityEntries::Register({.Id = "ArenaSeasonPass",
                           .List = ECityListType::SeasonPass,
                           .Open =
                               [](engine::Args) {
                                   if (Pass().CheckSeasonOpen()) ShowWindow<ArenaSeasonPassPresenter>();
                               },
                           .HasRedDot = [] { return Pass().CheckReceiveReward(); },
                           .IsShown = [] { return Pass().CheckSeasonOpen(); },
                           .Progress = [] { return Pass().GetProgress(); },
                           .TitleKey = "SeasonPass_tag6"});
    PayTool::RegisterDelivery(
        GameConfig::Purchase::Type::ArenaSeasonPass,
        [](const OrderExtData& extData) { return Pass().Delivery(extData); },
        [](const OrderExtData& extData) { return Pass().MustWait(extData); });
    LadderHooks::Ins().CheckSeasonOpen = [] { return Pass().CheckSeasonOpen(); };
    ItemEffects::Ins().Gained = [](int id, int num, std::string_view reason) { Pass().TrackExp(id, num, reason); };
}

}   // namespace

void RegisterSeason() {
    RegisterSeasons();
    RegisterPass();
}

}   // namespace game
