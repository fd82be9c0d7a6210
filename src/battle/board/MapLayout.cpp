/*
 * Turns a map's diagram into scene nodes and lights the arrows along the path. OnCreated parses
 * the rows once and runs a HalfBuilder for each side over the same diagram; points go through
 * PointOf and stored cells and directions through Turned, which keeps the halves mirrored.
 * MapSystem::PreparePaths later collects the path points made here. Both builders append to one
 * list of arrows, which OnFrame lights by their order along the path.
 */
#include "battle/board/MapLayout.h"

#include "battle/board/MapDiagram.h"
#include "battle/board/TileFloor.h"
#include "battle/core/PathPoint.h"
#include "battle/entity/TileConfig.h"
#include "engine/core/Clock.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <cmath>

namespace game::battle {

using engine::Node;
using engine::Scene;
using engine::SpriteRenderer;
using engine::Vector2;
using PathTile = MapDiagram::PathTile;

namespace {

constexpr float tileSize = 1.4f;
constexpr Vector2 ownMiddle{0, -4.4f};
constexpr Vector2 treasureOffset{0, 0.45f};   // the captain's feet are 0.6 below the treasure
constexpr Vector2 heartsOffset{0, 0.9f};
// The HUD puts a captain's level this far from the node "Spawn".
constexpr Vector2 ownPanelOffset{0, -1}, enemyPanelOffset{0, 3};

GridPos Reversed(GridPos direction) { return {-direction.x, -direction.y}; }

// Returns the turn that makes a picture's top edge face this way.
float TurnTo(GridPos direction) {
    if (direction.x != 0) return direction.x < 0 ? 90.f : 270.f;
    return direction.y < 0 ? 180.f : 0.f;
}

// The corner picture joins its left edge and its bottom edge, which is a quarter turn further.
float CornerTurn(const PathTile& tile) {
    const float entry = TurnTo(Reversed(tile.In)), exit = TurnTo(tile.Out);
    // Monsters moving down enter through the top edge, so entry is 0. If they leave to the right,
    // exit is 270 and the turn is 270 - 90 = 180, which brings the left and bottom edges to the
    // right and top. The remainder lets entry 270 match exit 0.
    return (std::fmod(entry + 90, 360.f) == exit ? entry : exit) - 90;
}

void SetPicture(const Node& tile, const std::string& name) {
    tile.Child("Picture")->Get<SpriteRenderer>()->Sprite = engine::Sprite::Find(name);
}

}   // namespace

// The opponent's half is the player's turned by 180°. Its cells keep their indexes and are listed in reverse.
class MapLayout::HalfBuilder {
public:
    HalfBuilder(MapLayout& layout, const MapDiagram& diagram, ECamp camp)
        : _layout(layout),
          _diagram(diagram),
          _isOwn(camp == ECamp::Player),
          _group(*layout.Object().Child(TileConfig::GroupName(camp))),
          _tiles(*_group.Child("TileBg")) {}

    void Build() {
        AddCells();
        for (int order = 0; order < int(_diagram.Path.size()); ++order) {
            AddGround(order);
            AddFloor(order);
        }
        for (GridPos gap : _diagram.Gaps) SetPicture(Add(*_layout.Ground, gap), "tile_gap");
        AddPathPoints();
        PlaceLandmarks();
        PlaceAreas();
    }

private:
    GridPos Turned(GridPos position) const { return _isOwn ? position : Reversed(position); }
    // Position (1, 2) gives the player (1.4, -4.4 + 2.8) = (1.4, -1.6) and the opponent (-1.4,
    // 1.6).
    Vector2 PointOf(GridPos position) const {
        const Vector2 own = ownMiddle + Vector2{float(position.x), float(position.y)} * tileSize;
        return _isOwn ? own : -own;
    }
    Vector2 Gate() const { return {PointOf(_diagram.Path.front().Position).x, 0}; }
    std::string Picture(const char* kind) const { return "tile_" + _layout.Theme + "_" + kind; }

    Node& Add(const engine::Template& tile, GridPos position) {
        Node& node = Scene::Copy(tile, &_tiles);
        node.SetLocalPosition(node.LocalPosition() + PointOf(position).WithZ());
        return node;
    }

