#pragma once

#include "battle/core/Combatant.h"
#include "engine/core/collection/OrderedMap.h"

#include <string>
#include <vector>

namespace engine {
class List;
class UiComponent;
class UiObject;
}   // namespace engine

namespace game::battle {

struct PlayerBadge;
struct SideStatistics;

using ChosenCards = engine::OrderedMap<int, int>;   // how often each card was taken

// One computer opponent with his cards. The pictures are addresses.
struct EnemySelectionData {
    std::string Name, Icon, Frame;
    int Level = 0;
    ChosenCards Skills;
};

// Returns all opponents of the battle on screen.
std::vector<EnemySelectionData> GetEnemySelections();

// Fills the <XCommon.DataPanel> of the statistics and pause windows, and explains a card that is tapped.
class DataPanel {
public:
    // `frame` holds the panel, or is the panel itself, and grows with it around its middle.
    DataPanel(engine::UiObject& frame, engine::UiComponent& panel, engine::UiComponent& tip)
        : _frame(frame), _panel(panel), _tip(tip) {}

    void SetSide(const PlayerBadge& badge, const LineUp& crew, bool isPlayer);
    void SetStatisticsView(const SideStatistics& statistics, bool isPlayer);
    void SetSkillView(const ChosenCards& cards);
    void SetEnemySelections(const std::vector<EnemySelectionData>& opponents);

    void Update();   // a press hides the explanation

private:
    void SelectTab(bool isPlayer, int page);
    void FitToRows();
    void FillCards(engine::List& list, const ChosenCards& cards);
    void OnSkillClick(int cardId, const engine::UiObject& card);

    engine::UiObject& _frame;
    engine::UiComponent& _panel;
    engine::UiComponent& _tip;
};

}   // namespace game::battle
