#include "features/hero/screen/HeroV2Window.h"

#include "data/analytics/TAEvents.h"
#include "data/hero/HeroSystemData.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/PeripheryAttrManager.h"
#include "features/hero/detail/CaptainWindow.h"
#include "features/hero/detail/HeroInfoWindow.h"
#include "features/hero/screen/HeroRacialBondWindow.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/HeroRacialBondCfg.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game {
namespace {

constexpr EFilterType camps[] = {EFilterType::Pirate, EFilterType::SeaMonster, EFilterType::Captain};
constexpr int positionsPerCamp = HeroRoleManager::SlotCount / 2, leaderPosition = 0;

int SlotOf(EFilterType camp, int position) {
    if (camp == EFilterType::Captain) return HeroRoleManager::OcationCaptain;
    return camp == EFilterType::SeaMonster ? position + positionsPerCamp : position;
}

std::shared_ptr<HeroData> HeroAt(EFilterType camp, int position) {
    return HeroRoleManager::Ins().GetAllHeroWithLocation().Get(SlotOf(camp, position));
}

bool HasLeader(EFilterType camp) {
    const auto first = HeroAt(camp, leaderPosition);
    return first && first->LeaderSkillActive;
}

bool HasSeenBonds(EFilterType camp) {
    return std::ranges::count(GetData<HeroSystemData>().HeroBondRedShows.Get(), int(camp)) > 0;
}

CampLineUp GetLineUp(EFilterType camp) {
    const HeroRacialBondCfg* bond = HeroTool::GetBondsCfg(HeroRoleManager::Ins().GetLineUp(), int(camp));
    CampLineUp lineUp{.Camp = camp,
                      .BondCount = bond ? bond->SameRaceNum : 0,
                      .IsBondNew = !HasSeenBonds(camp),
                      .IsLeaderUnlocked = SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Leader),
                      .HasLeader = HasLeader(camp)};
    const HeroItemShow vacant{.State = EHeroShowState::Empty, .CampType = int(camp)};
    for (int position = 0; position < (camp == EFilterType::Captain ? 1 : positionsPerCamp); ++position) {
        const auto hero = HeroAt(camp, position);
        lineUp.Cards.push_back(hero ? HeroTool::HeroData2HeroItemShow(*hero) : vacant);
    }
    return lineUp;
}

// Every hero of the camp, the owned ones first.
CampCards GetCollection(EFilterType camp) {
    CampCards collection{.Camp = camp};
    for (const auto& hero : HeroSystemManager::Ins().GetAllUnlockedHeros(camp)) {
        HeroItemShow& card = collection.Cards.emplace_back(HeroTool::HeroData2HeroItemShow(*hero));
        if (card.IsDressed) card.Banner = Text("R7_Hero_Tip30");
    }
    collection.HasCount = int(collection.Cards.size());
    for (const HeroCfg* row : HeroSystemManager::Ins().GetAllLockedHeros(camp)) {
        HeroItemShow& card = collection.Cards.emplace_back(HeroTool::HeroConfig2HeroItemShow(*row));
        card.State = card.PbValue >= card.PbMaxValue ? EHeroShowState::CanSummon : EHeroShowState::HeroLocked;
    }
    collection.AllCount = int(collection.Cards.size());
    return collection;
}

std::string GetGlobalAttrText(EFilterType camp) {
    const auto sum = HeroTool::CalGlobalAttrSum(int(camp), HeroSystemManager::Ins().GetAllUnlockedHeros());
    const std::string value = HeroDetail::FormatBonus(sum.AttributeId, sum.Flag, sum.Value);
    if (camp == EFilterType::Pirate) return Text("Global_Attr_Tip1", value);
    return camp == EFilterType::SeaMonster ? Text("Global_Attr_Tip2", value) : Text("Global_Attr_Tip9", value);
}

template <class Presenter>
void ShowDetail(const HeroItemShow& show) {
    if (show.Uid.empty())
        ShowWindow<Presenter>(EHeroInfoType::Cid, show.Id);
    else
        ShowWindow<Presenter>(EHeroInfoType::Uid, show.Id, std::nullopt, show.Uid);
}

}   // namespace

void HeroV2Presenter::OnOpened() {
    if (auto* bar = GetWindow<MainTagPresenter>()) bar->BottomTagChange(EMainBtnTag::Hero, true);
    RefreshView();
}

