/*
 * Keeps one side's silver, captain level, experience and prices. Silver changes go through
 * AddSilverCoin, whose OnSilverChanged hook refreshes the display and the upgrade offer. An
 * operation is priced by GetOperationPrice, checked by CheckOperation, and booked by
 * OnOperatinoDone, which uses up a free turn or pays.
 */
#include "battle/entity/PlayerEntity.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/BattleFeedback.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/SkillHolder.h"
#include "data/DataManager.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Node.h"
#include "framework/ZaveDedi.h"
#include "framework/log/Debugger.h"
#include "framework/table/Rows.h"
#include "tables/CaptainLevelCfg.h"
#include "tables/HatchLevelCfg.h"
#include "tables/SkillCfg.h"

namespace game::battle {

namespace {

constexpr int sideSkillId = 10000000;

const CaptainLevelCfg* CaptainLevelRow(int level) { return FindRow<CaptainLevelCfg>(level); }

}   // namespace

PlayerEntity::PlayerEntity(BaseBattle& battle, Opponent& combatant)
    : CombatEntity(EntityType::Player, battle), Combatant(&combatant) {
    Camp = ECamp::Player;
    OwnerInsID = combatant.InsID;
    // Each entry's position equals its operation's number, because prices are looked up by that
    // index.
    for (size_t i = 0; i < PriceCorrections.size(); ++i) PriceCorrections[i].Operation = EBattleOperation(i);
    InitCoreComponents();
    if (AllRows<SkillCfg>().Find(sideSkillId)) SkillComponent->AddSkill(sideSkillId, false);
}

void PlayerEntity::AddSilverCoin(int num) {
    if (num == 0) return;
    // The total counts income only, so spending never lowers it. Sums are made in 64 bits and
    // clamped, because an int could overflow.
    if (num > 0) TotalSliverCoin = engine::ClampToInt(int64_t(TotalSliverCoin) + num);
    SilverCoin = engine::ClampToInt(int64_t(SilverCoin) + num);
    OnSilverChanged(num);
}

void PlayerEntity::OnSilverChanged(int num) {
    UpdateSilverCoin();
    Debugger::Log(LogKey::LC, Camp, " ", num, " 当前银币：", SilverCoin, "， 最高银币：", TotalSliverCoin);
}

void PlayerEntity::UpdateSilverCoin() {
    if (Camp == ECamp::Opponent) return;
    Battle->Context.Display().SetCoin(SilverCoin);
    ReportUpgradeOffer();
}

void PlayerEntity::ReportUpgradeOffer() {
    if (BaseBattle* battle = Battle->Context.Battle()) battle->Listener().OnUpgradeOfferChanged();
}

void PlayerEntity::SetLevelStartSilverCoin() { AddSilverCoin(GetStartSilver()); }

int PlayerEntity::GetStartSilver() const { return DataManager::GlobalInt("R7StartSilverCoin"); }

int PlayerEntity::GetOperationPrice(EBattleOperation operation, int arg) const {
    const BaseBattle* battle = Battle->Context.Battle();
    if (!battle || !battle->TopPlayerEntity()) return NoPrice;
    int price = 0;
    switch (operation) {
        case EBattleOperation::SummonHero:
            price = DataManager::GlobalInt("R7BuyPrice2");
            break;
        case EBattleOperation::ReplaceHero:
            price = battle->GetReplacePrice(arg);
            break;
        case EBattleOperation::UpgradeCaptain: {
            const CaptainLevelCfg* level = CaptainLevelRow(arg);
            if (!level) return NoPrice;
            // The discount gathered over the waves counts here. A Piece of 10 with a discount of 3
            // and corrections of -2 costs 5, and the result below never drops under 0.
            price = level->Piece - CurrUpLvDiscountValue;
        }
    }
    const PriceCorrection& correction = PriceCorrections.at(size_t(operation));
    return std::max(price + correction.EachCorretion + correction.OnceCorrection, 0);
}

int PlayerEntity::CheckOperation(EBattleOperation operation, int arg, bool isNeedReturnSubNum) const {
    const PriceCorrection& correction = PriceCorrections.at(size_t(operation));
    if (correction.UsedFreeTimes < correction.RoundFreeTimes) return 0;
    const int price = GetOperationPrice(operation, arg);
    // With the flag set, a shortfall comes back as a negative number: 3 silver against a price of
    // 5 gives -2.
    return isNeedReturnSubNum && SilverCoin < price ? SilverCoin - price : price;
}

void PlayerEntity::OnOperatinoDone(EBattleOperation operation, int arg) {
    PriceCorrection& correction = GetPriceCorrection(operation);
    // The price is taken before a free turn is used up, since that would change it.
    const int price = CheckOperation(operation, arg, true);
    if (operation == EBattleOperation::UpgradeCaptain && OwnerInsID == LocalPlayerInsID)
        Battle->Context.Cards().UpgradePrice = price;
    // A free turn costs no silver and leaves the one-time correction for a later paid operation.
    if (correction.UsedFreeTimes < correction.RoundFreeTimes) {
        ++correction.UsedFreeTimes;
        return;
    }
    if (price < 0) return;
    // Also if it has made the operation free. And first, because paying refreshes the price of the next level, and a
    // free one is taken at once.
    correction.OnceCorrection = 0;
    AddSilverCoin(-price);
}

void PlayerEntity::RoundResetPriceCorrection() {
    // Only the used count starts again. The allowance and the price corrections stay.
    for (PriceCorrection& correction : PriceCorrections) correction.UsedFreeTimes = 0;
}

bool PlayerEntity::IsCanUpCaptainLevel() const { return GetUpCaptainNextLvPrice().IsAffordable; }

int PlayerEntity::GetCaptainNextLvPrice() const {
    const int next = CaptainLevel + 1;
    return CaptainLevelRow(next) ? GetOperationPrice(EBattleOperation::UpgradeCaptain, next) : 0;
}

CaptainUpgradeOffer PlayerEntity::GetUpCaptainNextLvPrice() const {
    if (!CaptainLevelRow(CaptainLevel + 1)) return {.Price = 100};
    const int price = CheckOperation(EBattleOperation::UpgradeCaptain, CaptainLevel + 1, false);
    // A free level can be taken even if the silver is below zero.
    return {.HasNextLevel = true, .IsAffordable = price == 0 || SilverCoin >= price, .Price = price};
}

ECaptainUpgrade PlayerEntity::DOUpCaptainLevel(bool isPlayerSelf) {
    const CaptainLevelCfg* next = CaptainLevelRow(CaptainLevel + 1);
    if (!next) return ECaptainUpgrade::NoNextLevel;
    if (!IsCanUpCaptainLevel()) return ECaptainUpgrade::NotAffordable;
    // The level rises before paying, because paying reports the upgrade offer, which looks at
    // CaptainLevel + 1.
    OnOperatinoDone(EBattleOperation::UpgradeCaptain, ++CaptainLevel);
    // The discount must last until the price is paid. Clearing it changes the next price, so the
    // offer is reported again.
    CurrUpLvDiscountValue = 0;
    ReportUpgradeOffer();
    if (Camp == ECamp::Player && next->IsSkill == 1 && isPlayerSelf) Battle->Context.Cards().Upgrade(1);
    Battle->Context.ChessShowChange(false, Combatant->InsID);
    ZaveDedi::StrEventMgr().Notify(BattleEmoji::EmojiEvent, {XGameConfig::EmojiEvent::UpCaptainLevel});
    return ECaptainUpgrade::Done;
}

const CaptainLevelCfg* PlayerEntity::GetCurrCaptainLevelCfg() const { return CaptainLevelRow(CaptainLevel); }

CfgArray<int> PlayerEntity::GetSommonProbability() const {
    // Five zero weights stand in for a missing level row, so callers can still read five entries.
    static constexpr int none[5] = {};
    const CaptainLevelCfg* level = GetCurrCaptainLevelCfg();
    return level ? level->SummonQualityWeigh : CfgArray<int>(none, std::size(none));
}

int PlayerEntity::RandomSommonLv() const {
    const int draw = engine::SharedRandom().Range(0, 10001);
    int star = 0, sum = 0;
    for (const int weight : GetSommonProbability()) {
        ++star;
        sum += weight;
        // With weights of 7000, 2000 and 1000, a draw of 8000 passes the first sum and stops at
        // 9000, which gives star 2. If the weights add up to less than the draw, the star is 1.
        if (sum >= draw) return star;
    }
    return 1;
}

void PlayerEntity::ChangeWave() {
    ChangeWaveData();
    ReportUpgradeOffer();
}

void PlayerEntity::ChangeWaveData() {
    // Discounts add up wave by wave until DOUpCaptainLevel clears them.
    if (const CaptainLevelCfg* level = GetCurrCaptainLevelCfg()) CurrUpLvDiscountValue += level->PieceReduce;
}

void PlayerEntity::UpdateSummonRate(int summonExistingRate, int mergeExistingRate) {
    SummonExistingRate = summonExistingRate;
    CommbineExistingRate = mergeExistingRate;
}

void PlayerEntity::PlayHurt(int hurt, int maxHP) {
    const MapSystemBase* map = Battle->GetMapSystem();
    if (!map || !map->MySpawn) return;
    if (auto* feedback = map->MySpawn->Above<BattleEffectComponent>()) feedback->PlayHurt(hurt, maxHP);
}

void PlayerEntity::AddResurrectSilverCoin() { AddSilverCoin(DataManager::GlobalInt("ResurrectSilverCoin")); }

void PlayerEntity::ChangeUpgradeExp(int exp) {
    const int oldLv = Lv;
    const auto levels = AllRows<HatchLevelCfg>();
    Exp += exp;
    // One gain can raise several levels. If levels 1 and 2 need 10 and 20, then 35 points at level
    // 1 lead to level 3 with 5 left. The loop also ends when the table has no row for Lv.
    for (auto* row = levels.Find(Lv); row && Exp >= row->HatchLevelExp; row = levels.Find(++Lv))
        Exp -= row->HatchLevelExp;
    // The rise is reported once, however many levels were gained.
    if (Lv > oldLv) SkillConditionLogic::Ins().OnPlayerLvUp();
}

}   // namespace game::battle
