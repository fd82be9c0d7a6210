#include "battle/view/XRoleDetailWindow.h"

#include "battle/board/HeroOperateSystem.h"
#include "battle/board/XBackpackManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/XGameConfig.h"
#include "battle/entity/HeroOperateSystemBase.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/view/ViewTools.h"
#include "battle/view/XBannerWindow.h"
#include "data/DataManager.h"
#include "data/hero/HeroQuality.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/anim/Animator.h"
#include "engine/core/task/Wait.h"
#include "engine/input/Input.h"
#include "engine/scene/Node.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/TextField.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/EquipTool.h"

namespace game::battle {
namespace {

using engine::List;
using engine::UiComponent;
using engine::UiRoot;
namespace Guide = GameConfig::Guide;

constexpr int stageCount = MaxHeroStar;
constexpr std::string_view stageColors[stageCount] = {"#837259", "#3984ff", "#d646ff", "#ff8a00", "#FF3939"};

// The origin hero counts as an empty cell.
HeroEntity* HeroOn(const BattleBlock& block) {
    HeroEntity* hero = block.HeroEntity;
    return hero && hero->Config->ID != XGameConfig::Player::OriginationHeroId ? hero : nullptr;
}

TileBlocks& BoardOf(const BattleBlock& block) { return block.Battle->GetMapSystem()->GetTileBlocksByCamp(block.Camp); }

// The tutorial summons while the battle is paused, which would leave the pirate hanging in the air.
engine::Task<> LandDuringPause(engine::Node& model) {
    const auto animators = model.AllBelow<engine::Animator>();
    if (animators.empty()) co_return;
    engine::Animator& animator = *animators.front();
    animator.IsUnscaled = true;
    co_await engine::DelayReal(700);
    animator.IsUnscaled = false;
}

// The tutorial's third summon leads on to the next step.
void CheckSummonGuide(const BattleBlock& block) {
    BattleHooks& hooks = BattleHooks::Ins();
    if (block.Index != Guide::GuideBlocks[2] || !hooks.CheckSystemGuide() || hooks.CheckGuideCombatComplete()) return;
    const BattleBlock* next = BoardOf(block).GetBlock(Guide::GuideBlocks[3]);
    if (next && !next->IsFull()) hooks.CheckAndDoGuide(Guide::Guide110);
}

// While the tutorial points at this pop-up, the tap on its highlight must not close it.
bool IsHeldByGuide() {
    constexpr int lastSummonStep = 112;
    if (BattleHooks::Ins().CurGuideId() != 0) return false;
    const auto isOpen = [](std::string_view window) { return ZaveDedi::UIMgr().GetWindowWithName(window); };
    return (isOpen("Guide") || isOpen("GuideBg")) && !PlayerManager::Ins().CheckGuideComplete(lastSummonStep);
}

}   // namespace

void XRoleDetailPresenter::Open(HeroEntity*, BattleBlock* block) {
    // The battle may have been left between the tap and now.
    if (!block || !CurrentBattle() || !block->Tile) return Close();
    _battleBlock = block;
    _battleLife = block->Battle;
    HeroEntity* hero = HeroOn(*block);
    _heroEntity = hero;
    _isSummonMode = !hero;
    if (hero)
        View().ShowHero(*hero);
    else
        View().ShowSummon(block->Tile->Position());
    OnUpdate(0);
}

void XRoleDetailPresenter::OnUpdate(float) {
    if (!_battleBlock) return;
    if (IsCellUnchanged() && !_battleBlock->Battle->IsFinished())
        RefreshButtons();
    else
        Close();
}

// The next opening gets updates before it is told its cell.
void XRoleDetailPresenter::OnClosed() {
    _battleBlock = nullptr;
    _battleLife = nullptr;
}

void XRoleDetailPresenter::ClickSummon() {
    if (!IsCellUnchanged()) return Close();
    BaseBattle& battle = *_battleBlock->Battle;
    if (XBackpackManager::GetPirates(battle, ECamp::Player).empty()) {
        SimTools::ShowStringTipHud("ROLEDETAIL_NO_PIRATES");
        return Close();
    }
    if (Player().CheckOperation(EBattleOperation::SummonHero, 1, true) < 0) {
        SimTools::ShowStringTipHud("R7_Battle_Tip2");
        return Close();
    }
    Player().OnOperatinoDone(EBattleOperation::SummonHero, 1);
    if (_battleBlock->IsFull()) battle.GetHeroOperateSystem()->HeroReplace(ECamp::Player, *_battleBlock);
    CreateHero({.Star = Player().RandomSommonLv(), .RepetitionProbability = Player().SummonExistingRate});
}

void XRoleDetailPresenter::OnClickReplace() {
    if (!IsCellUnchanged() || _isSummonMode) return Close();
    if (_battleBlock->IsLocked()) return;
    const HeroEntity& hero = *_battleBlock->HeroEntity;
    const HeroRoll roll{.Star = hero.CurStar, .ExcludeHeroId = hero.Config->ID};
    if (Player().CheckOperation(EBattleOperation::ReplaceHero, roll.Star, true) < 0)
        return SimTools::ShowStringTipHud("R7_Battle_Tip2");
    Player().OnOperatinoDone(EBattleOperation::ReplaceHero, roll.Star);
    _battleBlock->Battle->GetHeroOperateSystem()->HeroReplace(ECamp::Player, *_battleBlock);
    CreateHero(roll);
}

void XRoleDetailPresenter::OnClickMerge() {
    if (!IsCellUnchanged()) return Close();
    if (!CanMerge()) return;
    Close();
    constexpr int rareStar = 3;
    const bool isRare = _battleBlock->HeroEntity->CurStar >= rareStar;
    BattleBlock& partner = *BoardOf(*_battleBlock).GetSameHeroBlock(_battleBlock);
    // The source is retired by then, but it stays in memory until the battle ends.
    auto onMerged = [block = _battleBlock, source = _battleBlock->HeroEntity](HeroEntity* merged) {
        const bool isMax = merged && merged->IsMaxLv();
        ShowBlockEffect(*block, isMax ? BoardEffect::MergeToMax : BoardEffect::Merge);
        if (isMax) XBannerTool::ShowWakeBannerReward(merged->Config->ID);
        SkillConditionLogic::Ins().OnHeroCombine(source, merged);
    };
    partner.Battle->GetHeroOperateSystem()->HeroCombine(*_battleBlock, partner, ECamp::Player, true, onMerged);
    SoundManager::Ins().PlayEft(isRare ? SoundNameDefine::BattleSynthesis : SoundNameDefine::BattleMix);
}

void XRoleDetailPresenter::DoGuideSummon() {
    if (!_battleLife) return;
    const bool isSecond = PlayerManager::Ins().PlayerData().CheckConditionGuideId(Guide::Guide103);
    BattleBlock* block = BoardOf(*_battleBlock).GetBlock(Guide::GuideBlocks[isSecond ? 1 : 0]);
    if (!block) return;
    if (const HeroEntity* hero = XBackpackManager::CreateGuideHero(*block, Guide::SummonHeroId))
        Spawn(*hero->EntityObj, LandDuringPause(*hero->EntityObj));
    BoardOf(*block).UpdateCanSynthesisState();
    block->UpdateStartLvSprite();
    Player().AddSilverCoin(-DataManager::GlobalInt("R7BuyPrice2"));
    Close();
    ShowBlockEffect(*block, BoardEffect::Summon);
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleSummon);
}

