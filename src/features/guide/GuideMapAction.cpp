#include "features/guide/GuideMapAction.h"

#include "battle/board/XBackpackManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/view/ViewTools.h"
#include "battle/view/XRoleDetailWindow.h"
#include "engine/scene/Node.h"
#include "features/guide/GuideManager.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/UIManager.h"

#include <algorithm>

namespace game {
namespace {

using battle::XBackpackManager;
using engine::Vector3;
using GameConfig::Guide::GuideBlocks;
using Place = GuideMapAction::Place;

constexpr GuideMapAction actions[] = {
    {.StepId = 100, .Target = Place::OwnGate, .Pauses = true},
    {.StepId = 101, .Target = Place::EnemyGate},
    {.StepId = 102, .Target = Place::Cell, .Cell = GuideBlocks[0]},
    {.StepId = 104, .Target = Place::Cell, .Cell = GuideBlocks[1]},
    {.StepId = 106, .Target = Place::Cell, .Cell = GuideBlocks[0]},
    {.StepId = 108, .Target = Place::Middle, .Pauses = true, .Resumes = true},
    {.StepId = 109, .Target = Place::Cell, .Cell = GuideBlocks[2], .LetsTouchesThrough = true},
    {.StepId = 110, .Target = Place::Cell, .Cell = GuideBlocks[3], .LetsTouchesThrough = true},
    {.StepId = 120, .Target = Place::EnemyCaptain, .Pauses = true},
    {.StepId = 121, .Target = Place::Middle, .Resumes = true},
};

std::optional<Vector3> FindPoint(const GuideMapAction& action, const battle::MapSystemBase& map) {
    switch (action.Target) {
        case Place::OwnGate:
            return map.HeroSpawnPos().WithZ();
        case Place::EnemyGate:
            return map.EnemySpawnPos().WithZ();
        case Place::EnemyCaptain:
            if (const engine::Node* captain = XBackpackManager::GetEnemyTreasure()) return captain->Position();
            break;
        case Place::Middle:
            return Vector3{};
        case Place::Cell:
            if (const battle::BattleBlock* cell = XBackpackManager::GetGuideBlock(action.Cell))
                return cell->Pos.WithZ();
            break;
    }
    return std::nullopt;
}

}   // namespace

const GuideMapAction* GuideMapAction::Find(int stepId) {
    const GuideMapAction* action = std::ranges::find(actions, stepId, &GuideMapAction::StepId);
    return action == std::end(actions) ? nullptr : action;
}

std::optional<Vector3> GuideMapAction::RefreshView() const {
    battle::BaseBattle* battle = battle::CurrentBattle();
    if (!battle || !battle->GetMapSystem()) return std::nullopt;
    if (Pauses) battle->Context.RefreshTimeSpeed(battle::TimeSpeedState::Pause);
    if (LetsTouchesThrough) GuideManager::Ins().CurGuideId = StepId;
    return FindPoint(*this, *battle->GetMapSystem());
}

// The cell's pop-up is opened here even if the touch reaches the board, which ignores a touch that moves a little.
void GuideMapAction::OnClickMap() const {
    if (Resumes) battle::ResumeCombatSpeed();
    if (battle::BattleBlock* cell = Target == Place::Cell ? XBackpackManager::GetGuideBlock(Cell) : nullptr)
        ShowWindow<battle::XRoleDetailPresenter>(cell->HeroEntity, cell);
}

bool GuideMapAction::IsPossible() const {
    if (!LetsTouchesThrough) return true;
    const battle::BattleBlock* cell = XBackpackManager::GetGuideBlock(Cell);
    return cell && !cell->IsFull() &&
           cell->Battle->BottomPlayerEntity()->CheckOperation(battle::EBattleOperation::SummonHero, 1, true) >= 0;
}

}   // namespace game
