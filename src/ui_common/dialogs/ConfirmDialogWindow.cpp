/*
 * Shows questions one at a time from a queue whose first entry is the one on screen. The confirm
 * button stores its result and closes the window, the other buttons just close it. OnClosed then
 * hands the result to the callback, which removes the question, arranges for the next and resolves
 * the caller's answer.
 */
#include "ui_common/dialogs/ConfirmDialogWindow.h"

#include "engine/core/Callback.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Wait.h"
#include "framework/ui/WindowKit.h"

#include <deque>

namespace game {

namespace ConfirmDialogTool {
namespace {

struct Question {
    ConfirmDialog Dialog;
    engine::Completion<ConfirmAnswer> Answer;
};
engine::PerRun<std::deque<Question>> waiting;   // the first one is shown

void ShowFirst() {
    if (waiting->empty()) return;
    const engine::Callback<void(bool, bool)> answer = [](bool isConfirmed, bool isTicked) {
        // Copied out before pop_front destroys the question; the copy resolves the same answer
        // that the caller holds.
        engine::Completion<ConfirmAnswer> answered = waiting->front().Answer;
        waiting->pop_front();
        // Put off, so that the next question doesn't open while this window is still in OnClosed.
        engine::Defer(ShowFirst);
        answered.Resolve(ConfirmAnswer{isConfirmed, isTicked});
    };
    ShowWindow<ConfirmDialogPresenter>(waiting->front().Dialog, answer);
}

}   // namespace

engine::Completion<ConfirmAnswer> ShowConfirmDialog(ConfirmDialog dialog) {
    engine::Completion<ConfirmAnswer> answer;
    waiting->push_back({std::move(dialog), answer});
    // A second question makes the size 2 and just waits; ShowFirst comes to it once the first is
    // answered.
    if (waiting->size() == 1) ShowFirst();
    return answer;
}

}   // namespace ConfirmDialogTool

void ConfirmDialogPresenter::Open(const ConfirmDialog& dialog, engine::Callback<void(bool, bool)> callback) {
    _callback = std::move(callback);
    _result = _isSelectCheckBox = false;
    View().SetView(dialog);
}

void ConfirmDialogPresenter::OnClosed() {
    // The field is emptied before the call, so one Open gives at most one answer.
    if (const auto callback = std::exchange(_callback, {})) callback(_result, _isSelectCheckBox);
}

void ConfirmDialogPresenter::OnConfirmBtnClick(bool isSelectCheckBox) {
    // Both must be stored before Close, as OnClosed reads them. A tick is reported only with a
    // confirm: after a cancel it is false.
    _result = true;
    _isSelectCheckBox = isSelectCheckBox;
    Close();
}

void ConfirmDialogView::OnCreated() {
    _confirm = &Part<engine::UiComponent>("confirm");
    auto& box = _confirm->Get<engine::Button>("Checkbox/checkbox");
    _tick = &box.GetController("status");
    OnClick(box, [this] { _tick->SetIndex(1 - _tick->Index()); });
    OnClick("confirm/btn_confirm", [this] { Presenter().OnConfirmBtnClick(_tick->Index() == 1); });
    CloseOnClick("confirm/btn_cancle");
    CloseOnClick("confirm/btn_close");
}

void ConfirmDialogView::SetView(const ConfirmDialog& dialog) {
    _confirm->Get("title_top").SetTitle(dialog.Title);
    _confirm->Get("title_content").SetTitle(dialog.Desc);
    _confirm->Get("Checkbox").SetTitle(dialog.CheckBoxTitle);
    _confirm->GetController("only_confirm").SetIndex(dialog.OnlyConfirm);
    _confirm->GetController("show_checkbox").SetIndex(dialog.IsShowCheckBox);
    _tick->SetIndex(dialog.IsSelectCheckbox);
}

}   // namespace game
