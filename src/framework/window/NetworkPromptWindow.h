#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/UIManager.h"

namespace game {

class NetworkPromptWinView;

// "Network Error", with one button. It calls `retry` once it has closed.
class NetworkPromptWinPresenter final : public PresenterOf<NetworkPromptWinView> {
public:
    // Opens it. `co_await` resumes once the player has closed it to try again.
    static engine::Completion<> Ask();

    void Open(engine::Callback<void()> retry) { _callback = std::move(retry); }
    void OnClosed() override;

private:
    engine::Callback<void()> _callback;
};

class NetworkPromptWinView final : public ViewOf<NetworkPromptWinPresenter> {
public:
    void SetUIConfig() override;
    void OnCreated() override;
};

}   // namespace game
