#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <string>

namespace game {

class ConfirmDialogView;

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

class ConfirmDialogPresenter final : public PresenterOf<ConfirmDialogView> {
public:
    void Open(const ConfirmDialog& dialog, engine::Callback<void(bool isConfirmed, bool isTicked)> callback);
    void OnClosed() override;
    void OnConfirmBtnClick(bool isSelectCheckBox);

private:
    engine::Callback<void(bool, bool)> _callback;
    bool _result = false, _isSelectCheckBox = false;
};

class ConfirmDialogView final : public ViewOf<ConfirmDialogPresenter> {
public:
    void SetUIConfig() override { SetConfig("ConfirmDialogWin", UILayer::LoadingWin, CacheTime::Once); }
    void OnCreated() override;
    void SetView(const ConfirmDialog& dialog);

private:
    engine::UiComponent* _confirm = nullptr;
    engine::Controller* _tick = nullptr;
};

}   // namespace game
