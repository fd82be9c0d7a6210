#pragma once

#include "engine/math/Vector.h"

#include <string_view>

namespace game {

// Experience is an item that turns into levels of the player: each level takes what its row of the table PlayerExp
// says.
//
// Part of SimDataManager.
class PlayerExp {
public:
    static int ItemId();

    // Levels come in the city only; what a battle brings waits until the next gain there. Returns what is left over.
    int AddExp(int value, std::string_view reason, engine::Vector2 uiPos = {}, bool isFly = false,
               bool isUpSpring = false);

    // Nothing in the game calls these yet.

    // Applies what has gathered, without the level-up window. Whether there was a new level.
    bool CheckPlayerLvUpgrade();

private:
    bool TurnIntoLevels(int item, std::string_view reason, bool isShown);
    void OnUpgrade();
};

}   // namespace game
