/*
 * Lets the player look through avatars and frames, put one on and change his name. The presenter
 * rebuilds the entries of both pages from the tables and the player's data on every refresh and
 * hands them to the view, which draws them and sends clicks back. Each action changes the data
 * first and then calls RefreshView, so the view never has to be patched in part. Marks for new
 * entries are removed on a click on the entry, on leaving its tab, or on closing the window.
 */
#include "ui_common/profile/PlayerInfoWindow.h"

#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/collection/StableSort.h"
#include "engine/core/task/Wait.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tables/PlayerIconCfg.h"
#include "ui_common/city/CityWindow.h"

#include <algorithm>
#include <utility>

namespace game {

namespace {

using Page = PlayerInfoPresenter::Page;
constexpr Page pages[] = {PlayerInfoPresenter::Avatars, PlayerInfoPresenter::Frames};

// Returns the player's own property, so assigning to the result changes what he wears.
Property<int>& WornOn(Page page) {
    PlayerDB& player = GetData<PlayerDB>();
    return page == PlayerInfoPresenter::Avatars ? player.AvatarID : player.AvatarFrameID;
}

}   // namespace

void PlayerInfoPresenter::OnOpened() {
    // Each opening counts visits to the frames tab afresh; OnClosed relies on this.
    _isClickTab2 = false;
    RefreshView();
}

void PlayerInfoPresenter::OnClosed() {
    ClearNew(Avatars);
    // New frames keep their mark if the player never went to their tab, while the avatars count as
    // seen in any case.
    if (_isClickTab2) ClearNew(Frames);
    if (auto* city = GetWindow<CityPresenter>()) city->SetPlayerInfo();
}

std::vector<PlayerInfoPresenter::Entry> PlayerInfoPresenter::EntriesOf(Page page) const {
    const PlayerManager& player = PlayerManager::Ins();
    const PlayerIconType type = page == Avatars ? PlayerIconType::Avatar : PlayerIconType::Frame;
    std::vector<Entry> entries;
    for (const PlayerIconCfg& icon : AllRows<PlayerIconCfg>()) {
        if (icon.Type != int(type)) continue;
        entries.push_back({&icon, !player.IsUnlockAvatar(icon.ID), player.IsNewUnlockAvatar(icon.ID)});
    }
    // False sorts before true, so unlocked entries lead and Order decides within each group. An
    // unlocked 5, a locked 1 and an unlocked 2 come out as 2, 5 and the locked 1. Equal ones keep
    // the table's order.
    engine::StableSortBy(entries, [](const Entry& entry) { return std::pair(entry.IsLocked, entry.Icon->Order); });
    return entries;
}

void PlayerInfoPresenter::RefreshView() {
    PlayerManager& player = PlayerManager::Ins();
    auto& view = View();
    // Reading them also assigns a new player his first ones.
    const PlayerIconCfg* worn[] = {player.GetPlayerAvatar(), player.GetPlayerAvatarFrame()};
    // The array is indexed by Page, so the avatar has to stand where Avatars points and the frame
    // where Frames does.
    view.SetPlayerInfo(worn[Avatars], worn[Frames]);
    for (const Page page : pages) {
        _entries[page] = EntriesOf(page);
        // Either lookup may give null; 0 then stands for nothing worn.
        const int wornId = worn[page] ? worn[page]->ID : 0;
        view.SetEntries(page, _entries[page], wornId, _selected[page]);
        view.SetTabReddot(page, std::ranges::any_of(_entries[page], &Entry::IsNew));
        // The selection is a plain index that outlives the list it was made for, so it is checked
        // against the new one. A negative index would become a huge size_t and fail the same test.
        const auto place = size_t(_selected[page]);
        // Both pages share one detail area, so only the page in view may fill it.
        if (page == view.CurrentPage() && place < _entries[page].size())
            view.SetSelected(_entries[page][place], _entries[page][place].Icon->ID == wornId);
    }
}

void PlayerInfoPresenter::OnItemClick(Page page, int index) {
    _selected[page] = index;
    // This reference points into _entries, which RefreshView replaces, so it must not be used
    // after that call.
    const Entry& entry = _entries[page][size_t(index)];
    if (entry.IsNew) PlayerManager::Ins().RemoveNewUnlockAvatar(entry.Icon->ID);
    RefreshView();
}

void PlayerInfoPresenter::OnActiveClick(Page page) {
    const Entry& entry = _entries[page][size_t(_selected[page])];
    // A locked entry can be selected to read how to get it, but not worn.
    if (entry.IsLocked) return;
    WornOn(page) = entry.Icon->ID;
    RefreshView();
}

void PlayerInfoPresenter::OnTabClick(Page page) {
    // Going to one tab clears the marks of the other, as the player has just left it. A click on
    // the avatars tab before the frames were ever visited clears nothing.
    if (page == Frames) {
        _isClickTab2 = true;
        ClearNew(Avatars);
    } else if (_isClickTab2) {
        ClearNew(Frames);
    }
    RefreshView();
}

engine::Task<> PlayerInfoPresenter::EditName() {
    const engine::Completion<> closed = ZaveDedi::UIMgr().ShowWindowAsyncWithName("ChangeName");
    // The name is read again only after the other window has closed, so the refresh shows the new
    // one.
    co_await closed;
    RefreshView();
}

void PlayerInfoPresenter::ClearNew(Page page) {
    // Goes by the entries of the last refresh. They still say IsNew afterwards, until RefreshView
    // builds them again.
    for (const Entry& entry : _entries[page])
        if (entry.IsNew) PlayerManager::Ins().RemoveNewUnlockAvatar(entry.Icon->ID);
}

void PlayerInfoView::OnCreated() {
    _action = &Part<engine::UiComponent>("action");
    CloseOnClick("action/btn_close");
    OnClick("action/btn_active", [this] { Presenter().OnActiveClick(CurrentPage()); });
    OnClick("action/loader_edit", [this] { Spawn(_openLife, Presenter().EditName()); });
    _action->Get("tab1").AddClick([this] { Presenter().OnTabClick(PlayerInfoPresenter::Avatars); });
    _action->Get("tab2").AddClick([this] { Presenter().OnTabClick(PlayerInfoPresenter::Frames); });
}

// The controller's index is used directly as a Page, so its pages must be in the same order as the
// enum.
Page PlayerInfoView::CurrentPage() const { return Page(_action->GetController("tab").Index()); }

void PlayerInfoView::SetPlayerInfo(const PlayerIconCfg* avatar, const PlayerIconCfg* frame) {
    auto& picture = _action->Get<engine::UiComponent>("avatar");
    // With null the picture keeps the icon it had.
    if (avatar) picture.Get("avatar").SetIcon(PathDF::Common + avatar->Icon);
    if (frame) picture.Get("frame").SetIcon(PathDF::Common + frame->Icon);
    _action->Get("text_name").SetTitle(PlayerManager::Ins().GetPlayerName());
    _action->Get("text_uid").SetTitle("UID: " + ZaveDedi::UID());
}

void PlayerInfoView::SetEntries(Page page, const std::vector<PlayerInfoPresenter::Entry>& entries, int worn,
                                int selected) {
    auto& list = _action->Get<engine::List>(page == PlayerInfoPresenter::Avatars ? "list_avatar" : "list_avatar_frame");
    // Capturing by value copies the whole vector, although the parameter is a reference. The rows
    // can therefore be drawn later, even after the presenter has replaced its own entries.
    list.SetRow([=, this](int index, engine::UiObject& object) {
        auto& cell = dynamic_cast<engine::UiComponent&>(object);
        const PlayerInfoPresenter::Entry& entry = entries[size_t(index)];
        const bool isAvatar = page == PlayerInfoPresenter::Avatars;
        cell.Get(isAvatar ? "avatar/avatar" : "avatar/frame").SetIcon(PathDF::Common + entry.Icon->Icon);
        // Cells of both lists have the same parts, so a frame's cell hides the avatar picture.
        cell.Get("avatar/avatar").SetVisible(isAvatar);
        cell.GetController("active").SetIndex(entry.Icon->ID == worn);
        cell.GetController("locked").SetIndex(entry.IsLocked);
        cell.GetController("selected").SetIndex(index == selected);
        cell.GetController("reddot").SetIndex(entry.IsNew);
        OnClick(cell, &PlayerInfoPresenter::OnItemClick, page, index);
    });
    // The row function must be in place before the count, since it carries the new entries that
    // the rows show.
    list.SetCount(int(entries.size()));
}

void PlayerInfoView::SetSelected(const PlayerInfoPresenter::Entry& entry, bool isWorn) {
    // WayParameter is a hero's ID just for this way of unlocking; for the others no hero is looked
    // up and the hint gets an empty name.
    const HeroCfg* hero =
        entry.Icon->LockWay == int(AvatarUnlockType::HeroGet) ? FindRow<HeroCfg>(entry.Icon->WayParameter) : nullptr;
    const std::string_view hint = entry.Icon->LockText;
    engine::UiObject& unlock = _action->Get("text_unlock");
    unlock.SetVisible(!hint.empty());
    if (!hint.empty()) unlock.SetTitle(Text(hint, hero ? Text(hero->HeroName) : ""));
    // The button is offered for an entry that is unlocked and not yet worn, which matches the test
    // in OnActiveClick.
    _action->GetController("show_button").SetIndex(!entry.IsLocked && !isWorn);
    _action->Get("text_active_state").SetTitle(Text(entry.IsLocked ? "Common_Unlock" : "Commom_Using"));
}

void PlayerInfoView::SetTabReddot(Page page, bool show) {
    // The bool is the page number: 1 shows the dot, 0 hides it.
    _action->GetController(page == PlayerInfoPresenter::Avatars ? "tab1_reddot" : "tab2_reddot").SetIndex(show);
}

}   // namespace game