    void AddCells() {
        std::vector<MapDiagram::Cell> cells = _diagram.Cells;
        // A half turn reverses reading order, so going backwards restores it on the opponent's
        // half. MapSystem::UpdateBlockPriority pairs mirrored cells by this order.
        if (!_isOwn) std::ranges::reverse(cells);
        for (const MapDiagram::Cell& cell : cells) {
            Node& node = Add(*_layout.Cell, cell.Position);
            node.SetName("Cell" + std::to_string(cell.Index()));
            SetPicture(node, Picture("cell"));
            TileConfig& config = *node.Get<TileConfig>();
            // The index comes from the unturned position: cell (1, 2) has index 1 + 200 * 2 = 401
            // on both halves, though the opponent's CellPos is (-1, -2).
            config.Index = cell.Index();
            config.Priority = cell.Priority;
            config.CellPos = Turned(cell.Position);
        }
    }

    void AddGround(int order) {
        PathTile tile = _diagram.Path[size_t(order)];
        Node& node = Add(*_layout.Ground, tile.Position);
        tile.In = Turned(tile.In);
        tile.Out = Turned(tile.Out);

        // Without a direction of arrival, monsters come out of a portal here; without one of
        // leaving, they go into a portal or have reached the captain.
        const bool isExit = tile.In == GridPos{}, isEnd = isExit || tile.Out == GridPos{};
        const bool isCorner = !isEnd && tile.In != tile.Out;
        SetPicture(node, Picture(isEnd ? "end" : isCorner ? "corner" : "path"));
        const float turn = isCorner ? CornerTurn(tile) : TurnTo(isExit ? tile.Out : Reversed(tile.In));
        node.Child("Picture")->SetLocalAngles({0, 0, turn});

        if (isExit || tile.Leave == MapDiagram::Step::Portal) node.Child("Portal")->SetShown(true);
        if (isEnd || isCorner) return;
        const bool isRamp = tile.Leave == MapDiagram::Step::Leap;
        Node& sign = *node.Child(isRamp ? "Ramp" : "Arrow");
        sign.SetShown(true);
        sign.SetLocalAngles({0, 0, TurnTo(tile.Out)});
        // Ramps aren't listed, so the wave leaves them unchanged. Arrows of equal order on the two
        // halves light up together.
        if (!isRamp) _layout._arrows.push_back({sign.Get<SpriteRenderer>(), order});
    }

    void AddFloor(int order) {
        const GridPos position = _diagram.Path[size_t(order)].Position;
        TileFloor& floor = *Add(*_layout.Floor, position).Get<TileFloor>();
        floor.Index = floor.PathOrder = order;
        floor.CellPos = Turned(position);
    }

    // Monsters walk straight from point to point, so only the tiles where something changes get one.
    void AddPathPoints() {
        // MapSystem reads the name "1" as the path's id. If "To" starts empty, names begin at
        // Path1, as PreparePaths adds Path0 at the gate.
        Node* parent = _group.Child("Paths/1/To");
        PathPoint* jumpsHere = nullptr;
        for (const PathTile& tile : _diagram.Path) {
            // A straight tile still needs a point where a jump lands, since the jump's LinkPoint
            // must refer to it. The captain's tile gets one because it has no direction of
            // leaving.
            if (!jumpsHere && tile.In == tile.Out && tile.Leave == MapDiagram::Step::Walk) continue;
            Node& node = Scene::Create("Path" + std::to_string(parent->ChildCount() + 1), parent);
            node.SetLocalPosition(PointOf(tile.Position).WithZ());
            PathPoint& point = node.Add<PathPoint>();
            if (jumpsHere) jumpsHere->LinkPoint = point;
            if (tile.Leave == MapDiagram::Step::Portal) point.PathType = PathPointType::Portal;
            if (tile.Leave == MapDiagram::Step::Leap) point.PathType = PathPointType::Across;
            jumpsHere = point.PathType == PathPointType::Normal ? nullptr : &point;
        }
    }

