#pragma once

#include "data/hero/HeroData.h"
#include "data/hero/HeroStruct.h"
#include "engine/core/Callback.h"
#include "ui_common/hero/HeroLabel.h"

#include <vector>

namespace engine {
class List;
}

namespace game {

// Ascending puts the highest values first.
enum class EOrderType { Ascending, Descending };

// The values of HeroCfg::HeroRace. All is for filters only.
enum class ERaceType {
    All = -100,
    NoRace = 0,
    Bird = 101,
    Livestock,
    WildBeasts,
    Fish = 201,
    Software,
    Shell,
};

// Heroes of one camp, and how many of that camp the player owns.
struct CampCards {
    EFilterType Camp = EFilterType::All;
    std::vector<HeroItemShow> Cards = {};
    int HasCount = 0, AllCount = 0;
};

// A list of hero cards that the player can sort, and filter by race if its label has a race bar. It remembers these
// settings.
class HeroListPanel {
public:
    using TapHandler = engine::Callback<void(const HeroItemShow& show, engine::UiComponent& card)>;

    HeroListPanel(engine::UiComponent& label, TapHandler onTap);
    HeroListPanel(const HeroListPanel&) = delete;
    HeroListPanel& operator=(const HeroListPanel&) = delete;

    // The race filter applies only while its bar is shown.
    void Show(CampCards cards, bool showRace);
    void FitToCards();   // makes the label as high as its list needs

    engine::UiComponent& Label() const { return _label; }
    // These return null if the hero is not in the list.
    const HeroItemShow* FindShow(int heroId) const;
    engine::UiComponent* FindCard(int heroId) const;

    // Owned heroes come first in both orders.
    static void ListSort(std::vector<HeroItemShow>& list, ESortType sortType, EOrderType orderType);
    static std::vector<ERaceType> GetRaceTypeList(EFilterType camp);

private:
    struct BlockData {
        ESortType SortType = ESortType::Level;
        EOrderType OrderType = EOrderType::Ascending;
        ERaceType RaceType = ERaceType::All;
    };

    void Refresh();
    void RefreshRaceBar(engine::List& bar);

    engine::UiComponent& _label;
    engine::List& _list;
    BlockData _settings;
    CampCards _cards;
    std::vector<HeroItemShow> _shown;   // sorted and filtered
    bool _showsRace = false;
};

}   // namespace game
