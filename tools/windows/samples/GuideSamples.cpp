#include "features/gm/GMWindow.h"
#include "features/guide/GuideNode.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "tables/GuideConfigCfg.h"
#include "tools/windows/WindowSamples.h"

namespace tools {
namespace {

using engine::Args;

std::function<Args()> Step(int id) {
    return [id] {
        return Args{&game::GetRow<game::GuideConfigCfg>(id),
                    engine::Callback<void(game::StepEnd)>([](game::StepEnd) {})};
    };
}

std::function<Args()> Line(int id) {
    return [id] { return Args{id}; };
}

}   // namespace

std::vector<WindowSample> GuideSamples() {
    return {{"Guide", "button", Step(20015)},
            {"Guide", "cell", Step(102), true},
            {"Guide", "gate", Step(101), true},
            {"GuideBg", "empty", [] { return Args{}; }},
            {"Story", "left", Line(301)},
            {"Story", "right", Line(401)},
            {"GM", "panel", [] { return Args{}; }, false,
             [] { game::GetWindow<game::GMPresenter>()->View().ChangeState(); }}};
}

}   // namespace tools
