/*
 * Fills a panel with a text and an optional title, and fits the panel to the text.
 */
#include "ui_common/dialogs/CommonRulesWindow.h"

#include "engine/core/task/Wait.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/tools/UiPlaces.h"

namespace game {

void CommonRulesPresenter::Open(const std::string& titleOrText, const std::optional<std::string>& text) {
    // A single argument is the text, and the title is then left as it is.
    if (text) View().SetTopTitle(titleOrText);
    View().SetText(text.value_or(titleOrText));
}

void CommonRulesView::OnCreated() {
    CloseOnClick("action/btn_close");
    CloseOnClick("action/btn_sure");
}

void CommonRulesView::SetText(std::string_view text) {
    constexpr float leastHeight = 560;
    // The text has to be set first, since the panel is fitted to it.
    Part("action/com_rule/des").SetTitle(text);
    CommonTools::FitPanelToText(Part("action"), Part("action/com_rule"), Part("action/com_rule/des"), leastHeight);
}

}   // namespace game
