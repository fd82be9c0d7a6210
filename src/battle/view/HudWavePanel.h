#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/math/Vector.h"

#include <optional>
#include <span>

namespace engine {
class List;
class TextField;
class UiComponent;
class UiObject;
}   // namespace engine

namespace game::battle {

// The HUD's panel of the two marching waves: how many monsters of each quality are left, and their hit points. A camp
// is the side that sends the monsters.
class HudWavePanel {
public:
    explicit HudWavePanel(engine::UiComponent& panel);

    void SetMonsterCount(ECamp camp, std::span<const int> counts);   // and hides them until ShowMonsterList
    void UpdateMonsterCount(ECamp camp, std::span<const int> counts);
    void UpdateMonsterHp(ECamp camp, int hp, float ratio);
    void ClearMonsters(ECamp camp);

    void ShowMonsterList(bool boss);
    void HideMonstersList();
    bool IsShown() const;
    void PlayMonsterInfoTS(bool down);

    // Returns where the player's counter of a quality lies in the world, or nullopt if there is no such counter.
    std::optional<engine::Vector3> GetQualityPos(int quality);

private:
    struct Side {
        engine::List& Slots;
        engine::TextField& Hp;
        engine::UiObject& Bar;
    };

    Side& SideOf(ECamp camp) { return camp == ECamp::Player ? _player : _opponent; }

    engine::UiComponent& _panel;
    Side _player, _opponent;
};

}   // namespace game::battle
