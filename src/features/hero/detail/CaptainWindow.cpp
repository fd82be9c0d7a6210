/*
 * Runs the captain window, from the clicks on its buttons to the redrawing of its skill list. The
 * presenter holds the captain and the switch for top levels, and after a change it rebuilds the
 * whole display through Refresh. GetSkills works out the skill levels from the table and the
 * captain's learned levels, and the view keeps a copy from which the list draws its rows. Open has
 * to find a captain first, since the other steps read his row.
 */
#include "features/hero/detail/CaptainWindow.h"

#include "engine/text/Format.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/detail/HeroSkillResetWindow.h"
#include "features/hero/detail/HeroUpgrade.h"
#include "features/hero/screen/HeroV2Window.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/SkillLevelCfg.h"
#include "tables/SkillListCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/OfferTexts.h"

#include <algorithm>

namespace game {

using engine::Format;
using engine::UiComponent;

namespace {

// The text has a place for the value of each skill, in the order of the captain's row.
std::string DescribeSkill(const HeroCfg& captain, const std::vector<CaptainSkillItem>& skills) {
    // The places are replaced by a plain search, so one that occurs twice is filled twice. With a
    // first value of 5%, "{0}" turns into a green 5%.
    std::string text = Text(captain.HeroDes);
    for (size_t index = 0; index < skills.size(); ++index) {
        const std::string place = "{" + std::to_string(index) + "}";
        const std::string value = Format("[color=#329610]{0}[/color]", skills[index].CurrentCfg->SkillValueDes);
        // The search goes on behind the inserted value. Otherwise a value that contained the place
        // itself would be replaced without end.
        for (size_t at = text.find(place); at != std::string::npos; at = text.find(place, at + value.size()))
            text.replace(at, place.size(), value);
    }
    return text;
}

std::string DescribeEffect(const CaptainSkillItem& skill) {
    if (!skill.NextCfg) return std::string(skill.CurrentCfg->SkillValueDes);
    return Format("{0} <img src=ui://CaptainWin/arrow width=100% height=100%> [color=#329610]{1}[/color]",
                  skill.CurrentCfg->SkillValueDes, skill.NextCfg->SkillValueDes);
}

}   // namespace

void CaptainPresenter::Open(EHeroInfoType type, int heroId, std::optional<int> level, std::optional<std::string> uid) {
    const auto hero = HeroDetail::Find(type, heroId, level, uid);
    // This leaves before _hero is touched, so a failed lookup cannot put a null row into Refresh.
    if (!hero) return Close();
    _hero = *hero;
    _isMaxShown = false;
    Refresh();
}

void CaptainPresenter::OnClosed() { HeroV2Presenter::RefreshIfOpen(); }

void CaptainPresenter::OnHeroBtnClick() {
    // The window closes before the toggle, which may switch the hero screen to choosing a place
    // for this captain. _hero is still read after Close.
    Close();
    _hero.ToggleDeployed();
}

void CaptainPresenter::Train() {
    if (!_hero.Owned) return;
    const bool hasRisen = HeroUpgrade::Train(*_hero.Owned);
    // The display is refreshed even if the level has not risen; the hero screen and the animation
    // follow only a real rise.
    Refresh();
    if (!hasRisen) return;
    HeroV2Presenter::RefreshIfOpen();
    View().UpgradeAnim();
}

void CaptainPresenter::OnSkillUpgradeClick(int index) {
    // The levels are read anew, at their present state. The index still fits the row that was
    // clicked, because GetSkills skips the same entries in both modes.
    const CaptainSkillItem skill = GetSkills(false)[size_t(index)];
    if (skill.IsLocked() || !skill.NextCfg) return;
    // A preview has 0 free points, so any skill with a price ends here with the tip. The test for
    // Owned below covers a skill that costs nothing.
    if (GetFreePoints() < skill.CurrentCfg->SkillPoint) return SimTools::ShowStringTipHud("R7_Hero_Tip31");
    if (!_hero.Owned) return;
    _hero.Owned->CaptainSkillUpgrade(skill.CurrentCfg->Group);
    HeroSystemManager::Ins().SaveData();
    Refresh();
    // The animation comes after Refresh, so it plays on a row that already shows the new level.
    View().SkillUpgradeAnim(index);
}

void CaptainPresenter::OnMaxBtnClick() {
    _isMaxShown = !_isMaxShown;
    Refresh();
}

void CaptainPresenter::OnResetBtnClick() {
    if (!_hero.Owned) return;
    if (HeroUpgrade::GetSpentPoints(*_hero.Owned) == 0) return SimTools::ShowStringTipHud("CAPTAIN_NOTHING_TO_RESET");
    // The reset window may outlive this one, so the callback holds a Ref and tests it before use.
    ShowWindow<HeroSkillResetPresenter>(_hero.Owned, [self = engine::Ref<CaptainPresenter>(this)](bool wasReset) {
        if (!self || !wasReset) return;
        self->_isMaxShown = false;
        self->Refresh();
    });
}

void CaptainPresenter::Refresh() {
    // The description keeps to the present levels even while the list shows the top ones. SetView
    // also has to come first because it stores the point icon that the rows use.
    View().SetView(_hero, DescribeSkill(*_hero.Row, GetSkills(false)));
    View().SetSkillView(GetFreePoints(), GetSkills(_isMaxShown), _isMaxShown);
}

std::vector<CaptainSkillItem> CaptainPresenter::GetSkills(bool atTopLevel) const {
    // For the top levels the captain's level cap stands in for the points spent: with a cap of 30,
    // a skill that needs 10 points appears unlocked. A preview has spent 0, so any skill with a
    // need above 0 is locked.
    const int spent = atTopLevel ? _hero.Row->HeroLv : _hero.Owned ? HeroUpgrade::GetSpentPoints(*_hero.Owned) : 0;
    const auto groups = HeroTool::GetCaptainSkillGroup(*_hero.Row);
    std::vector<CaptainSkillItem> skills;
    // An entry holds the points needed to unlock the skill, then the id of its group.
    for (const auto& entry : _hero.Row->SkilledText) {
        const auto* levels = groups.Find(entry[1]);   // from level 0 up, without gaps
        if (!levels) continue;
        const int top = int(levels->size()) - 1;
        const int learned = _hero.Owned && _hero.Owned->SkillLevels ? _hero.Owned->SkillLevels->Get(entry[1]) : 0;
        // The level is also the index into the group. With levels 0 to 5, top is 5: a learned 2
        // gives rows 2 and 3, and a learned 5 has no next row. The clamp keeps a stored level
        // beyond the table in range, and needs a group with at least one level.
        const int level = atTopLevel ? top : std::clamp(learned, 0, top);
        skills.push_back({.CurrentCfg = (*levels)[size_t(level)],
                          .NextCfg = level < top ? (*levels)[size_t(level) + 1] : nullptr,
                          .MaxLevel = top,
                          .UnlockNeedPoint = entry[0],
                          .CurrentCostPoint = spent});
    }
    return skills;
}

// Each captain level brings one point, so level 12 with 9 points spent leaves 3.
int CaptainPresenter::GetFreePoints() const {
    return _hero.Owned ? _hero.Owned->Lv - HeroUpgrade::GetSpentPoints(*_hero.Owned) : 0;
}

void CaptainView::OnCreated() {
    _board = &Part<UiComponent>("act_main");
    _skillList = &_board->Get<engine::List>("list_skill");
    _skillList->SetRow(
        [this](int index, engine::UiObject& item) { RenderSkillItem(index, static_cast<UiComponent&>(item)); });
    CloseOnClick("shadow");
    CloseOnClick("act_main/btn_close");
    OnClick("act_main/buttons/btn_equip_hero", &CaptainPresenter::OnHeroBtnClick);
    engine::UiObject& upgrade = _board->Get("buttons/btn_upgrade");
    // A greyed button still reports its click, which is why the reason can be shown here. ShowCost
    // in HeroDetail sets the grey state.
    OnClick(upgrade, [this, &upgrade] {
        if (upgrade.IsGreyed()) return SimTools::ShowStringTipHud("CAPTAIN_LACK_CHIPS");
        Presenter().Train();
    });
    OnClick("act_main/icon_skill_point", [] { SimTools::ShowStringTipHud("R7_Hero_Tip34"); });
    OnClick("act_main/btn_max", &CaptainPresenter::OnMaxBtnClick);
    OnClick("act_main/btn_reset", &CaptainPresenter::OnResetBtnClick);
}

// The window may be reused for another captain.
void CaptainView::OnOpened() {
    // PlayUpgradeAnim leaves its effect visible, so it is hidden again here.
    _board->Get("hero_card/upgradeEffect").SetVisible(false);
    _board->GetController("tab").SetIndex(0);
}

void CaptainView::SetView(const HeroDetail& hero, std::string_view skillDescription) {
    hero.Show(*_board);
    _board->GetController("owned").SetIndex(hero.Owned != nullptr);
    auto& skill = _board->Get<UiComponent>("lab_skill_text");
    skill.SetTitle(skillDescription);
    const auto* skillRow = hero.Row->SkillID.empty() ? nullptr : FindRow<SkillListCfg>(hero.Row->SkillID[0]);
    skill.SetIcon(skillRow ? PathDF::Common + skillRow->SkillIcon : "");
    _pointIcon = PathDF::Common + hero.Row->SkillLevelIcon;
    _board->Get("icon_skill_point").SetIcon(_pointIcon);
}

void CaptainView::SetSkillView(int freePoints, std::vector<CaptainSkillItem> skills, bool isMaxShown) {
    // The skills and points must be stored before SetCount, because RenderSkillItem reads them
    // from the members.
    _skills = std::move(skills);
    _freePoints = freePoints;
    // These are the conditions under which OnSkillUpgradeClick lets a skill pass. At the top
    // levels no skill has a next row, so the dot is off.
    const bool canSpend = std::ranges::any_of(_skills, [freePoints](const CaptainSkillItem& skill) {
        return skill.NextCfg && !skill.IsLocked() && skill.CurrentCfg->SkillPoint <= freePoints;
    });
    _board->Get<UiComponent>("tab2").GetController("reddot").SetIndex(canSpend);
    _board->Get("text_point").SetTitle(std::to_string(freePoints));
    _board->Get<UiComponent>("btn_max").GetController("max").SetIndex(isMaxShown);
    _skillList->SetCount(int(_skills.size()));
}

void CaptainView::UpgradeAnim() { HeroDetail::PlayUpgradeAnim(*_board); }

void CaptainView::SkillUpgradeAnim(int index) {
    static_cast<UiComponent*>(_skillList->ItemAt(index))->GetTransition("upgrade").Play();
    SoundManager::Ins().PlayEft(SoundNameDefine::EquipUpgrade);
}

void CaptainView::RenderSkillItem(int index, UiComponent& item) {
    const CaptainSkillItem& skill = _skills[size_t(index)];
    const SkillLevelCfg& row = *skill.CurrentCfg;
    item.GetController("max").SetIndex(!skill.NextCfg);
    item.SetIcon(PathDF::Common + row.SkilIcon);
    item.Get("title_skill_name").SetTitle(Text(row.SkillDes));
    item.Get("title_skill_effect").SetTitle(DescribeEffect(skill));
    item.Get("value").SetTitle(Format("{0}/{1}", row.Level, skill.MaxLevel));

    auto& button = item.Get<UiComponent>("btn_upgrade");
    button.SetIcon(_pointIcon);
    button.GetController("lock").SetIndex(skill.IsLocked());
    const std::string price = RedIfShort(row.SkillPoint, row.SkillPoint > _freePoints);
    // A locked skill shows its progress instead of a price: 4 points spent of 10 needed reads
    // 4/10.
    button.Get("cost").SetTitle(skill.IsLocked() ? Format("{0}/{1}", skill.CurrentCostPoint, skill.UnlockNeedPoint)
                                                 : price);
    OnClick(button, &CaptainPresenter::OnSkillUpgradeClick, index);
}

}   // namespace game
