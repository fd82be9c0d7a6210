#pragma once

#include "engine/core/Callback.h"
#include "support/RoadDriver.h"

// Plays the game as players get it: with the tutorial, the stories and the notices of new features.
//
//     GuideDriver game;
//     game.FollowUntil([] { return GuideDriver::IsRecorded(20015); });
class GuideDriver : public RoadDriver {
public:
    explicit GuideDriver(std::filesystem::path device = {});

    // Taps what is highlighted, and whatever asks for a tap to go on, and declines offers. Returns false if there is
    // nothing of the kind.
    bool Follow();
    // Does nothing else until it is so. Returns false after five minutes of game time, which also fails the test.
    bool FollowUntil(const std::function<bool()>& condition);

    // Returns the id of the step whose highlight or speech the player sees, or 0.
    static int ShownStep();
    static bool IsRecorded(int stepId);

    engine::Callback<void()> BeforeTap;   // called before each tap of Follow
};
