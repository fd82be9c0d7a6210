#include "ui_common/dialogs/CommonRulesWindow.h"

#include "engine/core/Wait.h"
#include "engine/ui/Button.h"
#include "engine/ui/Transition.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

namespace game {

void CommonRulesPresenter::OnOpened(const engine::Args& args) {
    if (args.empty()) return;
    auto& view = View<CommonRulesView>();
    if (args.size() > 1) view.SetTopTitle(args[0].Get<std::string>().value_or(""));
    view.SetText(args[args.size() > 1 ? 1 : 0].Get<std::string>().value_or(""));
}

void CommonRulesView::OnCreated() {
    for (const char* button : {"action/btn_close", "action/btn_sure"})
        Content()->Get<engine::Button>(button).SetClick([] { ZaveDedi::UIMgr().HideWindow<CommonRulesPresenter>(); });
}

}   // namespace game
