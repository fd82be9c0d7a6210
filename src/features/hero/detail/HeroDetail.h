#pragma once

#include "data/hero/HeroTool.h"
#include "framework/ui/UILayer.h"

#include <memory>
#include <optional>
#include <string>

namespace engine {
class UiComponent;
}

namespace game {

// Cid previews a row of the hero table, Uid shows an owned hero.
enum class EHeroInfoType { Cid, Uid };

// The hero shown by the information window or the captain window, with the functions that both windows need.
struct HeroDetail {
    const HeroCfg* Row = nullptr;
    std::shared_ptr<HeroData> Owned = {};   // null in a preview
    int PreviewLevel = 1;

    // Returns nullopt, with a log line, if there is no such hero.
    static std::optional<HeroDetail> Find(EHeroInfoType type, int heroId, std::optional<int> level,
                                          const std::optional<std::string>& uid);
    // Over the hero screen the windows are ordinary pop-ups; elsewhere they must cover the reward that was tapped.
    static UILayer Layer();
    // A collection bonus without its sign: "1.5%".
    static std::string FormatBonus(int attributeId, int flag, int value);

    int Level() const { return Owned ? Owned->Lv : PreviewLevel; }
    // For an owned hero, the values that he would have in a ladder battle now.
    HeroTool::HpAndAtk GetHpAndAtk() const;

    // Fills the parts that both windows have, all from HeroInfoWin: those of ShowFigures, "text_global_value" and
    // "buttons".
    void Show(engine::UiComponent& board) const;
    // Only his name and the parts "hero_card", "lab_lv", "lab_attr1", "lab_attr2" and, unless he is a captain,
    // "lab_race".
    void ShowFigures(engine::UiComponent& board) const;
    static void SetAttribute(engine::UiComponent& label, std::string_view icon, std::string_view title,
                             std::string_view value);
    static void PlayUpgradeAnim(engine::UiComponent& board);

    // Takes a deployed hero out of the line-up. For any other, the hero screen asks for his position.
    void ToggleDeployed() const;
};

}   // namespace game
