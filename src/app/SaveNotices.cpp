#include "app/SaveNotices.h"

#include "app/LoadingWindow.h"
#include "app/MainScene.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/draw/text/RichText.h"
#include "framework/ZaveDedi.h"
#include "framework/language/LanguageManager.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/dialogs/Tips.h"

#include <fmt/format.h>

namespace game::SaveNotices {
namespace {

using engine::Clock;
using engine::Task;

constexpr double secondsToRead = 10;
constexpr double secondsBetweenReminders = 60;
constexpr float toastSeconds = 4;

Task<> Tell(std::string text) {
    const ConfirmDialog notice{.Title = Text("Notice_tips"), .Desc = std::move(text), .OnlyConfirm = true};
    const engine::Completion<ConfirmAnswer> answer = ConfirmDialogTool::ShowConfirmDialog(notice);
    co_await answer;
}

void Toast(std::string text) { SimTools::ShowStringTipHud(Tip{.Content = std::move(text), .Time = toastSeconds}); }

bool IsInCity() {
    const BaseScene* scene = ZaveDedi::SceneMgr().CurScene();
    return dynamic_cast<const MainScene*>(scene) && scene->IsLoadedFinished() && !GetWindow<LoadingPresenter>();
}

}   // namespace

Task<> TellAlreadyRunning() {
    const std::string text = Text("SAVE_ALREADY_RUNNING");
    fmt::print(stderr, "{}\n", text);
    const Task<> notice = Tell(text);
    const double end = Clock::UnscaledTime() + secondsToRead;
    while (!notice.IsDone() && Clock::UnscaledTime() < end) co_await engine::NextFrame();
}

Task<> AskToFixFolder(std::filesystem::path folder) {
    return Tell(Text("SAVE_CANNOT_OPEN", engine::EscapeMarkup(folder.string())));
}

Task<> AskToRetryServerCopy() { return Tell(Text("SAVE_SERVER_UNREADABLE")); }

Task<> Watch() {
    const LocalDataManager& store = LocalDataManager::Ins();
    bool hasToldDamage = false, hasToldUnreadable = false, hasToldLoss = false, hasToldFailure = false;
    double nextReminder = 0;
    while (true) {
        co_await engine::DelayReal(250);
        if (!IsInCity()) continue;
        if (store.HasLostData() && !std::exchange(hasToldLoss, true)) Detach(Tell(Text("SAVE_LOST")));
        if (store.WasDamaged() && !hasToldLoss && !std::exchange(hasToldDamage, true)) Toast(Text("SAVE_RESTORED"));
        if (!store.UnreadableTables().empty() && !std::exchange(hasToldUnreadable, true))
            Detach(Tell(Text("SAVE_UNREADABLE")));

        if (!store.HasFailedWrite()) {
            if (std::exchange(hasToldFailure, false)) Toast(Text("SAVE_WORKS_AGAIN"));
        } else if (!hasToldFailure || Clock::UnscaledTime() >= nextReminder) {
            nextReminder = Clock::UnscaledTime() + secondsBetweenReminders;
            if (std::exchange(hasToldFailure, true))
                Toast(Text("SAVE_STILL_FAILING"));
            else
                Detach(Tell(Text("SAVE_CANNOT_WRITE")));
        }
    }
}

}   // namespace game::SaveNotices