PlayerEntity& XRoleDetailPresenter::Player() const { return *_battleBlock->Battle->BottomPlayerEntity(); }

bool XRoleDetailPresenter::IsCellUnchanged() const {
    if (!_battleLife || _battleBlock->IsMerging) return false;
    const HeroEntity* hero = HeroOn(*_battleBlock);
    return _isSummonMode ? !hero : hero && hero == _heroEntity.Get();
}

bool XRoleDetailPresenter::CanMerge() const {
    return _battleBlock->IsCanSynthesis() && BoardOf(*_battleBlock).CanSynthesis(_battleBlock);
}

void XRoleDetailPresenter::RefreshButtons() {
    if (_isSummonMode) {
        const int price = Player().CheckOperation(EBattleOperation::SummonHero, 1, false);
        return View().SetSummonPrice(price, Player().CheckSliverIsEnough(price));
    }
    const int price = Player().CheckOperation(EBattleOperation::ReplaceHero, _battleBlock->HeroEntity->CurStar, false);
    View().SetHeroButtons(CanMerge(), price, Player().CheckSliverIsEnough(price) && !_battleBlock->IsLocked());
}

void XRoleDetailPresenter::CreateHero(const HeroRoll& roll) {
    BattleBlock& block = *_battleBlock;
    Close();
    if (!block.Battle->InBattle()) return;
    block.Battle->GetHeroOperateSystem()->PlaceHero(block, roll);
    ShowBlockEffect(block, BoardEffect::Summon);
    SoundManager::Ins().PlayEft(SoundNameDefine::BattleSummon);
    CheckSummonGuide(block);
}

void XRoleDetailView::OnCreated() {
    OnClosed();
    OnClick(*GetGuideSummon(), &XRoleDetailPresenter::ClickSummon);
    OnClick(*GetGuideMix(), &XRoleDetailPresenter::OnClickMerge);
    OnClick("handleAction/btn_sell", &XRoleDetailPresenter::OnClickReplace);

    auto& icons = Part<List>("action/list_stage_icon");
    for (int stage = 0; stage < stageCount; ++stage) {
        auto& icon = static_cast<UiComponent&>(*icons.ChildAt(stage));
        icon.GetController("quality").SetIndex(stage);
        OnClick(icon, [this, stage] { SetSkillPage(stage, true); });
    }
    auto& pages = Part<List>("action/list_stage");
    pages.On(engine::UiEvents::ScrollEnd, [this, &pages] { MarkStage(pages.Page()); });
}

// The next opening takes touches before it is told its cell.
void XRoleDetailView::OnClosed() {
    for (const char* part : {"HandleSummon", "handleAction", "action"}) Part(part).SetVisible(false);
}