void HeroV2Presenter::RefreshIfOpen() {
    if (auto* screen = GetWindow<HeroV2Presenter>()) screen->RefreshView();
}

void HeroV2Presenter::RefreshView() {
    PeripheryAttrManager::Ins().CalAllHeroSkillListAttr();
    for (const EFilterType camp : camps) {
        View().SetReadyLab(GetLineUp(camp));
        View().SetCollectionLab(GetCollection(camp), GetGlobalAttrText(camp));
    }
    if (_editMode == EEditMode::DeployMode) RefreshDeployMode(_selectHero);
    if (_editMode == EEditMode::SelectMode) RefreshSelectMode(_selectCampType, -1);
}

void HeroV2Presenter::RefreshSelectMode(EFilterType camp, int popIdx) {
    _editMode = EEditMode::SelectMode;
    _selectCampType = camp;
    View().SetEditMode(_editMode);
    View().SetEditReadyLab(GetLineUp(camp), popIdx);
    CampCards pool = GetCollection(camp);
    std::erase_if(pool.Cards, [](const HeroItemShow& card) { return card.IsDressed; });
    View().SetEditPoolLab(std::move(pool));
}

void HeroV2Presenter::RefreshDeployMode(const HeroItemShow& show) {
    _editMode = EEditMode::DeployMode;
    _selectHero = show;
    _selectCampType = EFilterType(show.CampType);
    View().SetEditMode(_editMode);
    View().SetEditReadyLab(GetLineUp(_selectCampType), -1);
    if (const auto hero = HeroDetail::Find(EHeroInfoType::Uid, show.Id, std::nullopt, show.Uid))
        View().SetDeployLab(*hero);
}

void HeroV2Presenter::OnReadyPositionClick(int position) {
    if (_editMode != EEditMode::DeployMode) return;
    HeroRoleManager::Ins().EquipHero(_selectHero.Uid, SlotOf(_selectCampType, position));
    _editMode = EEditMode::SelectMode;
    RefreshView();
    SoundManager::Ins().Play("CrewAboard");
    if (position == leaderPosition && HasLeader(_selectCampType)) View().PlayerLeaderAnim(_selectCampType);
}

void HeroV2Presenter::OnReadyExchange(EFilterType camp, int from, int to) {
    const auto moved = HeroAt(camp, from);
    if (!moved) return;
    if (const auto other = HeroAt(camp, to))
        HeroRoleManager::Ins().ExchangeHeroIndex(moved->Uid, other->Uid);
    else
        HeroRoleManager::Ins().EquipHero(moved->Uid, SlotOf(camp, to));
    RefreshView();
    SoundManager::Ins().Play("BattleEndDrag");
    if ((from == leaderPosition || to == leaderPosition) && HasLeader(camp)) View().PlayerLeaderAnim(camp);
}

void HeroV2Presenter::OnEditDoneClick() {
    _editMode = EEditMode::Disable;
    View().SetEditMode(_editMode);
}

void HeroV2Presenter::OnBondClick(EFilterType camp) {
    ShowWindow<HeroRacialBondPresenter>(camp);
    if (HasSeenBonds(camp)) return;
    GetData<HeroSystemData>().HeroBondRedShows.Edit().push_back(int(camp));
    RefreshView();
}

void HeroV2Presenter::OnHeroInfoClick(const HeroItemShow& show) {
    if (show.State == EHeroShowState::CanSummon) return Summon(show.Id);
    if (show.CampType == int(EFilterType::Captain)) return ShowDetail<CaptainPresenter>(show);
    ShowDetail<HeroInfoPresenter>(show);
}

// The card may be out of date, so the roster and the chips are tested again.
void HeroV2Presenter::Summon(int heroId) {
    const auto items = HeroSystemManager::GetHeroExchangeItemId(heroId);
    if (!HeroSystemManager::Ins().FindHeroDataByCid(heroId) &&
        SimDataManager::Ins().TrySpend(items.ChipId, items.ChipCount, TAEvents::NewResChangeReason::CardExchange)) {
        HeroSystemManager::Ins().CreateHero(heroId, false);
        ShowSeniorRewardTool::ShowSeniorReward(heroId);
    }
    RefreshView();
}

}   // namespace game
