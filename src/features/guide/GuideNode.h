#pragma once

#include "engine/core/Task.h"

namespace game {

struct GuideConfigCfg;

// The column Type.
enum class GuideType { Story, MapGuide, UIGuide, Chapter };

enum class StepEnd {
    Done,       // the player has completed it
    Skipped,    // it could not be shown; it is recorded anyway, and the chain goes on
    Abandoned   // other code has closed its window; it is not recorded, and the chain ends
};

namespace GuideNode {

// Shows one step of the tutorial and waits for its end.
engine::Task<StepEnd> DoGuide(const GuideConfigCfg* step);

}   // namespace GuideNode

}   // namespace game
