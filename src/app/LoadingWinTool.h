#pragma once

#include "engine/core/task/Task.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/UiPanel.h"

namespace game {

// Moves the bar of the loading screen, which the player sees from the first frame until the city is ready: at first as
// a panel, and as a window once there are windows. When the bar is full, the game begins.
class LoadingWinTool {
public:
    // Shows the panel and starts the bar.
    static void SetPanel(engine::UiPanel& panel);
    // Replaces it with the window.
    static void ChangeView();

    // Sets the bar's target in percent. The bar first jumps to the previous target.
    static void SetProgress(int target);

    // For both faces: shows the present state in the parts "bar" and "text_version".
    static void Fill(engine::UiComponent& face);

private:
    static engine::Task<> SetTimer();
    static engine::Task<> EndLoading();
    static engine::Task<> CheckAnnouncement();
};

}   // namespace game
