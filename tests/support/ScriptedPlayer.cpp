/*
 * Plays the local side of a battle through taps on the screen. Play makes one move, waits, and
 * looks again until the battle is finished or gone. Move reads the battle's state, takes the first
 * wish that applies, and passes a button's path to Press, which taps it and raises the matching
 * public counter. Moves that concern a cell go through UseCell, which taps the cell before its
 * button.
 */
#include "support/ScriptedPlayer.h"

#include "battle/board/SkillListTool.h"
#include "battle/core/BaseBattle.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/view/SkillSelectionWindow.h"
#include "engine/app/Screen.h"
#include "engine/core/task/Wait.h"
#include "engine/input/InputScript.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRoot.h"
#include "support/GameDriver.h"

#include <algorithm>

using namespace game::battle;

namespace {

// Waited between two moves, and also between the tap on a cell and the tap on its button.
constexpr int ThinkMs = 200;
constexpr float CastProgress = 0.7f;   // of the path

// In pixels, y up; nullopt while the button can't be tapped.
std::optional<engine::Vector2> PlaceOf(const std::string& button) {
    engine::UiRoot& root = engine::UiRoot::Get();
    const std::optional<engine::Vector2> place = root.FindTapPlace(button);
    if (!place) return std::nullopt;
    const engine::Vector2 pixels = *place * root.PixelsPerUnit();
    // The tap place counts y from the top but TapAt wants it from the bottom: on a screen 1000
    // pixels high, 300 becomes 700.
    return engine::Vector2{pixels.x, float(engine::Screen::Height()) - pixels.y};
}

TileBlocks& BoardOf(const BaseBattle& battle) { return battle.GetMapSystem()->GetTileBlocksByCamp(ECamp::Player); }

bool CanAfford(const BaseBattle& battle, EBattleOperation operation, int arg) {
    // A negative result is a refusal. The argument is 1 for a summon and the hero's star for a
    // replacement.
    return battle.BottomPlayerEntity()->CheckOperation(operation, arg, true) >= 0;
}

// The share of the path that the monster has behind it.
float ProgressOf(const MonsterEntity& monster, const MonsterPath& path) {
    // The index of the point that the monster is walking to. With points at 0, 10 and 30 on a line
    // and a monster at 15, next is 2, left is 15 and length is 30, so the progress is 0.5.
    const size_t next = size_t(monster.MoveComponent->NextPathsIdx);
    // Progress 0 keeps such a monster from setting off a cast. The last test also guards
    // path[next] in the line below.
    if (!monster.IsBorn || monster.IsDead() || next >= path.size()) return 0;
    float length = 0, left = engine::PlaneDistance(monster.Position(), path[next]->Position());
    for (size_t index = 1; index < path.size(); ++index) {
        // The leg that starts at a portal is jumped, not walked, so it counts neither as length
        // nor as distance left.
        if (path[index - 1]->PathType == PathPointType::Portal) continue;
        const float leg = engine::PlaneDistance(path[index - 1]->Position(), path[index]->Position());
        length += leg;
        if (index > next) left += leg;
    }
    return 1 - left / length;
}

}   // namespace

ScriptedPlayer::ScriptedPlayer(PlayStyle style, uint64_t seed)
    : _style(style), _random(seed), _battle(CurrentBattle()) {
    // The life is the last member and so the first to be destroyed, while the members that the
    // task uses still exist.
    Spawn(_life, Play());
}

engine::Task<> ScriptedPlayer::Play() {
    while (_battle && !_battle->IsFinished()) {
        co_await Move();
        co_await engine::Delay(ThinkMs);
    }
}

engine::Task<> ScriptedPlayer::Move() {
    // The order of the branches is the order of importance, and one move takes a single branch. A
    // level is weighed before a summon, so it has the first claim on the silver.
    if (GameDriver::Find<SkillSelectionPresenter>()) {
        co_await ChooseCard();
    } else if (WantsToCast()) {
        co_await Press("X_MainView/captain_self", &Casts);
    } else if (WantsLevel()) {
        co_await Press("X_MainView/upBtn", &Levels);
    } else if (const BattleBlock* empty = CellToSummonOn()) {
        co_await UseCell(empty, "X_RoleDetail/btn_summon", &Summons);
    } else if (const BattleBlock* paired = CellToMerge()) {
        co_await UseCell(paired, "X_RoleDetail/btn_merge", &Merges);
    } else if (const BattleBlock* stuck = CellToReplace()) {
        co_await UseCell(stuck, "X_RoleDetail/btn_sell", &Replacements);
    }
}

// He likes the cards that the computer likes.
engine::Task<> ScriptedPlayer::ChooseCard() {
    const std::vector<SelectableSkill> offer = GameDriver::Find<SkillSelectionPresenter>()->Offer();
    // With a MoreSelect of 1 he picks two cards.
    const int picks = _battle->BottomPlayerEntity()->MoreSelect + 1;
    // The indices are fixed before the first tap, so the cards must keep their places while he
    // presses one after another.
    const std::vector<int> chosen = SkillListTool::AotuSelect(offer, {}, picks);
    for (int index : chosen) {
        const std::string card = "X_SkillSelectionWin/card" + std::to_string(index);
        co_await Press(card, &Cards);
    }
}

