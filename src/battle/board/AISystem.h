#pragma once

#include "battle/core/SystemBase.h"
#include "engine/core/value/Value.h"
#include "framework/table/CfgArray.h"

#include <map>
#include <string_view>

namespace engine {
class BehaviorTree;
}

namespace game {
struct AILevelCfg;
struct EmojiEventCfg;
}   // namespace game

namespace game::battle {

// Plays the opponent of the player's battle with two behaviour trees: "AIOpponent" builds his board, and "AIInteract"
// answers events with emoji and sometimes gives up. How well he plays follows the player's luck point.
class AISystem final : public SystemBase {
public:
    void OnEnterBattle() override;
    void OnBeginBattle() override;
    void OnEndBattle(EBattleState state) override;

    // The turns switch both trees off at their end, and on again during the wait for the next.
    void EnableAI(bool enable);

    void SendEmoji();   // of the row that fired last
    void Surrender();

    // Creates an object from "Others/<name>" and returns its tree, which is running for that camp.
    static engine::BehaviorTree* CreateBehavior(BaseBattle& battle, ECamp camp, std::string_view name);
    // Returns the level for a luck point, and gives both sides that point's chances of drawing a pair.
    static int GetAILevel(BaseBattle& battle, int luckyPoint);
    static void SetAIParams(engine::BehaviorTree& tree, const AILevelCfg& level);

    // Nothing in the game calls these yet. They stop and restart the building tree alone.
    void Pause();
    void Resume();

private:
    void InitBehaviorSetting();
    void BattleEmojiEvent(const engine::Args& args);
    void CheckEmoji(const EmojiEventCfg& row);

    engine::Ref<engine::BehaviorTree> _aiOpponent, _aiInteract;
    bool _enable = true;
    CfgArray<int> _emojiActions;          // the rows of EmojiEventCfg that this opponent reacts to
    std::map<int, int> _sendEmojiTimes;   // by row
    bool _isEmojiDue = false;             // a row has fired and its emoji has not been shown yet
    engine::Subscription _emojiEvents;
};

}   // namespace game::battle
