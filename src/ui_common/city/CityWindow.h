#pragma once

#include "engine/core/Clock.h"
#include "engine/core/collection/OrderedMap.h"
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

// The harbour: the main menu below all other windows. It shows the entries that features have registered, and they
// refresh them through the registry, see CityEntries.h.
class CityPresenter final : public PresenterOf<CityView> {
public:
    void OnCreated() override;
    void OnOpened() override;
    void OnUpdate(float dt) override;

    void RefreshAllBtn();
    void RefreshListBtnShow(ECityListType type);   // which buttons there are
    void RefreshEntry(std::string_view id);
    void RefreshSystemRedState(std::string_view id);
    void SetPlayerInfo();
    void RefreshTrophyView();

    // The middle of a button in units of the UI's root, or where it would be: the end of flights.
    engine::Vector2 GetBtnFlyPos(std::string_view id) const;
    engine::UiObject* GetBtnByName(std::string_view id) const;

private:
    void RefreshTimers();
    void ExpireEntries();
    void OnExitRequest();

    engine::Ticker _second{1, engine::Ticker::Time::Unscaled};
    engine::OrderedSet<std::string> _counting;   // entries whose countdown was running at the last tick
    bool _isQuitting = false;
};

class CityView final : public ViewOf<CityPresenter> {
public:
    void SetUIConfig() override { SetConfig("CityWin", UILayer::BaseWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float dt) override;

    void RefreshBtnList(const std::vector<const CityEntry*>& entries, ECityListType type);
    // Nothing happens when the button isn't shown.
    void RefreshBtnTime(std::string_view id, std::string_view time);
    void RefreshBtnProgress(std::string_view id, const CityProgress& progress);
    void RefreshBtnState(std::string_view id, BtnState state);

    void SetPlayerInfoView(std::string_view avatarIcon, std::string_view frameIcon, bool reddot);
    void SetTrophyView(int bigRank, int cupNum);

    engine::Vector2 GetBtnPos(int index, ECityListType type) const;
    const engine::OrderedMap<std::string, engine::Button*>& GetBtnDic() const { return _btnDic; }
    ResourcesBar& ResBar() { return *_resBar; }

    // Nothing in the game calls these yet.
    void RefreshArenaBtn(BtnState status);
    // Sends a ball of light across the screen in one second, and blocks taps meanwhile. Points of the UI's root.
    engine::Task<> EffectFlyToBtn(engine::Vector2 startP, engine::Vector2 endP);

private:
    void FillButton(engine::Button& button, const CityEntry& entry);
    engine::UiObject& PlaceOf(ECityListType type) const;
    int CountOf(ECityListType type) const;
    engine::Vector2 SpotOf(int index, int count, bool isRight, float& scale) const;
    void PlaceSide(bool isRight);

    float _fittedHeight = 0;
    std::optional<ResourcesBar> _resBar;
    engine::OrderedMap<ECityListType, std::vector<std::string>> _shownIds;
    engine::OrderedMap<std::string, engine::Button*> _btnDic;   // the buttons that are shown, by entry
};

}   // namespace game
