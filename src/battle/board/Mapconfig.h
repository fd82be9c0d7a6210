#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Node.h"

#include <vector>

namespace game::battle {

// The fixed points of a map, on the root of its template.
class Mapconfig : public engine::Component {
public:
    engine::Ref<engine::Node> HeroSpawn, EnemySpawn;    // where the player's and the opponent's monsters appear
    std::vector<engine::Ref<engine::Node>> DiePoints;   // for the opponent's monsters, then for the player's
    // Each of these is found by its usual path unless it is set.
    engine::Ref<engine::Node> PlayerTreasure, EnemyTreasure, FeedbackEnemy_Leave, FeedbackEnemy_Back;

    void OnCreated() override;

    engine::Vector2 GetDiePoint(ECamp camp) const;
    engine::Node* GetPlayerTreasure() const { return PlayerTreasure.Get(); }
    engine::Node* GetEnemyTreasure() const { return EnemyTreasure.Get(); }

    // For auto-chess, where the opponent's half sails away after each turn and the next one's arrives.
    static constexpr int EnemyLeaves = 1, EnemyArrives = 2;
    void PlayChangeRound(int type) const;
    engine::Node* GetFeedbackChangeRound(int type) const {
        return (type == EnemyLeaves ? FeedbackEnemy_Leave : FeedbackEnemy_Back).Get();
    }

    // The last event of the entry animation. It starts the fight.
    void OnAnimEnd();
};
AUTHORED(Mapconfig, HeroSpawn, EnemySpawn, DiePoints, PlayerTreasure, EnemyTreasure, FeedbackEnemy_Leave,
         FeedbackEnemy_Back)

}   // namespace game::battle
