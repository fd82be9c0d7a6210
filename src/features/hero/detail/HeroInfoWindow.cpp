/*
 * Runs the window that shows one hero's details. The presenter looks the hero up with
 * HeroDetail::Find, keeps the result and passes it to the view, which fills the board from it and
 * from the hero's battle row. Taps come back to the presenter, which trains the hero or changes
 * his place in the line-up, then draws again. The view keeps a pointer to the battle row, and
 * SetView must set it before the stage pages or the leader skill are filled.
 */
#include "features/hero/detail/HeroInfoWindow.h"

#include "data/hero/HeroQuality.h"
#include "engine/anim/Skeleton.h"
#include "engine/scene/Node.h"
#include "engine/text/Format.h"
#include "engine/ui/control/Graph.h"
#include "features/hero/detail/HeroUpgrade.h"
#include "features/hero/screen/HeroV2Window.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillListCfg.h"
#include "ui_common/dialogs/PopUpWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/EquipTool.h"
#include "ui_common/tools/UiPlaces.h"

#include <algorithm>

namespace game {

using engine::Format;
using engine::UiComponent;
using engine::UiObject;

namespace {

// Stages count from 0 here, but the parts in the package count from 1: stage 0 belongs to
// "stage1".
constexpr int stageCount = MaxHeroStar;

bool IsPirate(const HeroCfg& hero) { return hero.CampType == int(EFilterType::Pirate); }

// The factor for a pirate's attack or a sea monster's life at a stage. A stage is the number of stars less one.
std::string GetStagePower(const HeroCfg& hero, const HeroFightCfg& fight, int stage) {
    // A row may list fewer factors than there are stages. The text is then empty.
    if (stage >= int(fight.HeroStarAtk.size())) return {};
    // The table holds ten-thousandths, so 15000 gives 1.5 and 20000 is shown as "2".
    const double factor = fight.HeroStarAtk[size_t(stage)][1] / 10000.0;
    return IsPirate(hero) ? Text("HEROINFO_STAGE_ATTACK", Format("{0:0.#}", factor))
                          : Text("HEROINFO_STAGE_LIFE", Format("{0:0.#}", factor));
}

}   // namespace

void HeroInfoPresenter::Open(EHeroInfoType type, int heroId, std::optional<int> level, std::optional<std::string> uid) {
    const auto hero = HeroDetail::Find(type, heroId, level, uid);
    // Find has already logged the reason. The view is not touched, because it would have no row to
    // show.
    if (!hero) return Close();
    _hero = *hero;
    View().SetView(_hero);
}

void HeroInfoPresenter::OnClosed() { HeroV2Presenter::RefreshIfOpen(); }

void HeroInfoPresenter::OnHeroBtnClick() {
    Close();
    _hero.ToggleDeployed();
}

// Training changes the shared HeroData, so _hero shows the new level without being looked up
// again. The view is redrawn after a refusal too, but the hero screen is refreshed and the
// animation played only if the level has risen.
void HeroInfoPresenter::Train() {
    if (!_hero.Owned) return;
    const bool hasRisen = HeroUpgrade::Train(*_hero.Owned);
    View().SetView(_hero);
    if (!hasRisen) return;
    HeroV2Presenter::RefreshIfOpen();
    View().UpgradeAnim();
}

// Registers, for each of three buttons, one function that returns the part and one that clicks it.
// The click goes through FireClick, so it runs the same handler as the player's tap. The lambdas
// copy the pointer to the path, because the array is gone when they run; the literal it points to
// stays.
void HeroInfoView::OfferToGuide() {
    struct Names {
        const char *Get, *Click, *Part;
    };
    const Names buttons[] = {{"GetGuideHeroBtn", "OnGuideHeroBtnClick", "act_main/buttons/btn_equip_hero"},
                             {"GetOneKeyUpgrade", "OnOneKeyBtnClick", "act_main/buttons/btn_upgrade"},
                             {"GetGuideCloseBtn", "OnGuideCloseBtnClick", "act_main/btn_close"}};
    for (const Names& names : buttons) {
        CommonTools::AddClassFunc("HeroInfo", names.Get, [part = names.Part](BaseView& view, const engine::Args&) {
            return &view.Part(part);
        });
        CommonTools::AddClassFunc("HeroInfo", names.Click, [part = names.Part](BaseView& view, const engine::Args&) {
            view.Part(part).FireClick();
            return engine::Value();
        });
    }
}

void HeroInfoView::OnCreated() {
    _board = &Part<UiComponent>("act_main");
    // Must be read before SetLeaderSkill first shortens the board, since later heights are worked
    // out from it.
    _fullHeight = _board->Height();
    _stagePages = &_board->Get<engine::List>("list_main_skill");
    CloseOnClick("shadow");
    CloseOnClick("act_main/btn_close");
    OnClick("act_main/buttons/btn_equip_hero", &HeroInfoPresenter::OnHeroBtnClick);
    UiObject& upgrade = _board->Get("buttons/btn_upgrade");
    OnClick(upgrade, [this, &upgrade] {
        // A grey button still reacts to a tap: it tells the player what he lacks, and no training
        // is tried.
        if (upgrade.IsGreyed()) return SimTools::ShowStringTipHud("HEROINFO_LACK_CHIPS");
        Presenter().Train();
    });
    for (int stage = 0; stage < stageCount; ++stage) {
        OnClick(_board->Get(Format("stage{0}", stage + 1)), [this, stage] {
            _stagePages->SetPage(stage, true);
            SetStagePageTag(stage);
        });
    }
    // A swipe changes the page without a tap on a stage button, so the tag is also set when the
    // scrolling ends.
    _stagePages->On(engine::UiEvents::ScrollEnd, [this] { SetStagePageTag(_stagePages->Page()); });
}

// The window may be reused for another hero.
void HeroInfoView::OnOpened() {
    _board->Get("hero_card/upgradeEffect").SetVisible(false);
    _stagePages->SetPage(0);
    SetStagePageTag(0);
}

void HeroInfoView::SetView(const HeroDetail& hero) {
    const HeroCfg& row = *hero.Row;
    // Comes first, because the steps below read the leader skill and the stage skills from this
    // row.
    _fightCfg = &GetRow<HeroFightCfg>(row.HeroFightStarID);
    hero.Show(*_board);
    SetLeaderSkill(row);
    SetStagePages(row);
    SetLevelSkills(row, hero.Level());
}

void HeroInfoView::UpgradeAnim() { HeroDetail::PlayUpgradeAnim(*_board); }

// The board is shorter for a hero who can't lead, and stays in the middle of the screen.
void HeroInfoView::SetLeaderSkill(const HeroCfg& hero) {
    const bool canLead = hero.Quality == HeroQuality::Legendary && _fightCfg->LeaderSkilledID != 0;
    auto& leader = _board->Get<UiComponent>("com_leader");
    leader.SetVisible(canLead);
    if (canLead) leader.SetTitle(EquipTool::GetDetailShowWithSkillListId(_fightCfg->LeaderSkilledID, true, false));
    const float height = canLead ? _fullHeight : _fullHeight - leader.Height();
    // Moves the board by half of the change in height. If it shrinks from 1000 to 800, it goes
    // down by 100; when it grows back, the difference is negative and it goes up by 100. Y must be
    // set before the height, as the sum needs the old one.
    _board->SetY(_board->Y() + (_board->Height() - height) / 2);
    _board->SetHeight(height);
}

void HeroInfoView::SetStagePages(const HeroCfg& hero) {
    // The lambda keeps a reference to the hero's table row, not to the HeroDetail, whose life may
    // be shorter.
    _stagePages->SetRow([this, &hero](int stage, UiObject& item) {
        auto& page = static_cast<UiComponent&>(item);
        page.GetController("stage").SetIndex(stage);
        page.Get("text_stage").SetTitle(Text(Format("R7_HeroLv_Tip{0}", stage + 1)));
        page.Get("text_power").SetTitle(GetStagePower(hero, *_fightCfg, stage));
        const int skillListId = _fightCfg->SkilledID[size_t(stage)][0];
        page.Get("text_desc").SetTitle(EquipTool::GetDetailShowWithSkillListId(skillListId, true, false));
    });
    // The smaller of the two counts keeps the index into SkilledID in range when the table has
    // fewer entries than there are stages.
    _stagePages->SetCount(std::min(stageCount, int(_fightCfg->SkilledID.size())));
}

void HeroInfoView::SetLevelSkills(const HeroCfg& hero, int level) {
    auto& list = _board->Get<engine::List>("list_skill");
    list.SetRow([this, &hero, level](int index, UiObject& item) {
        // Each entry of SkilledText is a pair: the level that unlocks the skill, then the skill's
        // id.
        const int neededLevel = hero.SkilledText[size_t(index)][0];
        const SkillListCfg& skill = GetRow<SkillListCfg>(hero.SkilledText[size_t(index)][1]);
        auto& label = static_cast<UiComponent&>(item);
        label.SetIcon(PathDF::Common + skill.SkillIcon);
        label.Get("text_lv").SetTitle(Format("Lv.{0}", neededLevel));
        label.Get("text_value").SetTitle(EquipTool::GetDetailShowWithSkillListId(skill.ID, false, true));
        // The comparison gives page 0 or 1. A skill for level 10 is already active at level 10.
        label.GetController("active").SetIndex(level >= neededLevel);
        OnClick(item, [&item, &skill] {
            ShowWindow<PopUpPresenter>(CommonTools::GetGObjCenterTop(item), Text(skill.SkillText));
        });
    });
    list.SetCount(int(hero.SkilledText.size()));
}

// The model has the skin of a hero with that many stars in battle.
void HeroInfoView::SetStagePageTag(int stage) {
    _board->GetController("stage").SetIndex(stage);
    engine::Node* model = _board->Get<engine::Graph>("hero_card/figure/model").Hosted();
    auto* skeleton = model ? model->Get<engine::Skeleton>() : nullptr;
    // The figure may have no model or skeleton, _fightCfg is null until the first SetView, and a
    // row may list fewer skins than stages. In these cases the model keeps its skin, and only the
    // tag changes.
    if (skeleton && _fightCfg && stage < int(_fightCfg->HeroStarSkin.size()))
        skeleton->SetSkin(_fightCfg->HeroStarSkin[size_t(stage)]);
}

}   // namespace game