    void PlaceLandmarks() {
        const auto place = [&](const char* name, Vector2 point) {
            _group.Child(name)->SetLocalPosition(point.WithZ());
        };
        const Vector2 captain = PointOf(_diagram.Path.back().Position);
        place("Gate", Gate());
        place("Treasure", captain + treasureOffset);
        place("GOHP", captain + heartsOffset);
        // Subtracting the HUD's offset cancels it: the player's node stands 1 above the tile and
        // the opponent's 3 below, so both levels appear at the tile.
        place("Spawn", PointOf(_diagram.BesideCaptain) - (_isOwn ? ownPanelOffset : enemyPanelOffset));
    }

    // Returns the ends of the last part of the path that monsters walk straight on for at least two tiles.
    std::pair<Vector2, Vector2> HomeStretch() const {
        const std::vector<PathTile>& path = _diagram.Path;
        for (size_t last = path.size() - 1; last > 1; --last) {
            size_t first = last;
            // path[first].In is the direction of the step from first - 1 to first. If tiles 4, 5
            // and 6 are entered downwards and tile 3 from the side, first stops at 3, so the
            // corner counts as the start of a stretch of three steps.
            while (first > 0 && path[first - 1].Leave == MapDiagram::Step::Walk && path[first].In == path[last].In)
                --first;
            if (last - first >= 2) return {PointOf(path[first].Position), PointOf(path[last].Position)};
        }
        return {PointOf(path.front().Position), PointOf(path.front().Position)};
    }

    void PlaceAreas() {
        const Node& areas = *_layout.Object().Child(_isOwn ? "SkillPosition" : "SkillPositionPvp");
        areas.Child("100")->SetLocalPosition((-Gate()).WithZ());
        areas.Child("102")->SetLocalPosition(PointOf({}).WithZ());

        const auto [from, to] = HomeStretch();
        Node& stretch = *areas.Child("101");
        stretch.SetLocalPosition(((from + to) / 2).WithZ());
        // Half a tile is cut off at each end: three steps span 4.2 and leave 2.8. Across the path
        // the length is 0, so the minimum of 0.1 applies.
        const auto inner = [](float length) { return std::max(std::abs(length) - tileSize, 0.1f); };
        stretch.Get<SpriteRenderer>()->SetSize({inner(to.x - from.x), inner(to.y - from.y)});
    }

    MapLayout& _layout;
    const MapDiagram& _diagram;
    const bool _isOwn;
    // Must stay declared before _tiles, which is looked up below it: members are initialized in
    // order of declaration.
    Node& _group;
    Node& _tiles;
};

void MapLayout::OnCreated() {
    const MapDiagram diagram(Rows);
    AddScenery();
    HalfBuilder(*this, diagram, ECamp::Player).Build();
    HalfBuilder(*this, diagram, ECamp::Opponent).Build();
}

// A wave of light runs along the arrows, the way the monsters walk.
void MapLayout::OnFrame() {
    constexpr double tilesPerSecond = 4, waveLength = 7;
    // The remainder of a negative number would be negative, so whole waves are added first; they
    // don't shift the phase.
    const double front = engine::Clock::Time() * tilesPerSecond + double(_arrows.size()) * waveLength;
    for (const Arrow& arrow : _arrows) {
        const float behind = float(std::fmod(front - arrow.Order, waveLength));
        // An arrow peaks at 1 when the front is 1.5 tiles past it and rests at 0.5 from 3 tiles
        // on. At 0.75 tiles its alpha is 0.75.
        arrow.Image->Alpha = 0.5f + 0.5f * std::max(1 - std::abs(behind - 1.5f) / 1.5f, 0.f);
    }
}

void MapLayout::AddScenery() {
    if (!Scenery) return;
    const Node& scenery = Scene::Copy(*Scenery, &Object());
    // Scenery below a half's group moves with it, as when Mapconfig::PlayChangeRound slides
    // "GroupEnemy" away.
    if (Node* own = scenery.Child("Own")) own->SetParent(Object().Child("GroupPlayer"), false);
    if (Node* enemy = scenery.Child("Enemy")) enemy->SetParent(Object().Child("GroupEnemy"), false);
}

}   // namespace game::battle
