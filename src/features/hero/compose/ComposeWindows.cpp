/*
 * Runs three windows about composing heroes: an animation with random heroes, a result that
 * compares old and new values, and a list of the heroes behind some uids. The presenters find the
 * table rows to show, and the views fill their cells from those rows with one shared helper. The
 * animation closes itself when it has played, and the list window changes its height to fit the
 * number of entries.
 */
#include "features/hero/compose/ComposeWindows.h"

#include "data/hero/HeroQuality.h"
#include "engine/core/task/Wait.h"
#include "engine/text/Format.h"
#include "engine/ui/control/Graph.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/define/SystemDefine.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/RandomChoice.h"
#include "ui_common/tools/UiEffects.h"

#include <algorithm>

namespace game {

using engine::Format;
using engine::UiComponent;

namespace {

// Fills a <MixTipWin.HeroCell>.
void ShowHero(UiComponent& cell, const HeroCfg& hero) {
    // Qualities start at 1 and the controller's pages at 0, so quality 3 shows page 2.
    cell.GetController("quality").SetIndex(hero.Quality - 1);
    cell.Get("item_loder").SetIcon(PathDF::Common + hero.HeroIcon);
    cell.Get("item_text").SetTitle(Text(hero.HeroName));
}

// Before "10" and After "20" give the 10, an arrow image and a green 20 in one rich text line.
std::string Describe(ComposeChange change) {
    return Format("{0}<img src={1} width=100% height=90%>[color=#1DC138]{2}[/color]", change.Before,
                  PathDF::Common + "arrow02", change.After);
}

}   // namespace

void HeroAutoComposeAnimPresenter::OnOpened() {
    // The heroes are only decoration: they come from the whole hero table up to Rare, not from the
    // player's roster or the result.
    std::vector<const HeroCfg*> candidates, picked;
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        if (hero.Quality <= HeroQuality::Rare) candidates.push_back(&hero);
    // The numbers are used as positions in candidates, so they must stay below its size.
    for (const int index : CommonTools::GenerateRandomNumbers(0, int(candidates.size()), ViewType::HeroCount))
        picked.push_back(candidates[size_t(index)]);
    View().SetHeroComposeData(picked);
    Spawn(_openLife, View().ShowHeroComposeAnim());
}

void HeroAutoComposeAnimView::OnCreated() {
    constexpr float scale = 100;
    CommonTools::CreatEffect(Part<engine::Graph>("effect"), CommonTools::EffectPath("City/eff_baoxingxing"),
                             {scale, scale, scale});
}

void HeroAutoComposeAnimView::SetHeroComposeData(const std::vector<const HeroCfg*>& heroes) {
    // The cells are named from hero1 on, so index 0 fills hero1. A cell without a hero is hidden,
    // and one that was hidden before is shown again.
    for (size_t index = 0; index < HeroCount; ++index) {
        auto& cell = Part<UiComponent>(Format("comp/hero{0}", int(index) + 1));
        cell.SetVisible(index < heroes.size());
        if (index < heroes.size()) ShowHero(cell, *heroes[index]);
    }
}

engine::Task<> HeroAutoComposeAnimView::ShowHeroComposeAnim() {
    constexpr double burstMs = 300;
    // The effect may still be visible from an earlier run. It has to stay hidden until the
    // transition has ended, then it shows with the sound for 300 ms before the window closes.
    Part("effect").SetVisible(false);
    engine::Transition& compose = Part<UiComponent>("comp").GetTransition("Compose");
    co_await compose.Play();
    Part("effect").SetVisible(true);
    SoundManager::Ins().Play("BattleSynthesis");
    co_await engine::Delay(burstMs);
    Close();
}

void HeroComposeResultPresenter::Open(std::shared_ptr<HeroData> hero, ComposeChange attack, ComposeChange maxLevel,
                                      ComposeChange attackGrowth, std::optional<std::vector<std::string>> buffs) {
    // Without a hero only the values are filled in, and the result cell is left alone.
    if (hero) View().SetResultHero(*hero);
    View().ShowUpgradeInfo(attack, maxLevel, attackGrowth, buffs.value_or(std::vector<std::string>()));
}

void HeroComposeResultView::SetResultHero(const HeroData& hero) {
    // The hero must have a table row here, unlike in MixTipPresenter, which skips heroes without
    // one.
    ShowHero(Part<UiComponent>("action/result"), *hero.Config());
}

void HeroComposeResultView::ShowUpgradeInfo(ComposeChange attack, ComposeChange maxLevel, ComposeChange attackGrowth,
                                            const std::vector<std::string>& buffs) {
    Part("action/add_attack").SetTitle(Describe(attack));
    Part("action/add_lv").SetTitle(Describe(maxLevel));
    Part("action/add_atk_grow").SetTitle(Describe(attackGrowth));
    // Page 0 is for no buffs and page 1 for at least one.
    Part<UiComponent>("action").GetController("has_buff").SetIndex(!buffs.empty());
    std::string line;
    // The comma goes before each buff but the first, so "a" and "b" become "a,b" with none at the
    // end.
    for (const std::string& buff : buffs) line += (line.empty() ? "" : ",") + buff;
    Part("action/buff_desc").SetTitle(line);
}

void MixTipPresenter::Open(const std::vector<std::string>& uids, const std::string& type) {
    std::vector<const HeroCfg*> heroes;
    for (const std::string& uid : uids) {
        // For a type other than Hero no uid is looked up, so the list stays empty.
        const auto hero = type == SynthesisType::Hero ? HeroSystemManager::Ins().GetHero(uid) : nullptr;
        if (hero && hero->Config()) heroes.push_back(hero->Config());
    }
    // The number of uids is passed on separately, because it also counts the entries that gave no
    // hero. The height follows that number, while the list has only as many rows of data as heroes
    // were found.
    View().RefreshView(heroes, int(uids.size()));
}

void MixTipView::OnCreated() {
    for (const char* button : {"btn_mask", "action/btn_close"}) {
        CloseOnLateClick(button);
    }
}

void MixTipView::RefreshView(const std::vector<const HeroCfg*>& heroes, int entryCount) {
    auto& list = Part<engine::List>("action/list");
    // The function keeps its own copy of the rows, since the list can call it after RefreshView
    // has returned.
    list.SetRow([heroes](int index, engine::UiObject& item) {
        ShowHero(static_cast<UiComponent&>(item), *heroes[size_t(index)]);
    });
    list.SetCount(int(heroes.size()));
    UpdateLayer(entryCount);
}

// The list has room for two to four and a half rows, and the board grows around its middle.
void MixTipView::UpdateLayer(int entryCount) {
    constexpr float rowHeight = 221, gap = 12;
    constexpr int perRow = 4;
    // The division rounds up, so 5 entries need 2 rows and 9 need 3. From 17 entries on the 5 rows
    // are cut to 4.5, and the rest has to be scrolled.
    const float rows = std::clamp(float((entryCount + perRow - 1) / perRow), 2.f, 4.5f);
    // Each full step between rows adds one gap: 3 rows give 3 * 221 + 2 * 12 = 687, and 4.5 rows
    // have 4 gaps. With a list 454 high, which is 2 rows, 3 rows make a growth of 233.
    const float growth = rows * rowHeight + float(int(rows - 0.5f)) * gap - Part("action/list").Height();
    engine::UiObject& board = Part("action");
    // Half of the growth goes upwards, so that growth of 233 moves the top up by 116.5 and the
    // middle stays in place.
    board.SetY(board.Y() - growth / 2);
    board.SetHeight(board.Height() + growth);
}

}   // namespace game
