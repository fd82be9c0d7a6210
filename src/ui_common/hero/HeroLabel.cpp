#include "ui_common/hero/HeroLabel.h"

#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "engine/scene/Scene.h"
#include "engine/text/Format.h"
#include "engine/text/Parse.h"
#include "engine/ui/Controller.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/ProgressBar.h"
#include "framework/asset/SimCacheManager.h"
#include "framework/define/PathDF.h"
#include "framework/extension/SceneObject_Extension.h"
#include "framework/language/Text.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "ui_common/tools/AssetPaths.h"

#include <algorithm>

namespace game::HeroTool {
namespace {

void SetCardChips(engine::UiComponent& label, const HeroItemShow& show, bool hasHero) {
    SetChipBar(label, show.PbValue, show.PbMaxValue);
    for (const char* part : {"pb", "text_pb"}) label.Get(part).SetVisible(hasHero);
    if (show.State == EHeroShowState::CanSummon) label.Get("text_pb").SetTitle(Text("R7_Hero_Tip5"));
}

}   // namespace

void SetChipBar(engine::UiComponent& card, int owned, int needed) {
    const bool isTopLevel = needed == 0;
    auto& bar = card.Get<engine::ProgressBar>("pb");
    bar.GetController("full").SetIndex(!isTopLevel && owned >= needed);
    bar.SetMax(std::max(needed, 1));
    bar.SetValue(isTopLevel ? 1 : owned);
    card.Get("text_pb").SetTitle(GetChipText(owned, needed));
}

std::string GetChipText(int owned, int needed) {
    return needed == 0 ? Text("R7_Hero_Tip24") : engine::Format("{0}/{1}", owned, needed);
}

HeroItemShow HeroConfig2HeroItemShow(const HeroCfg& hero) {
    return {.Id = hero.ID,
            .Icon = std::string(hero.HeroIcon),
            .CampType = hero.CampType,
            .Quality = hero.Quality,
            .Rarity = hero.Rarity,
            .PbValue = SimDataManager::Ins().GetResItemNum(hero.ChipToHero[0]),
            .PbMaxValue = hero.ChipToHero[1],
            .RaceType = hero.HeroRace};
}

HeroItemShow HeroData2HeroItemShow(const HeroData& hero) {
    if (!hero.Config()) return {.Id = hero.Cid, .Uid = hero.Uid, .State = EHeroShowState::Empty};
    HeroItemShow show = HeroConfig2HeroItemShow(*hero.Config());
    const ChipProgress chips = GetHeroChipProgress(hero.Cid);
    show.Uid = hero.Uid;
    show.Level = hero.Lv;
    show.IsDressed = hero.GetDressedIndex() >= 0;
    show.PbValue = chips.Owned;
    show.PbMaxValue = chips.Needed;
    show.GreenArrow = chips.Type == EHeroChipType::Upgrade;
    return show;
}

void SetHeroLabelV2(engine::UiComponent& label, const HeroItemShow& show, engine::Callback<void()> onClick) {
    label.SetClick([onClick = std::move(onClick)] {
        if (onClick) onClick();
    });
    label.Get("lock_info").SetTitle(show.LockInfo);
    label.GetController("state").SetIndex(int(show.State));
    label.GetController("reddot").SetIndex(show.Reddot);
    label.GetController("green_arrow").SetIndex(show.GreenArrow);
    label.GetController("camp_type").SetIndex(show.CampType - 1);
    const bool hasHero = show.State != EHeroShowState::FieldLocked && show.State != EHeroShowState::Empty;
    SetCardChips(label, show, hasHero);
    if (!hasHero) return;

    label.Get("icon").SetIcon(PathDF::Common + show.Icon);
    // Captains have no race.
    label.Get("part").SetIcon(show.RaceType > 0 ? PathDF::Common + engine::Format("HeroRace_Icon{0}", show.RaceType)
                                                : "");
    label.GetController("quality").SetIndex(show.Quality - 1);
    label.Get("level").SetVisible(show.Level != 0);
    label.Get("level").SetTitle(Text("EQUIP_LEVEL") + std::to_string(show.Level));
    label.GetController("banner").SetIndex(show.Banner.has_value());
    label.Get("banner").SetTitle(show.Banner.value_or(""));
}

engine::Node* CreatModelObj(std::string_view modelPath, float scale) {
    const std::string path = CommonTools::BattlePrefabPath(modelPath);
    engine::Node* model = Instantiate(SimCacheManager::Ins().GetAssets<engine::Template>(path));
    if (!model) return nullptr;
    model->SetName(modelPath);
    model->SetLocalScale(scale);
    for (const char* name : {"BloodBar", "BloodBar1", "ShieldBar", "EnergyBar", "ParrotEnergyBar"})
        if (engine::Node* bar = model->Child(name)) bar->SetShown(false);
    return model;
}

void ShowModel(engine::Graph& holder, std::string_view modelPath, float scale) {
    if (const engine::Node* shown = holder.Hosted(); shown && shown->Name() == modelPath) return;
    if (engine::Node* before = holder.Host(CreatModelObj(modelPath, scale))) engine::Scene::Destroy(before);
}

void ShowHeroModel(engine::Graph& holder, const HeroFightCfg& hero) {
    const float multiple = engine::ParseFloat(hero.InfoModelScale[0]).value_or(1);
    ShowModel(holder, std::string("Heros/").append(hero.HeroStarModel[0]), HeroModelScale * multiple);
}

engine::Node* CreatHeroObj(std::string_view modelName, float multiple) {
    return CreatModelObj(std::string("Heros/").append(modelName), HeroModelScale * multiple);
}

}   // namespace game::HeroTool
