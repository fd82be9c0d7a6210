#include "features/hero/screen/HeroListPanel.h"

#include "features/hero/screen/HeroLineUpPanel.h"
#include "framework/ui/WindowKit.h"

#include <algorithm>
#include <tuple>

namespace game {

using engine::UiComponent;
using engine::UiObject;

namespace {

UiComponent& CardOf(UiObject& item) { return static_cast<UiComponent&>(item).Get<UiComponent>("label"); }

std::string RaceIcon(ERaceType race) {
    return PathDF::Common + ("HeroRace_Icon" + (race == ERaceType::All ? "_All" : std::to_string(int(race))));
}

}   // namespace

HeroListPanel::HeroListPanel(UiComponent& label, TapHandler onTap)
    : _label(label), _list(label.Get<engine::List>("list")) {
    _list.SetRow([this, onTap = std::move(onTap)](int index, UiObject& item) {
        const HeroItemShow& show = _shown[size_t(index)];
        UiComponent& card = CardOf(item);
        HeroTool::SetHeroLabelV2(card, show, [onTap, show, &card] { onTap(show, card); });
    });
    _label.Get("btn_order").SetClick([this] {
        _settings.OrderType = EOrderType(1 - int(_settings.OrderType));
        Refresh();
    });
    _label.Get("btn_sort").SetClick([this] {
        _settings.SortType = ESortType(1 - int(_settings.SortType));
        Refresh();
    });
}

void HeroListPanel::Show(CampCards cards, bool showRace) {
    if (cards.Camp != _cards.Camp) _settings.RaceType = ERaceType::All;   // the other camp has other races
    _cards = std::move(cards);
    _showsRace = showRace && _cards.Camp != EFilterType::Captain;
    _label.SetTitle(HeroTool::GetCampName(_cards.Camp));
    _label.Get("text_num").SetTitle(Text("R7_Hero_Tip19", _cards.HasCount, _cards.AllCount));
    _label.GetController("camp").SetIndex(int(_cards.Camp) - 1);
    Refresh();
}

void HeroListPanel::FitToCards() {
    constexpr float bottomMargin = 24;
    _list.FitToRows();
    _label.SetHeight(_list.Y() + _list.Height() + bottomMargin);
}

const HeroItemShow* HeroListPanel::FindShow(int heroId) const {
    const auto found = std::ranges::find(_shown, heroId, &HeroItemShow::Id);
    return found == _shown.end() ? nullptr : &*found;
}

UiComponent* HeroListPanel::FindCard(int heroId) const {
    const HeroItemShow* show = FindShow(heroId);
    return show ? &CardOf(*_list.ItemAt(int(show - _shown.data()))) : nullptr;
}

void HeroListPanel::ListSort(std::vector<HeroItemShow>& list, ESortType sortType, EOrderType orderType) {
    const auto rank = [sortType](const HeroItemShow& card) {
        return sortType == ESortType::Quality ? std::tuple(card.Quality, card.Level, card.Rarity, card.Id)
                                              : std::tuple(card.Level, card.Quality, card.Rarity, card.Id);
    };
    std::ranges::stable_sort(list, [&](const HeroItemShow& a, const HeroItemShow& b) {
        if (a.Uid.empty() != b.Uid.empty()) return b.Uid.empty();
        return orderType == EOrderType::Ascending ? rank(a) > rank(b) : rank(a) < rank(b);
    });
}

std::vector<ERaceType> HeroListPanel::GetRaceTypeList(EFilterType camp) {
    using enum ERaceType;
    if (camp == EFilterType::Pirate) return {All, Bird, Livestock, WildBeasts};
    if (camp == EFilterType::SeaMonster) return {All, Fish, Software, Shell};
    return {All};
}

void HeroListPanel::Refresh() {
    _shown = _cards.Cards;
    ListSort(_shown, _settings.SortType, _settings.OrderType);
    if (_showsRace && _settings.RaceType != ERaceType::All)
        std::erase_if(_shown, [this](const HeroItemShow& card) { return card.RaceType != int(_settings.RaceType); });
    _list.SetCount(int(_shown.size()));
    _label.GetController("empty").SetIndex(_shown.empty());
    _label.Get<UiComponent>("btn_order").GetController("order").SetIndex(int(_settings.OrderType));
    _label.Get("btn_sort").SetTitle(_settings.SortType == ESortType::Level ? Text("Hero_05") : Text("Hero_04"));
    if (auto* bar = _label.Child<engine::List>("list_race")) RefreshRaceBar(*bar);
}

void HeroListPanel::RefreshRaceBar(engine::List& bar) {
    bar.SetVisible(_showsRace);
    const std::vector<ERaceType> races = GetRaceTypeList(_cards.Camp);
    bar.SetRow([this, races](int index, UiObject& button) {
        const ERaceType race = races[size_t(index)];
        button.SetIcon(RaceIcon(race));
        static_cast<UiComponent&>(button).GetController("isSelect").SetIndex(race == _settings.RaceType);
        button.SetClick([this, race] {
            _settings.RaceType = race;
            Refresh();
        });
    });
    bar.SetCount(int(races.size()));
}

}   // namespace game
