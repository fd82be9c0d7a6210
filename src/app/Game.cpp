#include "app/Game.h"

#include "app/EveningSea.h"
#include "framework/settings/BuildSettings.h"

namespace game {

engine::RunOptions GameOptions() {
    engine::RunOptions options;
    options.Title = "R7";
    options.ContentFolder = BuildSettings::OfThisBuild().ContentFolder();
    options.Start = ShowEveningSea;
    return options;
}

}   // namespace game
