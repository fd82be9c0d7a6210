#include "ui_common/dialogs/CommonRulesWindow.h"

#include "engine/core/Wait.h"
#include "framework/ui/WindowKit.h"

namespace game {

void CommonRulesPresenter::Open(const std::string& titleOrText, const std::optional<std::string>& text) {
    if (text) View().SetTopTitle(titleOrText);
    View().SetText(text.value_or(titleOrText));
}

void CommonRulesView::OnCreated() {
    CloseOnClick("action/btn_close");
    CloseOnClick("action/btn_sure");
}

}   // namespace game
