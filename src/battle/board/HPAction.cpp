/*
 * Shows how many hearts are left and, on request, a note that hides itself after 1.5 seconds.
 */
#include "battle/board/HPAction.h"

#include "engine/core/task/Wait.h"
#include "framework/language/Text.h"

namespace game::battle {

void HPAction::SetHp(int current, int max, bool showNote) {
    for (int index = 0; index < int(hpSprites.size()); ++index) {
        engine::SpriteRenderer& heart = *hpSprites[size_t(index)];
        // Hearts are lost from the front of the list: with 3 of 5 left, indexes 0 and 1 are lost.
        const bool isLost = index < max - current;
        heart.Object().SetShown(index < max);
        heart.SetEnabled(!isLost);
        if (engine::Node* lost = heart.Object().ChildAt(0)) lost->SetShown(isLost);
    }
    if (showNote && GOMiss) Spawn(*this, ShowNote());
}

engine::Task<> HPAction::ShowNote() {
    if (Text) Text->Text = game::Text("R7_Battle_Failure");
    GOMiss->SetShown(true);
    co_await engine::Delay(1500);
    // Checked again because the node may be gone after the wait.
    if (GOMiss) GOMiss->SetShown(false);
}

}   // namespace game::battle
