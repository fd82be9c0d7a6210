#include "app/Game.h"

#include "app/Features.h"
#include "app/Launcher.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/Scene.h"
#include "framework/language/Language.h"
#include "framework/settings/BuildSettings.h"

namespace game {

namespace {

void StartGame() {
    SetLanguageFont(GetSystemLanguage());   // the loading screen comes before the player's own choice is known
    engine::AddWorldContent();
    RegisterFeatures();
    engine::Scene::Create("Launcher").Add<Launcher>();
}

}   // namespace

engine::RunOptions GameOptions() {
    engine::RunOptions options;
    options.Title = "R7";
    options.ContentFolder = BuildSettings::OfThisBuild().ContentFolder();
    options.Start = StartGame;
    return options;
}

}   // namespace game
