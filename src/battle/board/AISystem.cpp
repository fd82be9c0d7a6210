/*
 * Runs the computer opponent of a battle. OnBeginBattle creates both trees and sets the building
 * tree's parameters from tables, and EnableAI then switches the two together. An emoji event
 * passes through BattleEmojiEvent and Matches to CheckEmoji, which writes the row into the
 * variables of the interaction tree and raises "Emoji" there; the tree's tasks come back through
 * SendEmoji or Surrender. _isEmojiDue remembers an emoji that is still waiting when the trees are
 * switched off in between.
 */
#include "battle/board/AISystem.h"

#include "battle/board/AIBehaviors.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/PathConfig.h"
#include "battle/core/TableDraws.h"
#include "battle/core/XGameConfig.h"
#include "battle/entity/OpponentEntity.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "framework/ZaveDedi.h"
#include "framework/table/Rows.h"
#include "tables/AILevelCfg.h"
#include "tables/AILuckControlCfg.h"
#include "tables/AiRobotCfg.h"
#include "tables/EmojiEventCfg.h"

#include <algorithm>

namespace game::battle {

using engine::Log;
using engine::LogLevel;
using engine::SharedRandom;

namespace {

constexpr int robotCount = 3;

// Returns one row's share of the weights that aren't negative.
float ShareOf(WeightRows rows, size_t index) {
    // The second number of a row is its weight. Weights of 30 and 70 give 0.3 for index 0 and 0.7
    // for index 1; if no weight is positive, the share is 0.
    int sum = 0;
    for (const CfgArray<int>& row : rows) sum += std::max(row[1], 0);
    return sum > 0 ? float(rows[index][1]) / float(sum) : 0;
}

// `values` are those that follow the event's type.
bool Matches(const EmojiEventCfg& row, const std::vector<int>& values) {
    using namespace XGameConfig::EmojiEvent;
    const CfgArray<int> wanted = row.EventPara;
    const auto isBetween = [](int value, int low, int high) { return low <= value && value <= high; };
    switch (row.Event[0]) {
        case RoundSettlement:
        case FirstCombine:
            return values.size() >= 2 && values[0] == wanted[0] && values[1] == wanted[1];
        case HpValue:
            // The first parameter chooses the value and the other two are an inclusive range: {1,
            // 20, 50} accepts a first value from 20 to 50, and {2, 20, 50} tests the second value
            // instead. Too few values mean no match.
            return values.size() >= 2 && isBetween(values[wanted[0] == 1 ? 0 : 1], wanted[1], wanted[2]);
        case HpDif:
            return !values.empty() && isBetween(values[0], wanted[0], wanted[1]);
        case RoundClear:
        case MonsterEnter:
            return !values.empty() && values[0] == wanted[0];
        // The remaining types carry no condition, so the type alone is enough.
        default:
            return true;
    }
}

}   // namespace

void AISystem::OnEnterBattle() {
    // Events may arrive before OnBeginBattle has made the trees; CheckEmoji drops them while
    // _aiInteract is null.
    _emojiEvents = ZaveDedi::StrEventMgr().Add(BattleEmoji::EmojiEvent,
                                               [this](const engine::Args& args) { BattleEmojiEvent(args); });
}

void AISystem::OnBeginBattle() {
    _aiOpponent = CreateBehavior(*Battle, ECamp::Opponent, "AIOpponent");
    _aiInteract = CreateBehavior(*Battle, ECamp::Opponent, "AIInteract");
    InitBehaviorSetting();
    // CreateBehavior leaves the trees running, and EnableAI returns early if the state doesn't
    // change. Setting the flag to true first makes the next call really stop them.
    _enable = true;
    EnableAI(false);
}

void AISystem::OnEndBattle(EBattleState) {
    _emojiEvents.End();
    EnableAI(false);
}

void AISystem::EnableAI(bool enable) {
    // This also keeps a repeated call from raising the waiting "Emoji" event again.
    if (enable == _enable) return;
    _enable = enable;
    for (const auto& tree : {_aiOpponent, _aiInteract})
        if (tree) enable ? tree->Enable() : tree->Disable();
    // The end of a turn raises most emoji and also stops the tree, which would drop them.
    if (enable && _isEmojiDue && _aiInteract) _aiInteract->SendEvent("Emoji");
}

void AISystem::SendEmoji() {
    // Cleared even if no emoji is found below, or the next EnableAI(true) would raise the event
    // again.
    _isEmojiDue = false;
    const std::optional<double> id = _aiInteract ? _aiInteract->Variable("EmojiIndex") : std::nullopt;
    const EmojiEventCfg* row = id ? FindRow<EmojiEventCfg>(int(*id)) : nullptr;
    if (!row || row->Emoji.empty()) return;
    const int emoji = row->Emoji[size_t(SharedRandom().Range(0, int(row->Emoji.size())))];
    Battle->Display().SendMainEmoji(ECamp::Opponent, emoji);
}

void AISystem::Surrender() { Battle->Surrender(ECamp::Opponent); }

engine::BehaviorTree* AISystem::CreateBehavior(BaseBattle& battle, ECamp camp, std::string_view name) {
    const auto* asset = AssetCacheManager::Ins()->GetAssets<engine::Template>(CommonTools::AIOpponentPath(name));
    auto* behaviors = asset ? engine::Scene::Copy(*asset, engine::Scene::Find("XRoot")).Get<AIBehaviors>() : nullptr;
    if (!behaviors) return nullptr;
    // Starts the tree at index 0 whatever the AI level is; the level acts through the variables
    // from SetAIParams.
    behaviors->ActiveBehavior(camp, 0, battle);
    return behaviors->BehaviorTree.Get();
}

int AISystem::GetAILevel(BaseBattle& battle, int luckyPoint) {
    const AILuckControlCfg* luck = OpponentEntity::GetAILuckControlCfg(luckyPoint);
    // Without a row for this luck point the summon rates of both sides stay as they were.
    if (!luck) return 1;
    OpponentEntity& opponent = *battle.TopPlayerEntity();
    opponent.UpdateSummonRate(luck->AISummonSameProbability, luck->AIMergeSameProbability);
    battle.BottomPlayerEntity()->UpdateSummonRate(luck->PlayerSummonSameProbability, luck->PlayerMergeSameProbability);
    opponent.AILevel = luck->AILevel;
    Log(LogLevel::Log, "AI level summon:", luck->AISummonSameProbability, ", merge:", luck->AIMergeSameProbability);
    return luck->AILevel;
}

// The first two are chances for each move. Whether he replaces heroes is drawn once for the whole battle.
void AISystem::SetAIParams(engine::BehaviorTree& tree, const AILevelCfg& level) {
    tree.SetVariable("CreateHeroRandomPercent", ShareOf(level.AISummonWeight, 0));
    tree.SetVariable("CombineHeroRandomPercent", ShareOf(level.AIMergeWeight, 0));
    // The share of the second row is the chance of true: weights of 75 and 25 make it 0.25.
    tree.SetVariable("ChangeHeroPercent", SharedRandom().Unit() < ShareOf(level.AIReplaceWeight1, 1));
    tree.SetVariable("ChangeHero2Percent", SharedRandom().Unit() < ShareOf(level.AIReplaceWeight2, 1));
}

void AISystem::Pause() {
    // _enable isn't touched, so while it is true, EnableAI(true) returns early and doesn't undo a
    // pause; Resume does.
    if (_aiOpponent) _aiOpponent->Disable();
}

void AISystem::Resume() {
    if (_aiOpponent) _aiOpponent->Enable();
}

void AISystem::InitBehaviorSetting() {
    const int levelId = GetAILevel(*Battle, PlayerManager::Ins().PlayerData().LuckyPoint);
    const AILevelCfg* level = FindRow<AILevelCfg>(levelId);
    // Without a level no robot is drawn either, so _emojiActions isn't filled and the building
    // tree keeps its own variables.
    if (!level) return Log(LogLevel::Error, "AI level cfg not found ", levelId);

    // Range leaves out its upper bound, so this draws 1, 2 or 3.
    const int robotId = SharedRandom().Range(1, robotCount + 1);
    if (const AiRobotCfg* robot = FindRow<AiRobotCfg>(robotId)) _emojiActions = robot->EmojiEvent;
    Log(LogLevel::Log, "---AIRobot ID:", robotId);
    if (_aiOpponent) SetAIParams(*_aiOpponent, *level);
}

void AISystem::BattleEmojiEvent(const engine::Args& args) {
    if (args.empty()) return;
    const int type = engine::Arg<int>(args, 0).value_or(0);
    if (type < XGameConfig::EmojiEvent::RoundSettlement || type > XGameConfig::EmojiEvent::UpCaptainLevel)
        return Log(LogLevel::Error, "表情事件没有类型为", type, "的配置");

    std::vector<int> values;
    for (size_t index = 1; index < args.size(); ++index) values.push_back(engine::Arg<int>(args, index).value_or(0));
    // Several rows can fire for one event. Each overwrites the tree's variables, so the last one's
    // emoji remains.
    for (const EmojiEventCfg& row : AllRows<EmojiEventCfg>())
        if (!row.Event.empty() && row.Event[0] == type && Matches(row, values)) CheckEmoji(row);
}

void AISystem::CheckEmoji(const EmojiEventCfg& row) {
    if (!_aiInteract || !BattleHooks::Ins().CheckGuideCombatComplete()) return;
    // The count starts at 0 when a row is first looked up. A Limit of 2 lets the row fire twice,
    // and a Limit of 0 never.
    if (std::ranges::count(_emojiActions, row.ID) == 0 || _sendEmojiTimes[row.ID] >= row.Limit) return;
    // EmojiRate counts ten-thousandths: 2500 becomes 0.25, and a draw above that drops the event.
    if (SharedRandom().Unit() > float(row.EmojiRate) / 10000.f) return;

    // The variables go in before the event, because SendEmoji looks up its row by EmojiIndex when
    // the tree answers.
    _aiInteract->SetVariable("EmojiIndex", row.ID);
    _aiInteract->SetVariable("SurrenderRate", row.SurrenderRate / 10000.0);
    _aiInteract->SendEvent("Emoji");
    _isEmojiDue = true;
    ++_sendEmojiTimes[row.ID];
}

}   // namespace game::battle
