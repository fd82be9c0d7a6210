/*
 * Centres the bubble above a point, moves it back inside the screen where needed, and then watches
 * for a press outside it.
 */
#include "ui_common/dialogs/PopUpWindow.h"

#include "engine/input/Input.h"
#include "engine/ui/UiRoot.h"
#include "framework/ui/WindowKit.h"

#include <algorithm>

namespace game {

void PopUpPresenter::Open(engine::Vector2 point, const std::string& text) { View().RefreshView(point, text); }

void PopUpView::OnCreated() {
    _bubble = &Part<engine::UiComponent>("com_pop");
    _bubble->SetVisible(false);
    CloseOnClick("btn_mask");
}

void PopUpView::RefreshView(engine::Vector2 point, std::string_view text) {
    constexpr float margin = 10;   // on the right and below
    const engine::UiRoot& root = engine::UiRoot::Get();
    const float width = _bubble->Width(), height = _bubble->Height();
    _bubble->Get("title_desc").SetTitle(text);
    // With a root 1080 wide and a bubble of 200, a point at x 1000 would give 900, and the right
    // margin makes it 870. The outer max wins if the bubble is larger than the screen.
    _bubble->SetPosition(std::max(0.0f, std::min(point.x - width / 2, root.Width() - margin - width)),
                         std::max(0.0f, std::min(point.y - height, root.Height() - margin - height)));
    // The arrow points at the tapped spot, even if the bubble had to move.
    auto& arrow = _bubble->Get("n14");
    // Needs the bubble's final position: in that example the spot is 130 from its left edge.
    arrow.SetX(_bubble->FromRoot(point).x - arrow.Width() / 2);
    _bubble->SetVisible(true);
}

void PopUpView::OnUpdate(float) {
    if (!_bubble->IsVisible() || !engine::Input::PointerWentDown()) return;
    const engine::UiObject* target = engine::UiRoot::Get().TouchTarget();
    if (!target || !target->IsInside(*_bubble)) Close();
}

}   // namespace game
