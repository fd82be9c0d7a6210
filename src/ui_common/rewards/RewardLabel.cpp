#include "data/hero/HeroQuality.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/Loader.h"
#include "framework/define/PathDF.h"
#include "framework/table/TableManager.h"
#include "tables/HeroCfg.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/SimTools.h"

namespace game::RewardTools {

namespace {

void ShowIf(engine::UiComponent& cell, std::string_view name, bool isShown) {
    if (engine::UiObject* part = cell.Child(name)) part->SetVisible(isShown);
}

// Without an address the part is hidden.
void SetIcon(engine::UiComponent& cell, std::string_view name, const std::string& address) {
    engine::UiObject* part = cell.Child(name);
    if (!part) return;
    part->SetVisible(!address.empty());
    if (!address.empty()) part->SetIcon(address);
}

void SetPage(engine::UiComponent& cell, std::string_view controller, int page) {
    if (engine::Controller* found = cell.FindController(controller)) found->SetIndex(page);
}

}   // namespace

void SetRewardLabel(engine::UiComponent& cell, const RewardShow& show, bool clickPop) {
    const HeroCfg* hero = show.Type == RewardType::Hero ? TableManager::Ins().GetTableData<HeroCfg>(show.Id) : nullptr;
    SetPage(cell, "isHero", hero != nullptr);
    SetIcon(cell, "part_bg", hero ? PathDF::Common + fmt::format("icon_HeroType0{}", hero->CampType) : "");
    if (hero)
        SetIcon(cell, "hero_icon", PathDF::Common + hero->HeroIcon);
    else
        SetIcon(cell, "item_icon", show.Icon);

    SetIcon(cell, "n22", PathDF::Common + SimTools::GetFloorQualityBgIcon(show.Quality));
    SetIcon(cell, "rarity", show.Rarity != 0 ? PathDF::Common + CommonTools::GetRarityIcon(show.Rarity) : "");
    if (auto* stars = cell.Child<engine::List>("list_star")) stars->SetCount(show.QualityLv);
    if (engine::UiObject* number = cell.Child("number")) number->SetTitle(CommonTools::FormatNum(show.Number));
    ShowIf(cell, "number", show.Number > 0);
    ShowIf(cell, "ssr_border", show.Rarity == TopRarity);
    for (const char* effect : {"effect_light_purple", "effect_light_gold", "effect_stars"}) ShowIf(cell, effect, false);

    SetPage(cell, "isSelected", show.Selected);
    SetPage(cell, "mask", show.ShowMask);
    SetPage(cell, "red_dot", show.RedDot);
    SetPage(cell, "light", show.ShowLight || show.Rarity == TopRarity);

    if (clickPop) cell.SetClick([id = show.Id](engine::UiEvent&) { PopUpTools::ShowPopUp(id, false); });
}

}   // namespace game::RewardTools
