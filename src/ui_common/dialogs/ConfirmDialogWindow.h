#pragma once

#include "engine/ui/Button.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/BaseView.h"

#include <functional>
#include <string>

namespace game {

// A question with a confirm button, and a cancel button and a box to tick if the caller wants them. Texts are shown as
// they are given.
struct ConfirmDialog {
    std::string Title = {}, Desc = {};
    bool OnlyConfirm = false;
    bool IsShowCheckBox = false, IsSelectCheckbox = false;
    std::string CheckBoxTitle = {};
};

struct ConfirmAnswer {
    bool IsConfirmed = false, IsTicked = false;
};

namespace ConfirmDialogTool {
// Questions wait for one another. One that is closed by something else than its buttons is answered with no.
engine::Completion<ConfirmAnswer> ShowConfirmDialog(ConfirmDialog dialog);
}   // namespace ConfirmDialogTool

// Arguments: ConfirmDialog, and std::function<void(bool isConfirmed, bool isTicked)> or none.
class ConfirmDialogPresenter final : public BasePersenter {
public:
    void OnOpened(const engine::Args& args) override;
    void OnClosed() override;
    void OnConfirmBtnClick(bool isSelectCheckBox);
    void OnCloseBtnClick();

private:
    std::function<void(bool, bool)> _callback;
    bool _result = false, _isSelectCheckBox = false;
};

class ConfirmDialogView final : public BaseView {
public:
    void SetUIConfig() override { SetConfig("ConfirmDialogWin", UILayer::LoadingWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(const ConfirmDialog& dialog);

private:
    engine::UiComponent* _confirm = nullptr;
    engine::Controller* _tick = nullptr;
};

}   // namespace game
