#pragma once

#include "framework/ui/Window.h"

#include <vector>

namespace game {

class PlayerInfoView;
struct PlayerIconCfg;

// Shows the player's avatar, frame and name, and the choices for them. A new choice has a red dot until he has seen it.
class PlayerInfoPresenter final : public PresenterOf<PlayerInfoView> {
public:
    enum Page { Avatars, Frames };

    struct Entry {
        const PlayerIconCfg* Icon;
        bool IsLocked, IsNew;
    };

    void OnOpened() override;
    void OnClosed() override;

    void RefreshView();
    void OnItemClick(Page page, int index);
    void OnActiveClick(Page page);   // wears the selected one
    void OnTabClick(Page page);
    engine::Task<> EditName();

private:
    std::vector<Entry> EntriesOf(Page page) const;
    void ClearNew(Page page);

    std::vector<Entry> _entries[2];
    int _selected[2] = {0, 0};
    bool _isClickTab2 = false;   // the frames were looked at since the window opened
};

class PlayerInfoView final : public ViewOf<PlayerInfoPresenter> {
public:
    void SetUIConfig() override { SetConfig("PlayerInfoWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;

    void SetPlayerInfo(const PlayerIconCfg* avatar, const PlayerIconCfg* frame);
    void SetEntries(PlayerInfoPresenter::Page page, const std::vector<PlayerInfoPresenter::Entry>& entries, int worn,
                    int selected);
    // Below the list: how to unlock it, or the button to wear it.
    void SetSelected(const PlayerInfoPresenter::Entry& entry, bool isWorn);
    void SetTabReddot(PlayerInfoPresenter::Page page, bool show);
    PlayerInfoPresenter::Page CurrentPage() const;

private:
    engine::UiComponent* _action = nullptr;
};

}   // namespace game
