#include "features/guide/GuideNode.h"

#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideMapAction.h"
#include "features/guide/GuideWindow.h"
#include "features/guide/StoryWindow.h"
#include "framework/ui/UIManager.h"
#include "tables/GuideConfigCfg.h"

namespace game::GuideNode {
namespace {

using engine::Task;

constexpr double pauseBetweenStepsMs = 200;
constexpr std::string_view interludeWindow = "ChapterInterlude";

using Ending = engine::Completion<StepEnd>;

// The step is recorded even if another chain has replaced its own meanwhile. The tap that completes the step may do
// that.
void End(const GuideConfigCfg& step, Ending ending, StepEnd end) {
    if (end != StepEnd::Abandoned) GuideManager::Ins().OnCompleteGuide(step.ID);
    ending.Resolve(end);
}

engine::Callback<void()> DoneAction(const GuideConfigCfg& step, const Ending& ending) {
    return [&step, ending] { End(step, ending, StepEnd::Done); };
}

void Skip(const GuideConfigCfg& step, const Ending& ending, std::string_view reason) {
    engine::Log(engine::LogLevel::Error, "guide step ", step.ID, " is skipped: ", reason);
    End(step, ending, StepEnd::Skipped);
}

void DoChapterGuide(const GuideConfigCfg& step, const Ending& ending) {
    HideWindow<GuideBgPresenter>();
    if (!ZaveDedi::UIMgr().ShowWindowWithName(interludeWindow, {DoneAction(step, ending)}))
        Skip(step, ending, "the interlude did not open");
}

Task<> DoPointingGuide(const GuideConfigCfg* step, Ending ending) {
    if (step->Type == int(GuideType::MapGuide) && !GuideMapAction::Find(step->ID))
        co_return Skip(*step, ending, "it has no map action");
    const double waitMs = pauseBetweenStepsMs + step->Delay;
    co_await engine::DelayReal(waitMs);
    const engine::Callback<void(StepEnd)> onEnd = [step, ending](StepEnd end) { End(*step, ending, end); };
    ShowWindow<GuidePresenter>(step, onEnd);
}

}   // namespace

// The backdrop opens in the frame in which the previous step ends, so that no tap reaches the game between the two.
Task<StepEnd> DoGuide(const GuideConfigCfg* step, bool isScreenDim) {
    const Ending ending;
    const bool isPointing = step->Type == int(GuideType::MapGuide) || step->Type == int(GuideType::UIGuide);
    ShowWindow<GuideBgPresenter>().View().SetDim(isScreenDim && isPointing && step->IsMask == 1 && step->Delay == 0);
    switch (GuideType(step->Type)) {
        case GuideType::Story:
            ShowWindow<StoryPresenter>(step->StoryId, DoneAction(*step, ending));
            break;
        case GuideType::MapGuide:
        case GuideType::UIGuide:
            co_await DoPointingGuide(step, ending);
            break;
        case GuideType::Chapter:
            DoChapterGuide(*step, ending);
            break;
        default:
            co_return StepEnd::Abandoned;
    }
    co_return co_await ending;
}

}   // namespace game::GuideNode
