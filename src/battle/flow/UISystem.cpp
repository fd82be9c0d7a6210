#include "battle/flow/UISystem.h"

#include "battle/core/BattleDisplay.h"
#include "battle/core/XGameConfig.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/flow/WaveSystem.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Node.h"
#include "engine/ui/UiRoot.h"
#include "framework/table/Rows.h"
#include "tables/XMonsterCfg.h"

#include <numeric>

namespace game::battle {
namespace {

// From the spawn points to the captains' level panels.
constexpr engine::Vector3 offsetMySpawn = {0, -1, 0}, offsetEnemySpawn = {0, 3, 0};
constexpr std::array flyEffectByQuality = {168, 169, 170, 171, 172};

}   // namespace

void UISystem::OnBeginBattle() {
    for (ECamp camp : {ECamp::Player, ECamp::Opponent})
        if (PlayerEntity* side = Battle->GetPlayerEntity(camp)) side->SetLevelStartSilverCoin();
    Battle->Listener().OnUpgradeOfferChanged();

    const MapSystemBase& map = *Battle->GetMapSystem();
    if (!map.MySpawn || !map.EnemySpawn) return;
    const engine::UiRoot& root = engine::UiRoot::Get();
    Battle->Display().InitCaptainLevelInfo(root.FromWorld(map.MySpawn->Position() + offsetMySpawn),
                                           root.FromWorld(map.EnemySpawn->Position() + offsetEnemySpawn));
}

void UISystem::OnBeginWave(ECamp camp) { BarOf(camp).IsFrozen = BarOf(camp).HasBoss = false; }

void UISystem::OnEndWave(ECamp) {
    for (WaveBar& bar : _bars) bar = {.IsFrozen = bar.IsFrozen};
    Battle->Display().PlayMonsterInfoTS(true);
    Battle->Display().HideMonstersList();
}

void UISystem::OnUpdate() {
    for (ECamp camp : {ECamp::Player, ECamp::Opponent})
        if (std::exchange(BarOf(camp).IsStale, false)) DrawBar(camp);
}

void UISystem::UpdateUpLvCost() {
    const PlayerEntity* player = Battle->Entities().Player;
    if (!player) return;
    const CaptainUpgradeOffer offer = player->GetUpCaptainNextLvPrice();
    Battle->Display().UpdateUpLvCost(offer.HasNextLevel, offer.IsAffordable, offer.Price);
}

void UISystem::SetMonsterCount(ECamp camp, const std::vector<int>& thresholds) {
    std::vector<int> counts(thresholds.size());
    std::adjacent_difference(thresholds.begin(), thresholds.end(), counts.begin());
    Battle->Display().SetMonsterCount(camp, counts);
}

void UISystem::MonsterFlyToUIAnim(engine::Vector3 from, int quality, const std::vector<int>& thresholds) {
    const int effectId = flyEffectByQuality[std::min(size_t(quality), flyEffectByQuality.size() - 1)];
    Battle->Display().MonsterFlyToUIAnim(effectId, from, quality, thresholds);
}

void UISystem::UpdateTotalHP(ECamp camp, int hp) {
    BarOf(camp).TotalHP = engine::ClampToInt(int64_t(BarOf(camp).TotalHP) + hp);
}

void UISystem::ShowBoss(ECamp camp, int hp) {
    Battle->Display().ShowMonsterList(true);
    UpdateTotalHP(camp, hp);
    if (!BarOf(camp).IsFrozen) Battle->Display().UpdateMonsterHP(camp, hp, 1);
    BarOf(camp).HasBoss = true;
    if (_bars[0].HasBoss && _bars[1].HasBoss) Battle->Display().PlayMonsterInfoTS(false);
}

void UISystem::ShowBossNotice() {
    for (const BossEntry& boss : Battle->Context.BossID) {
        if (boss.Turn <= Battle->GetCurrTurnNum()) continue;
        if (const auto* row = FindRow<XMonsterCfg>(boss.MonsterID)) Battle->Display().ShowBossNotice(*row, boss.Turn);
        return;
    }
    Battle->Display().HideBossNotice();
}

void UISystem::ShowBossNoticeAgain() {
    if (!std::ranges::count(Battle->Context.BossID, Battle->GetCurrTurnNum(), &BossEntry::Turn)) return;
    Battle->Display().SetBannerCloseCallback([battle = engine::Ref<MainBattle>(Main())] {
        if (battle && battle->InBattle()) battle->UI().ShowBossNotice();
    });
}

void UISystem::ShowRandomBox() {
    Battle->Display().SetWave(Battle->GetCurrTurnNum() + 1);
    Battle->Entities().OnDestroyHeros();
}

void UISystem::DrawBar(ECamp camp) {
    WaveBar& bar = BarOf(camp);
    const WaveBossState boss = Main().Waves(camp).IsBossWave;
    if (bar.IsFrozen || boss == WaveBossState::BossShow) return;
    float hp = 0;
    std::array<int, XGameConfig::Monster::TopQuality + 1> counts{};
    for (const auto& [insID, monster] : Battle->Entities().Monsters) {
        if (monster->Camp != camp || monster->IsDead()) continue;
        hp += monster->GetAttValueF(AttrType::HP);
        if (size_t(monster->Quality) < counts.size()) ++counts[size_t(monster->Quality)];
    }
    bar.TotalHP = std::max(bar.TotalHP, engine::ToInt(hp));   // a card can add life at any time
    const float ratio = bar.TotalHP == 0 ? 1 : std::min(hp / float(bar.TotalHP), 1.f);
    Battle->Display().UpdateMonsterHP(camp, engine::ToInt(hp), ratio);
    // Those that outlasted the countdown stay in sight.
    if (boss == WaveBossState::Normal && !Battle->CheckHurt(OtherCamp(camp)))
        Battle->Display().UpdateMonsterCount(camp, counts);
}

}   // namespace game::battle
