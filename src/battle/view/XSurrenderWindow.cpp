#include "battle/view/XSurrenderWindow.h"

#include "battle/core/BaseBattle.h"

namespace game::battle {

// The battle goes on behind the question, and may end without an answer.
void XSurrenderPresenter::OnUpdate(float) {
    if (CurrentBattle() && CurrentBattle()->IsFinished()) Close();
}

void XSurrenderPresenter::Confirm() {
    if (_onConfirm) _onConfirm();
    Close();
}

void XSurrenderView::OnCreated() {
    OnClick("Action/btn_surrender", &XSurrenderPresenter::Confirm);
    CloseOnClick("Action/btn_cancel");
}

}   // namespace game::battle
