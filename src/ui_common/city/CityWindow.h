#pragma once

#include "engine/core/Clock.h"
#include "engine/core/OrderedMap.h"
#include "framework/ui/Window.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/city/ResourcesBar.h"
#include "ui_common/unlock/PlayerSystemUnlock.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class CityView;

// The harbour: the main menu below all other windows. Its side lists show what features have registered, see
// CityEntries.h. Whoever changes what a button shows says so here, if the city is open:
//
//     if (auto* city = GetWindow<CityPresenter>()) city->RefreshSystemRedState("Mail");
class CityPresenter final : public PresenterOf<CityView> {
public:
    void OnCreated() override;
    void OnOpened() override;
    void OnUpdate(float dt) override;

    void RefreshAllBtn();
    void RefreshListBtnShow(ECityListType type);   // which buttons there are
    void RefreshSystemRedState(std::string_view id);
    void SetPlayerInfo();
    void RefreshTrophyView();

    // The middle of a button in units of the UI's root, or where it would be: the end of flights.
    engine::Vector2 GetBtnFlyPos(std::string_view id) const;
    engine::UiObject* GetBtnByName(std::string_view id) const;

private:
    void RefreshTimers();
    void OnExitRequest();

    engine::Ticker _second{1, engine::Ticker::Time::Unscaled};
    bool _isQuitting = false;
};

class CityView final : public ViewOf<CityPresenter> {
public:
    void SetUIConfig() override { SetConfig("CityWin", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;

    void RefreshBtnList(const std::vector<const CityEntry*>& entries, ECityListType type);
    // Nothing happens when the button isn't shown.
    void RefreshBtnTitle(std::string_view id, std::string_view title);
    void RefreshBtnState(std::string_view id, BtnState state);

    void SetPlayerInfoView(std::string_view avatarIcon, std::string_view frameIcon, bool reddot);
    void SetTrophyView(int bigRank, int cupNum);

    engine::Vector2 GetBtnPos(int index, ECityListType type) const;
    const engine::OrderedMap<std::string, engine::Button*>& GetBtnDic() const { return _btnDic; }
    ResourcesBar& ResBar() { return *_resBar; }

private:
    engine::List& ListOf(ECityListType type) const;

    std::optional<ResourcesBar> _resBar;
    engine::OrderedMap<std::string, engine::Button*> _btnDic;   // the buttons that are shown, by entry
};

}   // namespace game
