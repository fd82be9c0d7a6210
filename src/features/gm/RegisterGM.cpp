#include "features/gm/RegisterGM.h"

#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "features/gm/GMWindow.h"
#include "framework/ui/UIManager.h"
#include "net/NetHooks.h"
#include "ui_common/dialogs/Tips.h"

namespace game {
namespace {

bool SkipVideo(engine::Callback<void()> reward) {
    if (GMTools::Ins().GMSkipAdState != GMSkipAdState::Open) return false;
    auto* console = GetWindow<GMPresenter>();
    if (!console) {
        engine::Log(engine::LogLevel::Error, "GM未打开，无法打开GM免广告");
        return false;
    }
    console->View().OpenGMSkipAd([reward = std::move(reward)] {
        engine::Log(engine::LogLevel::Log, "GM免广告:播放成功");
        reward();
        SimTools::ShowStringTipHud(Tip{.Content = "GM:ad success"});
    });
    return true;
}

}   // namespace

void RegisterGM() {
    UIManager::Register<GMPresenter>();
    NetHooks::Ins().IsMatchingSelf = [] { return GMTools::Ins().GMMatchSelf; };
    NetHooks::Ins().SkipVideo = SkipVideo;
}

}   // namespace game
