#include "net/sdk/KitTestSuiteWindow.h"

#include "net/sdk/ISSDK.h"

namespace game {

// The buttons and the controller's pages are in the order of ISSDK::Mood.
void KitTestSuiteView::OnCreated() {
    CloseOnClick("action/btn_close");
    engine::Controller& chosen = Part<engine::UiComponent>("action").GetController("mood");
    chosen.SetIndex(int(ISSDK::Behaviour()));
    for (int mood = 0; const char* button : {"btn_play", "btn_reward", "btn_skip", "btn_fail", "btn_none"}) {
        OnClick(std::string("action/") + button, [mood] { ISSDK::Behaviour() = ISSDK::Mood(mood); });
        ++mood;
    }
}

}   // namespace game
