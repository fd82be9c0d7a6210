/*
 * Picks a map for the battle, loads its template into the scene and prepares it for the fight.
 * OnLoading must finish before OnBeginBattle, which scales the placed map, turns its path nodes
 * into lists of points and sets up the blocks and floors of both sides. Monsters walk on the other
 * side's half, so each camp's paths are taken from the opposite group. During the fight OnUpdate
 * only refreshes the lights on the player's empty cells.
 */
#include "battle/board/MapSystem.h"

#include "battle/board/HPAction.h"
#include "battle/board/Mapconfig.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/PathConfig.h"
#include "battle/core/TableDraws.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/BattleFeedback.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/TileConfig.h"
#include "data/DataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "engine/app/Screen.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/text/Parse.h"
#include "framework/table/Rows.h"
#include "tables/ArenaRankCfg.h"
#include "tables/AutoChessRankCfg.h"
#include "tables/XMapCfg.h"

#include <stdexcept>

namespace game::battle {

using engine::Node;
using engine::Scene;
using engine::Vector2;

namespace {

// The board lies above the middle of the screen, and a notch pushes it down again.
void PlaceCamera() {
    engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const engine::Screen::Area safe = engine::Screen::SafeArea();
    const bool hasNotch = float(engine::Screen::Height()) - safe.Y - safe.Height > 0;
    const engine::Vector3 born = XGameConfig::Player::BornPos;
    // Lowering the camera lifts the board on the screen: by 1.5 normally, by 0.75 with a notch.
    // The camera keeps its own depth.
    camera->Object().SetPosition({born.x, born.y - 1.5f + (hasNotch ? 0.75f : 0), camera->Object().Position().z});
}

Vector2 PointOf(const engine::Ref<Node>& node) { return node ? node->Position().Plane() : Vector2{}; }

HPAction* HeartsBelow(const engine::Ref<Node>& map, std::string_view path) {
    const Node* node = map ? map->Child(path) : nullptr;
    return node ? node->Get<HPAction>() : nullptr;
}

}   // namespace

engine::Task<> MapSystem::OnLoading() {
    _mapID = ChooseMap();
    _curMapCfg = FindRow<XMapCfg>(_mapID);
    if (!_curMapCfg) throw std::runtime_error("XMap has no row " + std::to_string(_mapID));
    PlaceCamera();

    const std::string address = PathConfig::BattlePrefabPath("MapBg/").append(_curMapCfg->Name).append(".prefab");
    const auto map = engine::Assets::LoadAsync<engine::Template>(address);
    co_await map;
    const Node* background = Scene::Find("Bg");
    // Without "Bg" there is no parent to put the map under, so both failures end the loading.
    if (!map || !background) throw std::runtime_error("the map " + address + " can't be placed");

    _mapObj = Scene::Copy(*map, background->Parent());
    _mapConfig = _mapObj->Get<Mapconfig>();
    if (!_mapConfig) throw std::runtime_error("the map " + address + " has no Mapconfig");
    // The effect is optional: without one, PlayBornAnimation does nothing. A missing Mapconfig, in
    // contrast, stops the loading.
    const auto feedbacks = _mapObj->AllBelow<BattleEffectComponent>();
    if (!feedbacks.empty()) _battleEffectComponent = feedbacks.front();
    // MapLayout places these nodes by the captains. Monsters start elsewhere, at the HeroSpawn and
    // EnemySpawn of Mapconfig.
    MySpawn = _mapObj->Child("GroupPlayer/Spawn");
    EnemySpawn = _mapObj->Child("GroupEnemy/Spawn");
    // Comes last, so the battle hears of the end of loading only when the map is in the scene and
    // the members above are set; an exception skips it.
    Battle->LoadingFinished();
}

void MapSystem::OnBeginBattle() {
    _mapObj->SetLocalScale(_curMapCfg->Scale);
    _mapObj->SetLocalPosition({});
    // The opponent's monsters walk the player's half and the player's walk the opponent's. Both
    // starts are read as world positions, after the map has its scale and place.
    _enemyToPaths = PreparePaths(ECamp::Player, EnemySpawnPos());
    _playerToPaths = PreparePaths(ECamp::Opponent, HeroSpawnPos());
    for (ECamp camp : {ECamp::Opponent, ECamp::Player}) {
        GetTileBlocksByCamp(camp).InitBlocks(*Battle, GetMapTileConfig(camp), true);
        FloorsOf(camp).InitFloorBlocksMap(GetMapFloorBlocks(camp));
    }
    // Needs the blocks of both sides, so it follows the loop.
    UpdateBlockPriority();
}

void MapSystem::OnUpdate() {
    // The ticker spares the check of every cell on each frame.
    if (_invitationClock.Tick()) ShowInvitations();
}

Vector2 MapSystem::HeroSpawnPos() const { return _mapConfig ? PointOf(_mapConfig->HeroSpawn) : Vector2{}; }

Vector2 MapSystem::EnemySpawnPos() const { return _mapConfig ? PointOf(_mapConfig->EnemySpawn) : Vector2{}; }

// Both halves have the same path ids.
const MonsterPath* MapSystem::GetMovePath(ECamp camp, int pathId) const {
    const Paths& paths = camp == ECamp::Player ? _playerToPaths : _enemyToPaths;
    const auto found = paths.find(pathId);
    // An id must be known on both sides, even though only one side's path is returned. Callers get
    // null for an unknown id.
    if (_playerToPaths.contains(pathId) && found != paths.end()) return &found->second;
    engine::Log(engine::LogLevel::Error, "没有路径", pathId, "的", camp, "路径");
    return nullptr;
}

Vector2 MapSystem::GetDiePoint(ECamp camp) const { return _mapConfig ? _mapConfig->GetDiePoint(camp) : Vector2{}; }

void MapSystem::PlayBornAnimation(ECamp camp) {
    if (_battleEffectComponent) _battleEffectComponent->Born(camp);
}

void MapSystem::RoundResetFloorBlocks() {
    _playerFloors.RoundResetFloorBlocks();
    _opponentFloors.RoundResetFloorBlocks();
}

void MapSystem::InitSentinelTile(ECamp camp) {
    TileBlocks& board = GetTileBlocksByCamp(camp);
    // Cleared first, so a side without the hero is left with no sentinel cells from an earlier
    // call.
    board.ClearSentinelTile();
    if (Battle->Context.GetHeroDataByCid(Battle->GetInsID(camp), DataManager::GlobalInt("RaccoonID")))
        board.InitSentinelTile();
}

HPAction* MapSystem::PlayerHPAction() const { return HeartsBelow(_mapObj, "GroupPlayer/GOHP"); }

HPAction* MapSystem::EnemyHPAction() const { return HeartsBelow(_mapObj, "GroupEnemy/GOHP"); }

int MapSystem::ChooseMap() const {
    if (Battle->Context.Type == CombatType::AutoChess)
        return DrawId(RankTool::GetAutoChessRank(Battle->Context.PlayerData.Cup)->RandomMap);
    const PlayerDB& player = PlayerManager::Ins().PlayerData();
    // Only a count of exactly 1 gets the fixed map; with any other, the map is drawn from the row
    // for the player's cups.
    if (player.ChallengeTimes == 1) return DataManager::GlobalInt("FirstEnemyMap");
    return DrawId(RankTool::GetMainRank(player.CupNum)->RandomMap);
}

// Each path gets a first point at the gate of the monsters that walk it.
MapSystem::Paths MapSystem::PreparePaths(ECamp half, Vector2 start) const {
    Paths paths;
    for (const Node& path : _mapObj->Child(TileConfig::GroupName(half))->Child("Paths")->Children()) {
        Node* points = path.Child("To");
        const std::optional<int> id = engine::ParseInt(path.Name());
        // Children without a "To" node or with a name that isn't a number are no paths and are
        // skipped.
        if (!points || !id) continue;
        // The points are collected before Path0 is created below the same node; the other way
        // round, it would be in the list twice.
        MonsterPath& list = paths[*id] = points->AllBelow<PathPoint>();
        Node& first = Scene::Create("Path0", points);
        first.SetPosition(start.WithZ());
        list.insert(list.begin(), &first.Add<PathPoint>());
        // Numbered only after the insertion, so the gate has Idx 0 and the first collected point
        // 1.
        for (size_t index = 0; index < list.size(); ++index) list[index]->Idx = int(index);
    }
    return paths;
}

// The opponent's cells are listed in reverse, so each of the player's cells takes the priority of its mirror image.
void MapSystem::UpdateBlockPriority() {
    const std::vector<BattleBlock*>& own = GetSortAtkBlock(ECamp::Player);
    const std::vector<BattleBlock*>& other = GetSortAtkBlock(ECamp::Opponent);
    // With more cells of his own than the opponent has, the player's would index past the end of
    // the other list, so the priorities stay as they are.
    if (own.size() > other.size()) return;
    // With three cells on each side, own[0] takes the priority of other[2], own[1] that of
    // other[1] and own[2] that of other[0].
    for (size_t index = 0; index < own.size(); ++index) own[index]->Priority = other[own.size() - 1 - index]->Priority;
}

// The player's empty cells light up while he can afford a pirate.
void MapSystem::ShowInvitations() {
    const PlayerEntity* player = Battle->BottomPlayerEntity();
    const bool canSummon =
        Battle->InBattle() && player && player->CheckOperation(EBattleOperation::SummonHero, 1, true) >= 0;
    // Cells are also switched off here, so the lights go out when the money runs short, the battle
    // stops or a cell fills up.
    for (const BattleBlock* block : GetSortAtkBlock(ECamp::Player))
        if (const TileConfig* tile = block->TileConfig()) SetShown(tile->ImageInvite, canSummon && !block->IsFull());
}

}   // namespace game::battle
