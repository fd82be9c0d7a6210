#include "ui_common/rewards/SeniorRewardWindow.h"

#include "data/DataManager.h"
#include "data/blocks/ShowSeniorRewardData.h"
#include "data/hero/HeroQuality.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/control/Graph.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillListCfg.h"
#include "ui_common/hero/ChipLabel.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/rewards/RewardTools.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr float per10000 = 10'000;

const HeroCfg* FindHero(int heroOrCardId) {
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        if (hero.ID == heroOrCardId || hero.ItemHeroID == heroOrCardId) return &hero;
    return nullptr;
}

bool IsStartHero(int heroId) {
    const GlobalCfg* start = DataManager::GlobalCfgs().Get("StartHero");
    if (!start) return false;
    for (const auto& group : start->Num)
        if (std::ranges::find(group, std::to_string(heroId)) != group.end()) return true;
    return false;
}

std::string_view SkillTitle(int camp) {
    constexpr std::string_view titles[] = {"R7_Summon_Tip5", "R7_Summon_Tip6", "R7_Summon_Tip7", "R7_Summon_Tip9"};
    return titles[camp >= 1 && camp <= 3 ? camp : 0];
}

// The pages of "bg_color", by quality; others keep the last colour.
int BackgroundOf(int quality) {
    constexpr int pages[] = {-1, 0, -1, 1, 2, 3};
    return quality >= 0 && quality < int(std::size(pages)) ? pages[quality] : -1;
}

// Each hero that is shown once is remembered from then on.
bool IsDue(int id, bool isAlwaysShown) {
    const HeroCfg* hero = FindHero(id);
    if (!hero || isAlwaysShown) return hero != nullptr;
    const auto showType = SeniorRewardShowType(hero->FirstShow);
    if (showType != SeniorRewardShowType::Once) return showType == SeniorRewardShowType::Always;
    if (id != hero->ID && IsStartHero(hero->ID)) return false;   // a starting hero's card is always a duplicate
    ShowSeniorRewardData& history = GetData<ShowSeniorRewardData>();
    if (history.CheckHistory(int(RewardType::Hero), hero->ID)) return false;
    history.AddShowHistory(int(RewardType::Hero), hero->ID);
    return true;
}

}   // namespace

SeniorRewardShowType ShowSeniorRewardTool::ShowTypeOf(int id) {
    const HeroCfg* hero = FindHero(id);
    return hero ? SeniorRewardShowType(hero->FirstShow) : SeniorRewardShowType::None;
}

engine::Completion<> ShowSeniorRewardTool::ShowSeniorReward(int id, bool isAlwaysShown) {
    engine::Completion<> nothing;
    nothing.Resolve();
    if (!IsDue(id, isAlwaysShown)) return nothing;
    UIManager& windows = ZaveDedi::UIMgr();
    auto* window = windows.GetWindow<SeniorRewardPresenter>();
    if (!window) return windows.ShowWindowAsync<SeniorRewardPresenter>(id);
    window->AddItem(id);
    return nothing;
}

void SeniorRewardPresenter::Open(int heroId) {
    _waiting.push_front(heroId);
    OnCloseBtnClick();
}

void SeniorRewardPresenter::OnCloseBtnClick() {
    if (_waiting.empty()) return Close();
    const HeroCfg* hero = FindHero(_waiting.front());
    _waiting.pop_front();
    if (hero) View().SetView(*hero);
}

void SeniorRewardView::OnCreated() {
    _action = &Part<engine::UiComponent>("action");
    OnLateClick(*_action, &SeniorRewardPresenter::OnCloseBtnClick);
}

void SeniorRewardView::SetView(const HeroCfg& hero) {
    _action->GetController("info_type").SetIndex(1);
    if (const int page = BackgroundOf(hero.Quality); page >= 0) _action->GetController("bg_color").SetIndex(page);
    _action->GetController("s").SetIndex(hero.Rarity == TopRarity);
    _action->Get("text_skill").SetTitle(Text(hero.HeroName));
    _action->Get("part").SetIcon(PathDF::Common + fmt::format("icon_HeroType0{}", hero.CampType));
    _action->Get("text_name0").SetTitle(Text(fmt::format("R7_HeroQuality_Tip{}", hero.Quality)));
    _action->Get("race_group").SetVisible(hero.HeroRace > 0);
    if (hero.HeroRace > 0) {
        _action->Get("race_group/race_icon").SetIcon(PathDF::Common + fmt::format("HeroRace_Icon{}", hero.HeroRace));
        _action->Get("race_group/race_name").SetTitle(Text(fmt::format("HeroRace_Name{}", hero.HeroRace)));
    }
    if (const auto* fight = FindRow<HeroFightCfg>(hero.HeroFightStarID))
        HeroTool::ShowHeroModel(_action->Get<engine::Graph>("image_model"), *fight);
    SetSkill(hero);
    SetChips(hero);
    _action->GetTransition("open").Play();
    SoundManager::Ins().PlaySkill("NewHero");
    HoldTaps(1);   // each hero stays for at least a second
}

void SeniorRewardView::SetSkill(const HeroCfg& hero) {
    _action->Get("text_skill_title").SetTitle(Text(SkillTitle(hero.CampType)));
    const auto* skill = hero.SkillID.empty() ? nullptr : FindRow<SkillListCfg>(hero.SkillID[0]);
    if (!skill) return _action->Get("text_skill_des").SetTitle("");
    const float share = float(skill->SkillTextPara) / per10000;
    const int value = std::max(1, int(std::floor(share * float(HeroTool::GetHpAndAtk(hero, 1).Atk))));
    const std::string percent = engine::Format("{0:P0}", share);
    _action->Get("text_skill_des").SetTitle(Text(skill->SkillText, value, percent));
}

// Chips that are worth one more card of him.
void SeniorRewardView::SetChips(const HeroCfg& hero) {
    auto& label = _action->Get<engine::UiComponent>("lab_chip");
    const int held = hero.HeroToChip.empty() ? 0 : SimDataManager::Ins().GetResItemNum(hero.HeroToChip[0]);
    const bool isShown = !hero.HeroToChip.empty() && held >= hero.HeroToChip[1];
    label.SetAlpha(isShown ? 1 : 0);
    if (isShown) SetChipLabel(label, GetShopPopItem(hero.ItemHeroID, 1, false));
}

}   // namespace game
