/*
 * Follows a touch on the player's board from press to release. OnDown remembers the cell under the
 * pointer, OnMove tracks the cell that a drag has reached, and OnUp opens the cell's window for a
 * tap or lets Drop swap the two heroes. Cells are remembered by their floor nodes, which BlockOf
 * looks up on the current board at each use, so a floor that is no longer there is ignored.
 * EnterBattle subscribes to the gestures, and ExitBattle ends the subscriptions.
 */
#include "battle/board/InputManager.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/PathConfig.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/TileConfig.h"
#include "battle/skill/SkillComponent.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"
#include "engine/ui/UiRoot.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/input/InputController.h"
#include "framework/ui/BasePersenter.h"
#include "framework/ui/UIManager.h"

#include <cmath>
#include <numbers>

namespace game::battle {

using engine::Node;
using engine::Vector3;

namespace {

constexpr std::string_view FloorTag = "BagGridFloor";
constexpr float swapSeconds = 0.5f;

// Null without a battle or before it has a map, so callers check it first.
TileBlocks* PlayerBoard() {
    MapSystemBase* map = CurrentBattle() ? CurrentBattle()->GetMapSystem() : nullptr;
    return map ? &map->GetTileBlocksByCamp(ECamp::Player) : nullptr;
}

// Returns null unless it is one of the player's cells.
BattleBlock* BlockOf(const engine::Ref<Node>& floor) {
    return PlayerBoard() ? PlayerBoard()->GetBlockWithPos(floor.Get()) : nullptr;
}

BattleBlock* BlockAt(Vector3 point) {
    // The first floor found decides; if it belongs to the other side, BlockOf gives null.
    for (const engine::Collider* collider : engine::Physics::CollidersAt(point.Plane()))
        if (collider->Object().Tag() == FloorTag) return BlockOf(collider->Object());
    return nullptr;
}

// Two steps of the tutorial point at a cell, and their highlight lets touches through to it.
bool IsTouchForUi() {
    const engine::UiObject* touched = engine::UiRoot::Get().TouchTarget();
    const int step = BattleHooks::Ins().CurGuideId();
    // Outside these two steps, any touched UI object keeps the touch from the board.
    if (!touched || (step != GameConfig::Guide::Guide109 && step != GameConfig::Guide::Guide110)) return touched;
    const BasePersenter* detail = ZaveDedi::UIMgr().GetWindowWithName("XRoleDetail");
    return detail && touched->IsInside(detail->View());   // the buttons of a cell work as always
}

Node* CreateHidden(std::string_view name) {
    const auto* asset = AssetCacheManager::Ins()->GetAssets<engine::Template>(PathConfig::BattlePrefabPath(name));
    Node* node = asset ? &engine::Scene::Copy(*asset) : nullptr;
    if (node) node->SetShown(false);
    return node;
}

// Frames this cell and no other; null frames none.
void MarkBlock(const BattleBlock* marked) {
    if (!PlayerBoard()) return;
    for (const BattleBlock* block : PlayerBoard()->GetAllBlock())
        if (block->Tile) SetShown(block->Tile->Child("Rectangle"), block == marked);
}

engine::Tween Slide(const HeroEntity* hero, engine::Vector2 offset) {
    // A swap with an empty cell has only one hero to move; for the other, null gives an empty
    // tween.
    if (!hero || !hero->EntityObj) return {};
    return engine::TweenPosition(*hero->EntityObj, hero->Position() + offset.WithZ(), swapSeconds);
}

void SwapHeroes(TileBlocks& board, BattleBlock& from, BattleBlock& to) {
    // Both heroes are read first, because SetBlockHeros changes what the cells hold.
    HeroEntity *moved = from.HeroEntity, *other = to.HeroEntity;
    if (!moved || from.IsMerging || to.IsMerging) return;
    // The signs belong to the cells, not the heroes, so they stay hidden until the slide is over.
    for (BattleBlock* block : {&from, &to}) {
        block->HideStarLvSprite();
        block->UpdateSynthesisCanState(false);
    }
    // The callback refers to the board and both cells, so the tween is tied to the battle that
    // owns them.
    Slide(moved, to.Pos - from.Pos).OwnedBy(*from.Battle).OnDone([&board, &from, &to] {
        from.UpdateStartLvSprite();
        to.UpdateStartLvSprite();
        board.UpdateCanSynthesisState();
    });
    board.SetBlockHeros(&to, moved);
    Slide(other, from.Pos - to.Pos);
    board.SetBlockHeros(&from, other);
}

}   // namespace

InputManager::InputManager() : SharedManager(XManagerPriority::InputManager, "InputManager") {}

InputManager::~InputManager() = default;

void InputManager::EnterBattle() {
    if (engine::Camera* camera = engine::Camera::Main()) _controller = std::make_unique<InputController>(*camera);
    _draggedFloor = nullptr;
    if (!_dragLine) _dragLine = CreateHidden("MapBg/FloorMove");
    if (!_rangeMarker) _rangeMarker = CreateHidden("MapBg/SkillPrefab");

    namespace Gesture = EventConfig::SimGameInput;
    auto& bus = ZaveDedi::EventMgr();
    // Old subscriptions go first, or entering twice would handle each gesture twice.
    _gestures.clear();
    _gestures.push_back(bus.Add(Gesture::UpEvent, [this](const UpEvent& event) { OnUp(event.Pos); }));
    _gestures.push_back(bus.Add(Gesture::DownEvent, [this](const DownEvent& event) { OnDown(event.WPos); }));
    _gestures.push_back(bus.Add(Gesture::MoveEvent, [this](const MoveEvent& event) { OnMove(event.NewWPos); }));
    // A second finger ends the drag as a release would, including the swap.
    _gestures.push_back(bus.Add(Gesture::MultFingers, [this] { Drop(); }));
}

void InputManager::ExitBattle() {
    _gestures.clear();
    SetShown(_rangeMarker, false);
}

void InputManager::Tick() {
    if (_controller) _controller->Update();
    // The pirate's window also closes by itself.
    if (_rangeMarker && _rangeMarker->Shown() && !ZaveDedi::UIMgr().GetWindowWithName("XRoleDetail"))
        _rangeMarker->SetShown(false);
}

void InputManager::OnDown(Vector3 point) {
    SetShown(_rangeMarker, false);
    const BattleBlock* block = IsTouchForUi() ? nullptr : BlockAt(point);
    // A null floor makes OnMove and OnUp ignore the rest of this touch.
    _draggedFloor = block ? block->Tile : nullptr;
    _isDragging = false;
}

void InputManager::OnMove(Vector3 point) {
    const BattleBlock* from = BattleHooks::Ins().CombatCanDrag ? BlockOf(_draggedFloor) : nullptr;
    if (!from) return;
    SetShown(_draggedFloor->Child("Circle"), from->IsFull());

    // Away from the cells this is null and neither branch runs, so a release there still swaps
    // with the last cell reached.
    const BattleBlock* to = BlockAt(point);
    if (to == from) {
        // Back on its own cell, the drag loses its target and a release swaps nothing. _isDragging
        // stays set, so it doesn't count as a tap either.
        _lastFloor = nullptr;
        SetShown(_dragLine, false);
        MarkBlock(nullptr);
    } else if (to && from->IsFull() && to->Tile != _lastFloor) {
        _isDragging = true;
        _lastFloor = to->Tile;
        ShowDragLine(*from, *to);
        MarkBlock(to);
    }
}

void InputManager::OnUp(Vector3 point) {
    BattleBlock* block = BlockOf(_draggedFloor);
    if (!block) return;
    // Without CombatCanDrag, _isDragging stays false, and only the cell under the release tells a
    // tap from a touch that moved away.
    if (!_isDragging && BlockAt(point) == block) Select(*block);
    Drop();
}

void InputManager::Select(BattleBlock& block) {
    if (block.IsMerging) return;
    engine::UiRoot::Get().PlaySound("");   // the default sound of a button
    // Opens for an empty cell too, with a null hero; only the range marker needs one.
    ZaveDedi::UIMgr().ShowWindowWithName("XRoleDetail", {block.HeroEntity, &block});
    if (!block.HeroEntity || !_rangeMarker) return;
    // The range is a radius and the sprite's size a full width: a range of 2.5 gives 5.
    const float diameter = 2 * SkillComponent::Of(*block.HeroEntity).GetMaxAttackRange();
    _rangeMarker->SetPosition(block.Pos.WithZ());
    _rangeMarker->Get<engine::SpriteRenderer>()->SetSize({diameter, diameter});
    _rangeMarker->SetShown(true);
}

void InputManager::ShowDragLine(const BattleBlock& from, const BattleBlock& to) {
    if (!_dragLine) return;
    // From (0, 0) to (3, 4) the line is 5 long and turned by about 53 degrees; its thickness is
    // kept.
    const engine::Vector2 way = to.Pos - from.Pos;
    auto& sprite = *_dragLine->Child("Main")->Get<engine::SpriteRenderer>();
    sprite.SetSize({way.Length(), sprite.Size().y});
    _dragLine->SetPosition(from.Pos.WithZ());
    _dragLine->SetAngles({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
    _dragLine->SetShown(true);
}

void InputManager::Drop() {
    // Both floors are cleared as they are read, so a release that follows a second finger finds
    // nothing and can't swap the heroes back.
    BattleBlock* from = BlockOf(std::exchange(_draggedFloor, nullptr));
    BattleBlock* to = BlockOf(std::exchange(_lastFloor, nullptr));
    if (!from) return;
    if (to && to != from) SwapHeroes(*PlayerBoard(), *from, *to);
    SetShown(_dragLine, false);
    MarkBlock(nullptr);
    SetShown(from->Tile->Child("Circle"), false);
}

}   // namespace game::battle
