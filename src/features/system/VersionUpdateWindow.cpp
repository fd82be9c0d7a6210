/*
 * Shows the demand to update and opens the store page on a tap, without closing itself.
 */
#include "features/system/VersionUpdateWindow.h"

#include "framework/define/CommonConfig.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/SDKUtils.h"

namespace game {

void VersionUpdatePresenter::OnSureClick() { SDKUtils::OpenStorePage(); }

void VersionUpdateView::OnCreated() {
    OnClick("ActMain/btn_sure", &VersionUpdatePresenter::OnSureClick);
    CloseOnClick("ActMain/btn_close");
    // Unless GMOrderEnable is set, the close button and its label are hidden.
    for (const char* part : {"ActMain/btn_close", "ActMain/text_closeTag"})
        Part(part).SetVisible(CommonConfig::Ins().GMOrderEnable);
    Part("ActMain/com_text").SetTitle(Text("VersionUpdate_02", "Google Store"));
}

}   // namespace game
