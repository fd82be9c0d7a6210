#include "ui_common/dialogs/ConfirmDialogWindow.h"

#include "engine/core/Loop.h"
#include "engine/core/PerRun.h"
#include "engine/core/Wait.h"
#include "engine/ui/Transition.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"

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
    const std::function<void(bool, bool)> answer = [](bool isConfirmed, bool isTicked) {
        engine::Completion<ConfirmAnswer> answered = waiting->front().Answer;
        waiting->pop_front();
        engine::Defer(ShowFirst);
        answered.Resolve(ConfirmAnswer{isConfirmed, isTicked});
    };
    ZaveDedi::UIMgr().ShowWindow<ConfirmDialogPresenter>({waiting->front().Dialog, answer});
}

}   // namespace

engine::Completion<ConfirmAnswer> ShowConfirmDialog(ConfirmDialog dialog) {
    engine::Completion<ConfirmAnswer> answer;
    waiting->push_back({std::move(dialog), answer});
    if (waiting->size() == 1) ShowFirst();
    return answer;
}

}   // namespace ConfirmDialogTool

void ConfirmDialogPresenter::OnOpened(const engine::Args& args) {
    _callback = args.size() > 1 ? args[1].Get<std::function<void(bool, bool)>>() : nullptr;
    _result = _isSelectCheckBox = false;
    View<ConfirmDialogView>().SetView(args.at(0).Get<ConfirmDialog>().value());
}

void ConfirmDialogPresenter::OnClosed() {
    if (const auto callback = std::exchange(_callback, {})) callback(_result, _isSelectCheckBox);
}

void ConfirmDialogPresenter::OnConfirmBtnClick(bool isSelectCheckBox) {
    _result = true;
    _isSelectCheckBox = isSelectCheckBox;
    ZaveDedi::UIMgr().HideWindow<ConfirmDialogPresenter>();
}

void ConfirmDialogPresenter::OnCloseBtnClick() {
    _result = _isSelectCheckBox = false;
    ZaveDedi::UIMgr().HideWindow<ConfirmDialogPresenter>();
}

void ConfirmDialogView::OnCreated() {
    _confirm = &Content()->Get<engine::UiComponent>("confirm");
    auto& box = _confirm->Get<engine::Button>("Checkbox/checkbox");
    _tick = &box.GetController("status");
    box.SetClick([this] { _tick->SetIndex(1 - _tick->Index()); });
    _confirm->Get<engine::Button>("btn_confirm").SetClick([this] {
        Presenter<ConfirmDialogPresenter>().OnConfirmBtnClick(_tick->Index() == 1);
    });
    for (const char* no : {"btn_cancle", "btn_close"})
        _confirm->Get<engine::Button>(no).SetClick([this] { Presenter<ConfirmDialogPresenter>().OnCloseBtnClick(); });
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
