#pragma once

#include "framework/ui/Window.h"

#include <string>

namespace game {

class GiftCodeView;

// Redeems a gift code at the server, and links to the community page where codes are published.
class GiftCodePresenter final : public PresenterOf<GiftCodeView> {
public:
    void OnOpened() override { RefreshDiscardBtn(); }

    void OnSubmitClick(const std::string& code);
    void OnDiscardClick();

private:
    void RefreshDiscardBtn();
};

class GiftCodeView final : public ViewOf<GiftCodePresenter> {
public:
    void SetUIConfig() override { SetConfig("GiftCodeWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnOpened() override;

    void SetDiscardRed(bool isRed);
};

}   // namespace game
