#pragma once

#include "data/player/SettingManager.h"
#include "framework/ui/Window.h"
#include "ui_common/rewards/RewardShow.h"

#include <string>

namespace game {

class SettingsView;

// The game's two web pages. Visiting each is rewarded once a day.
enum class SharePage { Social, Community };

// Returns the link of a page, from Global.csv.
std::string LinkOf(SharePage page);

// Updates the red dots of the settings window and of its button in the city.
void RefreshSettingsRedDots();

// The sound switches, the share panel, and the buttons for the language, gift code, feedback and news windows.
class SettingsPresenter final : public PresenterOf<SettingsView> {
public:
    void OnOpened() override { RefreshView(); }

    void RefreshView();
    void OnBgmClick();
    void OnEftClick();
    void OnShareClick(SharePage page);
    void OnShareRewardClick(SharePage page);
    void OnAccountClick();
};

class SettingsView final : public ViewOf<SettingsPresenter> {
public:
    void SetUIConfig() override { SetConfig("SettingsWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetSwitches(bool isAudioOn, bool isMusicOn);
    void SetRedDot(std::string_view button, bool isRed);
    void SetShareView(SharePage page, SettingManager::ShareState state, RewardShow reward);

private:
    void OpenSharePanel();

    engine::UiComponent* _panel = nullptr;
};

}   // namespace game
