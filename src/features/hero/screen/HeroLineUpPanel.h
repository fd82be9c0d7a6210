#pragma once

#include "data/hero/HeroData.h"
#include "engine/core/Callback.h"
#include "ui_common/hero/HeroLabel.h"

#include <vector>

namespace engine {
class List;
struct UiEvent;
}   // namespace engine

namespace game {

class HeroDragDropManager;

// The line-up of one camp. It has a card for each position. The card of a free position is in the state Empty.
struct CampLineUp {
    EFilterType Camp = EFilterType::All;
    std::vector<HeroItemShow> Cards = {};
    int BondCount = 0;        // heroes of one race in the bond that is reached; 0: none
    bool IsBondNew = false;   // the player has not opened the camp's bonds yet
    bool IsLeaderUnlocked = false;
    bool HasLeader = false;
};

// Shows a camp's line-up as animated figures. The player can tap them, and drag one onto another to swap their
// positions.
class HeroLineUpPanel {
public:
    struct Handlers {
        engine::Callback<void(const CampLineUp&, int position)> OnTap;
        engine::Callback<void(EFilterType camp, int from, int to)> OnDrop;
        engine::Callback<void(EFilterType camp)> OnBond;
    };

    HeroLineUpPanel(engine::UiComponent& label, HeroDragDropManager& drag, Handlers handlers);
    HeroLineUpPanel(const HeroLineUpPanel&) = delete;
    HeroLineUpPanel& operator=(const HeroLineUpPanel&) = delete;

    // `isShaking`: the figures shake, because the player must choose a position.
    void Show(CampLineUp lineUp, bool isShaking);
    void PlayerLeaderAnim();

    const CampLineUp& LineUp() const { return _lineUp; }
    engine::UiComponent& CardAt(int position) const;

private:
    void RenderItem(int position, engine::UiComponent& item);
    void StartDrag(int position, engine::UiComponent& item, int touchId);
    void Drop(int position, const engine::UiEvent& event);
    void HeroShakeAnim(bool play);

    engine::UiComponent& _label;
    engine::List& _list;
    HeroDragDropManager& _drag;
    Handlers _handlers;
    CampLineUp _lineUp;
    bool _isShaking = false;
};

namespace HeroTool {
std::string GetCampName(EFilterType camp);   // in the player's language
}

}   // namespace game
