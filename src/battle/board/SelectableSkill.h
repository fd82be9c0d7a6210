#pragma once

#include <string>

namespace game {
struct SkillListCfg;
}

namespace game::battle {

// A card as the selection window shows it.
struct SelectableSkill {
    SelectableSkill(const SkillListCfg& card, std::string left);

    int Id;
    std::string Icon, Bg;   // addresses of UI items
    std::string Name, Desc;
    std::string Left;   // how many can still be taken: "3/8"
    int Star;
    int MaxStar = 3;
    int StarType = 1;
};

// Returns the card's text in the player's language, with the numbers of its row filled in.
std::string CardDescription(const SkillListCfg& card);

}   // namespace game::battle
