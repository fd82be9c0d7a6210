#include "app/Game.h"

#include "app/Features.h"
#include "app/Launcher.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/Scene.h"
#include "framework/define/CommonConfig.h"
#include "framework/language/Language.h"
#include "framework/settings/BuildSettings.h"

namespace game {

namespace {

void StartGame(Introductions introductions) {
    CommonConfig::Ins().HasIntroductions = introductions == Introductions::Shown;
    SetLanguageFont(GetSystemLanguage());   // the loading screen comes before the player's own choice is known
    engine::AddWorldContent();
    RegisterFeatures();
    engine::Scene::Create("Launcher").Add<Launcher>();
}

}   // namespace

engine::RunOptions GameOptions(Introductions introductions) {
    engine::RunOptions options;
    options.Title = "R7";
    options.ContentFolder = BuildSettings::OfThisBuild().ContentFolder();
    options.Start = [introductions] { StartGame(introductions); };
    return options;
}

}   // namespace game
