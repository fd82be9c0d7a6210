#pragma once

#include "engine/core/Life.h"
#include "engine/core/Value.h"
#include "framework/manager/BaseManager.h"

#include <deque>

namespace game {

struct StoryPointCfg;

// Tells the stories of StoryPoint.csv when the event "StoryTrigger" names their point, one after the other, and sends
// "StoryEnd" after each. The tutorial's own stories don't pass through here.
class StoryManager final : public BaseManager<StoryManager> {
public:
    void Init() override;
    // The scene takes the window with it. A story that was cut off is not recorded, and waits for its next trigger.
    void ExitScene(BaseScene*) override { _points.clear(); }

private:
    void OnStoryTrigger(const engine::Args& args);
    void DoStory(const StoryPointCfg& point);
    void EnterStory();
    void OnStoryEndCallback();

    std::deque<const StoryPointCfg*> _points;   // the first one is being told
    engine::Life _life;
};

}   // namespace game
