/*
 * Gives the activity windows and hubs their common helpers: names of packages and effects, titles,
 * clocks and the rules dialog. The helpers keep no state of their own and ask
 * OperationActivityManager about an activity at each call.
 */
#include "features/activity/ActivityParts.h"

#include "engine/ui/control/Graph.h"
#include "engine/ui/control/TextField.h"
#include "features/activity/ActivityHubWindows.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/city/ResourcesBar.h"
#include "ui_common/dialogs/CommonRulesWindow.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/OfferTexts.h"
#include "ui_common/tools/UiEffects.h"

namespace game::ActivityParts {

namespace {

// PackageOf appends this ending and EffectOf cuts it off again, so the two must agree on it.
constexpr std::string_view packageEnding = "Win";

}   // namespace

std::string PackageOf(EActivityType type, std::string_view plain) {
    std::string ui = OperationActivityManager::Ins().GetActivityInfo(type).ActiveUI;
    return ui.empty() ? std::string(plain) : ui.append(packageEnding);
}

void ShowEffects(engine::UiComponent& pane, std::string_view package) {
    constexpr int holders = 4;
    // The numbers start at 1, and a missing holder doesn't end the loop: a pane may have just
    // graph_1 and graph_3.
    for (int i = 1; i <= holders; ++i)
        if (auto* holder = pane.Child<engine::Graph>(fmt::format("graph_{}", i)))
            CommonTools::CreatEffect(*holder, EffectOf(package, std::to_string(i)), {100, 100, 100});
}

// The package must end in packageEnding, since its length is cut off without looking at the text.
// "ActiveSum_PirateWin" with the suffix "1" gives "Combat/ActiveSum_Pirate_1".
std::string EffectOf(std::string_view package, std::string_view suffix) {
    package.remove_suffix(packageEnding.size());
    return CommonTools::EffectPath(fmt::format("Combat/{}_{}", package, suffix));
}

void SetTitleVar(engine::UiComponent& pane, std::string_view part, std::string_view textKey) {
    auto& text = pane.Get<engine::TextField>(part);
    // An empty key clears the title without looking up a translation.
    text.SetVar("TITLE", textKey.empty() ? "" : Text(textKey));
    text.ApplyVars();
}

void ShowRules(EActivityType type) {
    const ActivityInfo info = OperationActivityManager::Ins().GetActivityInfo(type);
    ShowWindow<CommonRulesPresenter>(Text(info.Title), Text(info.RuleDes));
}

int64_t SecondsLeft(EActivityType type) {
    // Negative once the end has passed.
    return OperationActivityManager::Ins().GetActivityEndTime(type) - CommonTools::GetUtcTimeStamp();
}

void ShowTimeLeft(engine::UiComponent& pane, int64_t seconds, bool hasLabel) {
    const std::string time = hasLabel ? TimeLeftText(seconds) : CommonTools::GetRemainFormatTime(seconds);
    pane.Get("text_time").SetTitle(seconds < 1 ? Text("Common_End") : time);
}

void CloseBeforeShop(ResourcesBar& bar, BasePersenter& window) {
    // The callback holds the window by reference, so the window must live for as long as the bar
    // can call it.
    bar.SetShopCallback([&window] {
        window.Close();
        HideWindow<ActiveTagPresenter>();
        HideWindow<ActiveSumPresenter>();
    });
}

}   // namespace game::ActivityParts
