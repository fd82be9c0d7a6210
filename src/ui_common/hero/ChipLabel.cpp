#include "ui_common/hero/ChipLabel.h"

#include "data/hero/HeroQuality.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/ProgressBar.h"
#include "framework/define/PathDF.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "tables/EffectCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/tools/UiEffects.h"

#include <algorithm>
#include <stdexcept>

namespace game {
namespace {

struct Glow {
    int Quality, EffectId;
    const char* Holder;
};
constexpr Glow glows[] = {{HeroQuality::Epic, 49, "effect_light_purple"},
                          {HeroQuality::Legendary, 52, "effect_light_gold"}};

double PercentOf(int chips, int needed) { return needed > 0 ? std::clamp(100.0 * chips / needed, 0.0, 100.0) : 100; }

const char* CampIcon(int campType) {
    if (campType == int(EFilterType::Pirate)) return "hero_dfs";
    return campType == int(EFilterType::SeaMonster) ? "hero_atk" : "icon_HeroType03";
}

}   // namespace

ShopPopItem GetShopPopItem(int itemID, int count, bool isNewCard) {
    const HeroCfg* cardHero = HeroTool::FindHeroCfgByCardId(itemID);
    const HeroCfg* hero = cardHero ? cardHero : HeroTool::FindHeroCfgByChipId(itemID);
    if (!hero) throw std::invalid_argument("item " + std::to_string(itemID) + " belongs to no hero");

    const HeroTool::ChipProgress chips = HeroTool::GetHeroChipProgress(hero->ID);
    ShopPopItem item{.HeroID = hero->ID,
                     .Num = count,
                     .Icon = std::string(GetRow<ItemsCfg>(itemID).Icon),
                     .CurChipNum = chips.Owned,
                     .NeedChipNum = chips.Needed,
                     .ProgressType = chips.Type};
    if (!cardHero) return item;
    if (isNewCard) {
        item.Type = ShopPopType::NewCard;
        item.Num = count == 1 ? 1 : (count - 1) * hero->HeroToChip[1];
    } else {
        item.Type = ShopPopType::CardAsChips;
        item.Num = count * hero->HeroToChip[1];
        item.Icon = GetRow<ItemsCfg>(hero->HeroToChip[0]).Icon;
    }
    return item;
}

void SetChipLabel(engine::UiComponent& label, const ShopPopItem& item) {
    const HeroCfg& hero = GetRow<HeroCfg>(item.HeroID);
    label.GetController("type").SetIndex(item.Type == ShopPopType::NewCard);
    label.GetController("quality").SetIndex(hero.Quality - 1);
    label.GetController("progress").SetIndex(int(item.ProgressType));
    label.SetTitle(engine::Format("x{0}", item.Num));
    label.Get("icon_loader").SetIcon(PathDF::Common + item.Icon);
    label.Get("tag_loader").SetIcon(PathDF::Common + std::string(CampIcon(hero.CampType)));
    label.Get("text_name").SetTitle(Text(hero.HeroName));
    label.Get("progress_text").SetTitle(HeroTool::GetChipText(item.CurChipNum, item.NeedChipNum));

    auto& bar = label.Get<engine::ProgressBar>("progress");
    bar.SetValue(PercentOf(item.CurChipNum, item.NeedChipNum));
    bar.GetController("full").SetIndex(item.ProgressType > EHeroChipType::Exchange);
    for (const Glow& glow : glows) label.Get(glow.Holder).SetVisible(false);
}

void CelebrateChipLabel(engine::UiComponent& label, const ShopPopItem& item) {
    auto& bar = label.Get<engine::ProgressBar>("progress");
    bar.SetValue(PercentOf(item.CurChipNum - item.Num, item.NeedChipNum));
    bar.TweenValue(PercentOf(item.CurChipNum, item.NeedChipNum), 0.5f);
    label.GetTransition("land").Play();

    for (const Glow& glow : glows) {
        if (glow.Quality != GetRow<HeroCfg>(item.HeroID).Quality) continue;
        auto& holder = label.Get<engine::Graph>(glow.Holder);
        holder.SetVisible(true);
        CommonTools::CreatEffect(holder, GetRow<EffectCfg>(glow.EffectId).Path, {170, 170, 170}, true);
    }
}

}   // namespace game
