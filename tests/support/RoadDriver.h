#pragma once

#include "support/GameDriver.h"

namespace game::battle {
class MainBattle;
}

// Plays the way from the city to a battle and back with taps alone, as a player does.
class RoadDriver : public GameDriver {
public:
    using GameDriver::GameDriver;

    // From the Battle tab until the fight has begun and the board takes taps.
    void SailOut();
    // From the end of the fight until the settlement has paid.
    void ReadTheReport();
    // From the settlement until the city has no more pop-ups.
    void GoHome(const std::string& button = "btn_exit");
    // In the city, until it has no more pop-ups.
    void DeclineOffers();

    // Taps the best free cell and summons a pirate there. Returns false if there is no cell or no silver.
    bool Summon();
    void Surrender();

    static game::battle::MainBattle& Battle();
    static std::string TextOf(std::string_view window, std::string_view part);
};
