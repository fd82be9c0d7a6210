/*
 * Looks up a hero for a detail window and fills the board with his figures, card, bonus and
 * buttons. Find returns a HeroDetail whose Row is set, and the other members rely on that; a null
 * Owned marks a preview. Show calls ShowFigures and then adds what depends on ownership and
 * deployment. Costs, chips and attributes are fetched again on each call, so a window calls Show
 * after every change.
 */
#include "features/hero/detail/HeroDetail.h"

#include "data/items/SimDataManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "engine/text/Format.h"
#include "engine/ui/control/Graph.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/PeripheryAttrManager.h"
#include "features/hero/screen/HeroV2Window.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/AllHerolevelCfg.h"
#include "tables/AttributeCfg.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/ItemsCfg.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/EquipTool.h"
#include "ui_common/tools/OfferTexts.h"
#include "ui_common/tools/UiEffects.h"

namespace game {

using engine::Format;
using engine::UiComponent;

namespace {

// The values are page numbers of the bottom_button_state controller, so their order must match the
// pages on the board.
enum BottomState { Benched, Deployed, Preview };

int Held(int itemId) { return SimDataManager::Ins().GetResItemNum(itemId); }

// The first row with the hero's camp and quality decides. Its Attribute holds the attribute's id,
// a flag and the value. Without such a row the line is empty.
std::string GetBonusLine(const HeroCfg& hero) {
    for (const AllHerolevelCfg& row : AllRows<AllHerolevelCfg>()) {
        if (row.CampType != hero.CampType || row.Quality != hero.Quality) continue;
        const std::string value = HeroDetail::FormatBonus(row.Attribute[0], row.Attribute[1], row.Attribute[2]);
        if (hero.CampType == int(EFilterType::Captain)) return Text("Global_Attr_Tip7", value);
        return hero.CampType == int(EFilterType::Pirate) ? Text("Global_Attr_Tip3", value)
                                                         : Text("Global_Attr_Tip4", value);
    }
    return {};
}

void ShowCard(UiComponent& card, const HeroCfg& hero, int chipsNeeded) {
    // Qualities count from 1 and pages from 0, so quality 3 selects page 2.
    card.GetController("quality").SetIndex(hero.Quality - 1);
    card.Get("text_tag").SetTitle(Text(Format("R7_HeroQuality_Tip{0}", hero.Quality)));
    card.Get<UiComponent>("figure").GetController("size").SetIndex(hero.CampType == int(EFilterType::Captain));
    // Without a fight row the figure is left as it is.
    if (const auto* fight = FindRow<HeroFightCfg>(hero.HeroFightStarID))
        HeroTool::ShowHeroModel(card.Get<engine::Graph>("figure/model"), *fight);

    // ChipToHero holds the chip's item id and then the number that unlocks the hero. The click
    // handler outlives this call, so it keeps a copy of the id.
    const int chip = hero.ChipToHero[0];
    card.Get("icon_chip").SetIcon(PathDF::Common + GetRow<ItemsCfg>(chip).Icon);
    card.Get("icon_chip").SetClick([chip] { PopUpTools::ShowPopUp(chip, false); });
    HeroTool::SetChipBar(card, Held(chip), chipsNeeded);
}

void ShowCost(UiComponent& button, const HeroData& hero) {
    // An empty cost means that there is no further level. The button then turns to its max page
    // and is not greyed, so grey is left to mean that an upgrade exists but cannot be made now.
    const std::vector<ItemsStruct> cost = HeroTool::GetUpgradeCost(hero, hero.Lv);
    // The label has room for the gold price alone, written in red if the player holds less.
    for (const ItemsStruct& item : cost)
        if (item.Id == GameConfig::ItemId::Gold)
            button.Get("num").SetTitle(RedIfShort(item.Num, Held(item.Id) < item.Num));
    button.GetController("max").SetIndex(cost.empty());
    button.SetGreyed(!cost.empty() && !HeroTool::CheckHeroCanUpgrade(hero));
}

}   // namespace

std::optional<HeroDetail> HeroDetail::Find(EHeroInfoType type, int heroId, std::optional<int> level,
                                           const std::optional<std::string>& uid) {
    HeroDetail detail{.Row = FindRow<HeroCfg>(heroId), .PreviewLevel = level.value_or(1)};
    // With a uid the owned hero decides the row, and heroId is left for the log at most. If the
    // uid is unknown, Row becomes null again, so the row found by heroId cannot pass for an owned
    // hero.
    if (type == EHeroInfoType::Uid) {
        detail.Owned = HeroSystemManager::Ins().GetHero(uid.value_or(""));
        detail.Row = detail.Owned ? detail.Owned->Config() : nullptr;
    }
    if (detail.Row) return detail;
    engine::Log(engine::LogLevel::Error, "uid = ", uid.value_or(std::to_string(heroId)), " 的英雄数据不存在！");
    return std::nullopt;
}

// The layer depends on whether the hero screen exists at the time of the call.
UILayer HeroDetail::Layer() { return GetWindow<HeroV2Presenter>() ? UILayer::PopWin : UILayer::RewardWin; }

std::string HeroDetail::FormatBonus(int attributeId, int flag, int value) {
    // If the attribute has no row, its own flag counts as 0.
    const auto* attribute = FindRow<AttributeCfg>(attributeId);
    return EquipTool::GetAddAttrValue(flag, attribute ? attribute->Flag : 0, value);
}

// A preview takes its values from the tables at PreviewLevel. For an owned hero this is more than
// a getter: it recalculates attributes in the shared manager, although the method is const.
HeroTool::HpAndAtk HeroDetail::GetHpAndAtk() const {
    if (!Owned) return HeroTool::GetHpAndAtk(*Row, PreviewLevel);
    PeripheryAttrManager& manager = PeripheryAttrManager::Ins();
    manager.CalAllHeroSkillListAttr();   // his new level may have unlocked a perk
    // The order matters: skills first, then the hero's attributes at his present level, and the
    // component is read last. Read earlier, it would still hold the values from before a level-up.
    manager.UpdateAttr(Owned->Uid, Owned->Lv, battle::CombatType::Main);
    battle::AttributeComponent& attributes = *manager.GetAttrComponent(Owned->Uid);
    return {attributes.GetValue(battle::AttrType::MaxHP), attributes.GetValue(battle::AttrType::BasicAtk)};
}

void HeroDetail::ShowFigures(UiComponent& board) const {
    const bool isCaptain = Row->CampType == int(EFilterType::Captain);
    const HeroTool::HpAndAtk values = GetHpAndAtk();
    board.SetTitle(Text(Row->HeroName));
    board.Get("lab_lv/value").SetTitle(Format("Lv.{0}/{1}", Level(), Row->HeroLv));
    // An owned hero's chip bar counts towards the need that GetHeroChipProgress reports, a
    // preview's towards the chips that unlock him.
    ShowCard(board.Get<UiComponent>("hero_card"), *Row,
             Owned ? HeroTool::GetHeroChipProgress(Row->ID).Needed : Row->ChipToHero[1]);

    auto &first = board.Get<UiComponent>("lab_attr1"), &second = board.Get<UiComponent>("lab_attr2");
    // The pace is written with one decimal, so 2 reads 2.0. Its meaning changes with the camp,
    // hence the different icons and titles below.
    const std::string pace = Format("{0:F1}", Row->AttributeShow);
    // Sea monsters show health and speed, while the others show attack and a time.
    if (Row->CampType == int(EFilterType::SeaMonster)) {
        SetAttribute(first, "icon_hp", Text("R7_Hero_Tip1"), std::to_string(values.Hp));
        SetAttribute(second, "icon_speed", Text("R7_Hero_Tip2"), pace);
    } else {
        SetAttribute(first, "icon_atk", Text("R7_Hero_Tip3"), std::to_string(values.Atk));
        SetAttribute(second, isCaptain ? "Skill_Time" : "icon_atk_speed",
                     Text(isCaptain ? "R7_Hero_Tip29" : "R7_Hero_Tip4"), pace);
    }
    // The race label is not filled in for a captain.
    if (!isCaptain)
        SetAttribute(board.Get<UiComponent>("lab_race"), Format("HeroRace_Icon{0}", Row->HeroRace),
                     Text("HeroRace_Title"), Text(Format("HeroRace_Name{0}", Row->HeroRace)));
}

void HeroDetail::Show(UiComponent& board) const {
    ShowFigures(board);
    board.Get("text_global_value").SetTitle(GetBonusLine(*Row));

    auto& buttons = board.Get<UiComponent>("buttons");
    // Ownership is tested first, since GetDressedIndex needs an owned hero. An index of 0 or more
    // means deployed.
    const BottomState state = !Owned ? Preview : Owned->GetDressedIndex() >= 0 ? Deployed : Benched;
    buttons.GetController("bottom_button_state").SetIndex(state);
    // A preview can show a hero whom the player also owns, so the lookup goes by the row's id and
    // not by Owned. If he is not owned, the text names the chips needed to unlock him.
    buttons.Get("text_preview")
        .SetTitle(HeroSystemManager::Ins().FindHeroDataByCid(Row->ID)
                      ? Text("HEROINFO_PREVIEW_OWNED", Level())
                      : Text("HEROINFO_PREVIEW_LOCKED", Row->ChipToHero[1]));
    // A preview has no level to pay for, so its hidden or shown upgrade button is left untouched.
    if (Owned) ShowCost(buttons.Get<UiComponent>("btn_upgrade"), *Owned);
    board.Get<UiComponent>("hero_card")
        .GetController("green_arrow")
        .SetIndex(Owned && HeroTool::CheckHeroCanUpgrade(*Owned));
}

void HeroDetail::SetAttribute(UiComponent& label, std::string_view icon, std::string_view title,
                              std::string_view value) {
    label.SetIcon(PathDF::Common + std::string(icon));
    label.SetTitle(title);
    label.Get("value").SetTitle(value);
}

void HeroDetail::PlayUpgradeAnim(UiComponent& board) {
    constexpr float scale = 200;
    auto& holder = board.Get<engine::Graph>("hero_card/upgradeEffect");
    // The effect is put into the holder before the holder is switched off and on, so that the
    // restart applies to it.
    CommonTools::CreatEffect(holder, CommonTools::BattleEffectPath("Battle/Loot_pick_up"), {scale, scale, scale});
    // Showing the effect again restarts it.
    holder.SetVisible(false);
    holder.SetVisible(true);
    board.GetTransition("upgrade").Play();
    board.Get<UiComponent>("hero_card").GetTransition("cheer").Play();
}

// The two directions differ. Taking a hero out is done at once, while putting him in is handed to
// the hero screen's deploy mode. Without that screen, a benched hero stays where he is.
void HeroDetail::ToggleDeployed() const {
    if (!Owned) return;
    if (Owned->GetDressedIndex() >= 0) {
        HeroRoleManager::Ins().UnloadHero(Owned->Uid);
        HeroV2Presenter::RefreshIfOpen();
    } else if (auto* screen = GetWindow<HeroV2Presenter>()) {
        screen->RefreshDeployMode(HeroTool::HeroData2HeroItemShow(*Owned));
    }
}

}   // namespace game
