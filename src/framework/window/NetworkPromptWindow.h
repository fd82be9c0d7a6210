#pragma once

#include "framework/ui/UIManager.h"

#include <functional>

namespace game {

// "Network Error", with one button. Its argument is a std::function<void()> that tries again once it has closed.
class NetworkPromptWinPresenter final : public BasePersenter {
public:
    // Opens it. `co_await` goes on once the player has closed it, to try again.
    static engine::Completion<> Ask();

    void OnOpened(const engine::Args& args) override;
    void OnClosed() override;

    void CloseWin();

private:
    std::function<void()> _callback;
};

class NetworkPromptWinView final : public BaseView {
public:
    void SetUIConfig() override;
    void OnCreated() override;
};

}   // namespace game