engine::Task<> ScriptedPlayer::Press(std::string button, int* count) {
    // The battle is tested before each try because it can end during a wait. When the tries run
    // out, nothing is counted and Play goes on to its next move.
    for (int tries = 0; tries < 20 && _battle && !_battle->IsFinished(); ++tries) {
        if (const std::optional<engine::Vector2> place = PlaceOf(button)) {
            co_await engine::TapAt(*place);
            ++*count;
            co_return;
        }
        co_await engine::DelayReal(50);
    }
}

engine::Task<> ScriptedPlayer::UseCell(const BattleBlock* cell, std::string button, int* count) {
    // The cell is read only here, before the first wait, so it doesn't matter if the board changes
    // afterwards.
    const engine::ScreenPoint point = engine::Camera::Main()->WorldToScreen(cell->Pos.WithZ());
    const engine::Vector2 pixels{point.x, point.y};
    co_await engine::TapAt(pixels);
    co_await engine::DelayReal(ThinkMs);
    co_await Press(std::move(button), count);
}

bool ScriptedPlayer::WantsLevel() const {
    const PlayerEntity& side = *_battle->BottomPlayerEntity();
    // A share of 0 rules out even a free level. With 0.7 and 200 silver, a price of 130 is
    // accepted and 150 is not.
    return _style.LevelShare > 0 && side.IsCanUpCaptainLevel() &&
           float(side.GetCaptainNextLvPrice()) <= _style.LevelShare * float(side.SilverCoin);
}

bool ScriptedPlayer::WantsToCast() const {
    CaptainEntity* captain = _battle->GetCaptainEntity(ECamp::Player);
    // A style that doesn't summon doesn't cast either, which keeps the idle player's hands off the
    // captain.
    if (!_style.Summons || _style.IsCareless || !captain || !captain->CheckCaptainSkill()) return false;
    const MonsterPath& path = *_battle->GetMapSystem()->GetMovePath(ECamp::Opponent, 1);
    return std::ranges::any_of(
        _battle->Entities().GetMonstersByCamp(ECamp::Opponent),
        [&](const MonsterEntity* monster) { return ProgressOf(*monster, path) >= CastProgress; });
}

const BattleBlock* ScriptedPlayer::CellToSummonOn() {
    if (!_style.Summons || !CanAfford(*_battle, EBattleOperation::SummonHero, 1)) return nullptr;
    std::vector<BattleBlock*> empty = BoardOf(*_battle).GetAllBlock();
    std::erase_if(empty, [](const BattleBlock* cell) { return cell->IsFull(); });
    if (empty.empty()) return nullptr;
    // For the careless player the shuffle is the choice itself. For the others it breaks ties,
    // since min returns the first of several cells with the same Priority.
    _random.Shuffle(empty);
    return _style.IsCareless ? empty.front() : std::ranges::min(empty, {}, &BattleBlock::Priority);
}

// He merges the lowest pair onto its better cell.
const BattleBlock* ScriptedPlayer::CellToMerge() const {
    const TileBlocks& board = BoardOf(*_battle);
    // Unless he merges at once, a single empty cell puts merging off.
    if (!_style.Merges || (!_style.MergesAtOnce && board.CheckEmptyBlock())) return nullptr;
    std::vector<BattleBlock*> paired = board.GetAllBlock();
    std::erase_if(paired, [&](const BattleBlock* cell) { return !board.CanSynthesis(cell); });
    if (paired.empty()) return nullptr;
    // The star counts before the priority: star 1 with priority 5 comes before star 2 with
    // priority 1, and between two of star 1 the lower priority wins.
    return std::ranges::min(
        paired, {}, [](const BattleBlock* cell) { return std::pair(cell->HeroEntity->CurStar, cell->Priority); });
}

// On a full board without a pair, he replaces one of the star that he has most of.
const BattleBlock* ScriptedPlayer::CellToReplace() const {
    const TileBlocks& board = BoardOf(*_battle);
    // The full board is also what lets the loop read HeroEntity on each cell without a null test.
    if (!_style.Replaces || !_style.Merges || board.CheckEmptyBlock()) return nullptr;
    const BattleBlock* best = nullptr;
    // Starting at 1 leaves out a star that only one hero has. With three heroes of star 1 and two
    // of star 2, the first suitable cell of star 1 is returned, as equal counts don't replace it.
    long mostAlike = 1;
    for (const BattleBlock* cell : board.GetAllBlock()) {
        const int star = cell->HeroEntity->CurStar;
        if (!cell->IsCanSynthesis() || !CanAfford(*_battle, EBattleOperation::ReplaceHero, star)) continue;
        const long alike = std::ranges::count(board.GetAllBlock(), star,
                                              [](const BattleBlock* other) { return other->HeroEntity->CurStar; });
        if (alike <= mostAlike) continue;
        best = cell;
        mostAlike = alike;
    }
    return best;
}

EBattleState PlayInRealTurns(GameDriver& game) {
    const double end = engine::Clock::UnscaledTime() + 20 * 60;
    while (!CurrentBattle()->IsFinished() && engine::Clock::UnscaledTime() < end) game.Frame();
    // After a timeout this is the state of a battle that is still running.
    return CurrentBattle()->BattleState;
}
