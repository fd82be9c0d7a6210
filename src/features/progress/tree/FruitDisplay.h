#pragma once

#include <string>
#include <string_view>

namespace engine {
class UiComponent;
class UiObject;
}   // namespace engine

// How the windows of the divine tree show fruits and their skills.
namespace game::FruitDisplay {

std::string SkillText(int skillListId);
std::string FruitSkillText(int fruitId);
// The address of a picture that exists for each quality, such as "tree_star_".
std::string QualityPicture(std::string_view stem, int quality);
// Fills a <RewardCell>. A count of 0 is not shown.
void SetFruitCell(engine::UiObject& cell, int fruitId, int count);

}   // namespace game::FruitDisplay
