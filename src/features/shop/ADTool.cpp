#include "features/shop/ADTool.h"

#include "engine/core/Task.h"
#include "framework/language/Text.h"
#include "net/sdk/ISSDK.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/dialogs/Tips.h"

namespace game::ADTool {
namespace {

class Viewer final : public IIsRewardedVideo {
public:
    explicit Viewer(std::function<void()> onRewarded) : _onRewarded(std::move(onRewarded)) {}
    void OnRewardedVideoAdRewarded(const std::string&, const std::string&, int, bool) override { _onRewarded(); }

private:
    std::function<void()> _onRewarded;
};

engine::Task<> AskAndShow(std::string info, std::function<void()> onRewarded) {
    const ConfirmDialog question{.Title = Text("Notice_tips"), .Desc = std::move(info)};
    const engine::Completion<ConfirmAnswer> asked = ConfirmDialogTool::ShowConfirmDialog(question);
    const ConfirmAnswer answer = co_await asked;
    if (answer.IsConfirmed) ShowRewardedVideo(std::move(onRewarded));
}

}   // namespace

void ShowRewardedVideo(std::function<void()> onRewarded) {
    const auto viewer = std::make_shared<Viewer>(std::move(onRewarded));
    if (!ISSDK::IsRewardedVideoAvailable() || !ISSDK::Ins().ShowRewardedVideo("DefaultRewardedVideo", viewer))
        SimTools::ShowStringTipHud("TIPS_NO_ADS_TO_LOOK");
}

void CheckOrShowAdConfirmDialog(std::string info, std::function<void()> onRewarded) {
    Detach(AskAndShow(std::move(info), std::move(onRewarded)));
}

}   // namespace game::ADTool
