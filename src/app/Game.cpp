#include "app/Game.h"

#include "app/Features.h"
#include "app/Launcher.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/Scene.h"
#include "framework/define/CommonConfig.h"
#include "framework/language/LastLanguage.h"
#include "framework/log/ZKLiteLog.h"
#include "framework/settings/BuildSettings.h"
#include "framework/settings/GameSettings.h"

namespace game {

namespace {

void StartGame(Introductions introductions, Logging logging) {
    ZKLiteLog::SetIsShowLog(logging == Logging::Full || GameSettings::Ins().IsShowLog);
    CommonConfig::Ins().HasIntroductions = introductions == Introductions::Shown;
    SetLanguageFont(LastLanguage());   // the loading screen comes before the saved game is open
    engine::AddWorldContent();
    RegisterFeatures();
    engine::Scene::Create("Launcher").Add<Launcher>();
}

}   // namespace

engine::RunOptions GameOptions(Introductions introductions, Logging logging) {
    engine::RunOptions options;
    options.Title = "R7";
    options.ContentFolder = BuildSettings::OfThisBuild().ContentFolder();
    options.Start = [=] { StartGame(introductions, logging); };
    return options;
}

}   // namespace game