void XRoleDetailView::OnUpdate(float) {
    if (!engine::Input::PointerWentDown() || IsHeldByGuide()) return;
    const engine::UiObject* touched = UiRoot::Get().TouchTarget();
    if (!touched || !touched->IsInside(*Content())) Close();
}

void XRoleDetailView::ShowSummon(engine::Vector3 cell) {
    SetMode(true);
    PlacePivotAt(Part("HandleSummon"), UiRoot::Get().FromWorld(cell) - engine::Vector2{0, 20});
}

void XRoleDetailView::ShowHero(HeroEntity& hero) {
    const HeroCfg& row = *hero.Config;
    const int star = std::clamp(hero.CurStar, 1, stageCount);
    SetMode(false);
    PlacePivotAt(Part("handleAction"), UiRoot::Get().FromWorld(hero.Position()));
    Part("handleAction/btn_sell/lab_coin")
        .SetIcon(row.CampType == HeroCamp::SeaMonster ? PathDF::XMain + "icon_fish_coin"
                                                      : PathDF::Common + "icon_deepblue_spar");

    auto& card = Part<UiComponent>("action");
    card.Get("loader_stage").SetIcon("ui://X_RoleDetail/level" + std::to_string(star));
    card.Get("role_icon").SetIcon(PathDF::XCommon + hero.HeroFight->HeroStarIcon[size_t(star - 1)]);
    card.Get("text_roleName")
        .SetTitle(Text(row.HeroName) + (hero.IsMaxLv() ? " Lv.Max" : engine::Format(" Lv.{0}", star)));
    card.Get("text_stage").SetTitle(Text("R7_Hero_Tip10") + " " + std::to_string(star));
    card.Get("camp_icon").SetIcon(PathDF::Common + ("icon_HeroType0" + std::to_string(row.CampType)));
    card.GetController("isSSR").SetIndex(row.Rarity == TopRarity);
    if (row.Rarity == TopRarity) card.Get("rarity").SetIcon(PathDF::Common + CommonTools::GetRarityIcon(row.Rarity));

    const bool isPirate = row.CampType == HeroCamp::Pirate;
    card.Get("loader_attr1").SetIcon(PathDF::Common + (isPirate ? "icon_atk" : "icon_hp"));
    card.Get("loader_attr2").SetIcon(PathDF::Common + (isPirate ? "icon_atk_speed" : "icon_speed"));
    card.Get("text_attr1").SetTitle(std::to_string(hero.GetAttValue(isPirate ? AttrType::BasicAtk : AttrType::MaxHP)));
    card.Get("text_attr2").SetTitle(engine::Format("{0:F1}", row.AttributeShow));
    FillStages(*hero.HeroFight);
    SetSkillPage(star - 1, false);
}

void XRoleDetailView::SetSummonPrice(int price, bool isAffordable) {
    SetPrice(Part<engine::TextField>("HandleSummon/btn_summon/lab_coin/title"), price, isAffordable);
}

void XRoleDetailView::SetHeroButtons(bool canMerge, int replacePrice, bool canReplace) {
    Part<UiComponent>("handleAction/btn_merge").GetController("state").SetIndex(canMerge);
    SetPrice(Part<engine::TextField>("handleAction/btn_sell/lab_coin/title"), replacePrice, canReplace);
}

void XRoleDetailView::DoGuideSummon() {
    GetGuideSummon()->FireClick(true, false);
    Presenter().DoGuideSummon();
}

void XRoleDetailView::DoGuideMix() {
    BattleHooks::Ins().IsGuideMix = true;
    ResumeCombatSpeed();
    GetGuideMix()->FireClick();
}

void XRoleDetailView::SetMode(bool isSummon) {
    Part("HandleSummon").SetVisible(isSummon);
    Part("handleAction").SetVisible(!isSummon);
    Part("action").SetVisible(!isSummon);
}

void XRoleDetailView::FillStages(const HeroFightCfg& fight) {
    auto& pages = Part<List>("action/list_stage");
    for (size_t stage = 0; stage < stageCount; ++stage) {
        auto& page = static_cast<UiComponent&>(*pages.ChildAt(int(stage)));
        const bool hasSkill = stage < fight.SkilledID.size() && !fight.SkilledID[stage].empty();
        page.Get<engine::Graph>("bg").SetFill(*engine::Color::Parse(stageColors[stage]));
        page.Get("text_stage").SetTitle(Text("R7_HeroLv_Tip" + std::to_string(stage + 1)));
        page.Get("text_desc")
            .SetTitle(hasSkill ? EquipTool::GetDetailShowWithSkillListId(fight.SkilledID[stage][0], true, false) : "");
    }
}

void XRoleDetailView::SetSkillPage(int page, bool isAnimated) {
    MarkStage(page);
    Part<List>("action/list_stage").SetPage(page, isAnimated);
}

void XRoleDetailView::MarkStage(int page) {
    auto& icons = Part<List>("action/list_stage_icon");
    for (int stage = 0; stage < stageCount; ++stage)
        static_cast<UiComponent&>(*icons.ChildAt(stage)).GetController("selected").SetIndex(stage == page);
}

}   // namespace game::battle
