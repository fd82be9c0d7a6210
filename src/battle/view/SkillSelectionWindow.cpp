#include "battle/view/SkillSelectionWindow.h"

#include "battle/board/SkillListTool.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/board/XBackpackManager.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/WaveSystem.h"
#include "battle/view/ViewTools.h"
#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/ui/UiTweens.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/TASDK.h"

#include <algorithm>
#include <cmath>

namespace game::battle {
namespace {

constexpr float SELECTINTERVAL = 0.5f;   // seconds after a choice in which no new cards can be bought
constexpr int offerSize = SkillSelectionManager::OfferSize;

SkillSelectionManager& Cards() { return *SkillSelectionManager::Current(); }

bool IsBattleOver() { return !CurrentBattle() || CurrentBattle()->IsFinished(); }

bool IsPicked(const std::vector<int>& indexes, int index) { return std::ranges::count(indexes, index) > 0; }

// Returns id, count, id, count and so on.
std::vector<int> FlatCardsOf(int insID) {
    std::vector<int> flat;
    for (const auto& [id, count] : Cards().GetSelectSkillList(insID)) flat.insert(flat.end(), {id, count});
    return flat;
}

// Returns 0 if the tutorial's card is not among those that it offers.
int GuideCardIndex() {
    const std::vector<SelectableSkill> offer = Cards().GetGuideSkills();
    const auto card = std::ranges::find(offer, DataManager::GlobalInt("R7GuideSkillChose"), &SelectableSkill::Id);
    return card == offer.end() ? 0 : int(card - offer.begin());
}

}   // namespace

// A window that is opened twice in a frame only gets the last arguments, but every request sends this event.
void SkillSelectionPresenter::OnCreated() {
    const int limit = DataManager::GlobalInt("R7BattleSkillLimitTime");
    _countdown = limit >= 1 && limit <= 98 ? limit : 0;
    _selectTimer = SELECTINTERVAL;
    _life.Keep(ZaveDedi::EventMgr().Add(ZKLiteEventConfig::OpenWindow, [this](const UIEventMsg& opening) {
        if (opening.Presenter == this) _upgrade += engine::Arg<int>(opening.Args, 0).value_or(0);
    }));
}

void SkillSelectionPresenter::Open(int) { RefreshSkills(); }

void SkillSelectionPresenter::OnUpdate(float dt) {
    _selectTimer += engine::Clock::UnscaledDt();
    if (!HasOffer()) return;
    if (IsBattleOver()) return RefreshSkills();
    if (_countdown == 0) return;
    _countDownTimer += dt;
    if (_countDownTimer >= float(_countdown)) return AutoSelect();
    View().SetCountdown(int(std::ceil(float(_countdown) - _countDownTimer)));
}

void SkillSelectionPresenter::ClickSkill(int index) {
    if (size_t(index) >= _selectableSkills.size()) return;
    if (std::erase(_selected, index) == 0) _selected.push_back(index);
    if (int(_selected.size()) >= _selectCount) return SelectSkill();
    View().SetSelected(_selected, _selectCount);
}

void SkillSelectionPresenter::ClickRefresh() {
    if (!HasOffer() || _selectTimer < SELECTINTERVAL || Cards().ResidueRefreshTimes <= 0) return;
    const auto redraw = [this] {
        --Cards().ResidueRefreshTimes;
        RefreshSkills();
    };
    XCommonTools::CheckCombatAd() ? OfferAd(Text("AD_WATCH_Refresh"), _offerLife, redraw) : redraw();
}

void SkillSelectionPresenter::ClickSelectAll(bool isCount) {
    if (!HasOffer() || _selectTimer < SELECTINTERVAL) return;
    if (!isCount) return SelectAll();
    if (Cards().ResidueGetAllTimes <= 0) return;
    const auto takeAll = [this] {
        --Cards().ResidueGetAllTimes;
        SelectAll();
    };
    XCommonTools::CheckCombatAd() ? OfferAd(Text("AD_WATCH_GetAll"), _offerLife, takeAll) : takeAll();
}

bool SkillSelectionPresenter::CheckSelectGuide() const {
    const PlayerManager& player = PlayerManager::Ins();
    return BattleHooks::Ins().CheckSystemGuide() && player.PlayerData().ChallengeTimes > 1 &&
           !player.CheckGuideComplete(GameConfig::Guide::Guide131);
}

void SkillSelectionPresenter::RefreshSkills() {
    _offerLife.Renew();
    _selected.clear();
    _selectableSkills.clear();
    if (IsBattleOver()) {
        _upgrade = 0;
        return Close();
    }
    if (CheckSelectGuide()) {
        BattleHooks::Ins().CheckAndDoGuide(GameConfig::Guide::Guide131);
        _selectableSkills = Cards().GetGuideSkills();
        _selectCount = 1;
    } else {
        _selectableSkills = Cards().CalSeletableSkills(LocalPlayerInsID);
        _selectCount = std::min(CurrentBattle()->BottomPlayerEntity()->MoreSelect + 1, int(_selectableSkills.size()));
    }
    if (!HasOffer()) {
        engine::Log(engine::LogLevel::Error, "技能数量为0");
        return SelectComplete();
    }
    _countDownTimer = 0;
    View().SetSelectableSkill(_selectableSkills, Cards().GetLeftTotalSkill());
    View().SetSelected(_selected, _selectCount);
    View().SetCountdown(_countdown > 0 ? _countdown : -1);
}

void SkillSelectionPresenter::AutoSelect() {
    _selected = SkillListTool::AotuSelect(_selectableSkills, _selected, _selectCount - int(_selected.size()));
    SelectSkill();
}

void SkillSelectionPresenter::SelectSkill() {
    for (int index : _selected) Cards().SelectSkillList(_selectableSkills[size_t(index)].Id, LocalPlayerInsID);
    TASkill();
    SelectComplete();
}

void SkillSelectionPresenter::SelectAll() {
    for (const SelectableSkill& card : _selectableSkills) Cards().SelectSkillList(card.Id, LocalPlayerInsID);
    SelectComplete();
}

void SkillSelectionPresenter::TASkill() const {
    const auto* battle = dynamic_cast<const MainBattle*>(CurrentBattle());
    if (!battle) return;
    TAParams::CaptainLevelUp event;
    event.battle_mode = int(battle->Context.Type);
    event.captain_level = battle->BottomPlayerEntity()->CaptainLevel;
    event.captain_up_price = Cards().UpgradePrice;
    event.round_num = battle->GetCurrTurnNum();
    event.ai_captain_level = battle->TopPlayerEntity()->CaptainLevel;
    event.ai_captain_up_skill_list = FlatCardsOf(battle->TopPlayerDataInsID);
    for (size_t i = 0; i < _selectableSkills.size(); ++i)
        event.captain_up_skill.insert(event.captain_up_skill.end(),
                                      {_selectableSkills[i].Id, IsPicked(_selected, int(i))});
    event.captain_up_skill_list = FlatCardsOf(battle->BottomPlayerDataInsID);
    event.player_hero_list = battle->Waves(ECamp::Player).HeroInfos;
    event.opponent_hero_list = battle->Waves(ECamp::Opponent).HeroInfos;
    TASDK::Ins().Track(TAEvents::CaptainLevelUp, event);
}

void SkillSelectionPresenter::SelectComplete() {
    _offerLife.Renew();
    _selectableSkills.clear();
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    if (--_upgrade > 0) {
        _selectTimer = 0;
        return RefreshSkills();
    }
    _upgrade = 0;
    Close();
    if (BaseBattle* battle = CurrentBattle()) battle->Listener().OnUpgradeOfferChanged();
}

void SkillSelectionView::OnCreated() {
    for (int i = 0; i < offerSize; ++i) OnClick(Card(i), &SkillSelectionPresenter::ClickSkill, i);
}

void SkillSelectionView::SetSelectableSkill(const std::vector<SelectableSkill>& skills, int leftTotal) {
    Part("sheet/treasure_num_text").SetTitle(std::to_string(leftTotal));
    const int count = std::min(int(skills.size()), offerSize);
    for (int i = 0; i < count; ++i) {
        const SelectableSkill& skill = skills[size_t(i)];
        engine::UiComponent& card = Card(i);
        card.Get("text_title").SetTitle(skill.Name);
        card.Get("text_skilldec").SetTitle(skill.Desc);
        card.Get("loader_icon").SetIcon(skill.Icon);
        card.Get("loader_bg").SetIcon(skill.Bg);
        card.Get("left_num_text").SetTitle(skill.Left);
    }
    _openLife.Renew();
    Spawn(_openLife, PlayListTransition(count));
}

void SkillSelectionView::SetSelected(const std::vector<int>& selected, int selectCount) {
    for (int i = 0; i < offerSize; ++i) Card(i).GetController("select").SetIndex(IsPicked(selected, i));
    Part("sheet/des_text")
        .SetTitle(selectCount < 2 ? Text("R7_SkillChose_Tip1")
                                  : engine::Format("{0} :[color=#33ff00]{1}[/color]/{2}", Text("R7_SkillChose_Tip2"),
                                                   selected.size(), selectCount));
}

void SkillSelectionView::SetCountdown(int secondsLeft) {
    Part("sheet/group_countdown").SetVisible(secondsLeft >= 0);
    Part("sheet/countdown_text").SetTitle(std::to_string(secondsLeft));
}

engine::UiObject* SkillSelectionView::GetGuideSkillItem() const { return &Card(GuideCardIndex()).Get("loader_bg"); }

void SkillSelectionView::GetGuideSkillClick() { Presenter().ClickSkill(GuideCardIndex()); }

engine::UiComponent& SkillSelectionView::Card(int index) const {
    return Part<engine::UiComponent>("sheet/list_skill/card" + std::to_string(index));
}

// The pause before the first card also keeps a double tap from picking a card of the next offer.
engine::Task<> SkillSelectionView::PlayListTransition(int count) {
    for (int i = 0; i < offerSize; ++i) Card(i).SetVisible(false);
    co_await engine::DelayReal(200);
    for (int i = 0; i < count; ++i) {
        Card(i).SetScale(0.5f);
        Card(i).SetVisible(true);
        TweenScale(Card(i), 1, 0.2f).Ease(engine::EaseType::BackOut).Unscaled();
        co_await engine::DelayReal(150);
    }
}

}   // namespace game::battle
