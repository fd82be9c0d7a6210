#pragma once

#include "engine/core/task/Task.h"

namespace game {

struct GuideConfigCfg;

// The column Type.
enum class GuideType { Story, MapGuide, UIGuide, Chapter };

enum class StepEnd {
    Done,       // the player has completed it
    Skipped,    // it could not be shown; it is recorded anyway, and the chain goes on
    Abandoned   // it is no longer possible, or other code has closed its window; it is not recorded, the chain ends
};

namespace GuideNode {

// Shows one step of the tutorial and waits for its end. If the previous step has dimmed the screen and this one will,
// it stays dim in between.
engine::Task<StepEnd> DoGuide(const GuideConfigCfg* step, bool isScreenDim);

}   // namespace GuideNode

}   // namespace game
