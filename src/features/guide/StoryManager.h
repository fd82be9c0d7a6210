#pragma once

#include "engine/core/task/Life.h"
#include "engine/core/value/Value.h"
#include "framework/manager/BaseManager.h"

#include <deque>

namespace game {

struct StoryPointCfg;

// Shows the stories of StoryPoint.csv. The event "StoryTrigger" names their point; "StoryEnd" is sent after each. A
// trigger during a story restarts it, and its own story follows. The tutorial's own stories don't use this manager.
class StoryManager final : public BaseManager<StoryManager> {
public:
    void Init() override;
    // The window closes with the scene. An interrupted story is not recorded, so its next trigger shows it again.
    void ExitScene(BaseScene*) override { _points.clear(); }

private:
    void OnStoryTrigger(const engine::Args& args);
    void DoStory(const StoryPointCfg& point);
    void EnterStory();
    void OnStoryEndCallback();

    std::deque<const StoryPointCfg*> _points;   // the first one is on screen
    engine::Life _life;
};

}   // namespace game
