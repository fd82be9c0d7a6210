/*
 * Answers presses on heroes and monsters, and computes where heroes and monsters stand. OnFrame
 * turns a press into a world point, and OnPress looks up the colliders there to show a hero's
 * range or mark a monster; a release hides the range again. Separately, GenFloors calls
 * GenFloorsPoint to fill the points of one camp and then fits that camp's floor copies to them.
 * Points and floors are kept per camp, so laying out one camp leaves the other as it was.
 */
#include "battle/board/SpawnPoints.h"

#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/SkillComponent.h"
#include "data/DataManager.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Node;
using engine::Vector3;

namespace {

constexpr float flagWidth = 30;

// A node that isn't set counts as the origin.
Vector3 PositionOf(const Node* node) { return node ? node->Position() : Vector3{}; }

// Returns 0, −1, 1, −2, 2 and so on.
float Alternate(int index) { return float(index % 2 ? -(index + 1) / 2 : index / 2); }

}   // namespace

void SpawnPoints::OnFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    if (camera && engine::Input::PointerWentDown()) {
        const engine::Vector2 pointer = engine::Input::PointerPosition();
        OnPress(camera->ScreenToWorld({pointer.x, pointer.y}).Plane());
    }
    // This runs after the press, so a press and release within one frame end with the range
    // hidden. It doesn't depend on a camera.
    if (engine::Input::PointerWentUp()) SetHeroAttackRangeFlag(false, nullptr);
}

void SpawnPoints::SetHeroAttackRangeFlag(bool show, const Node* object) {
    if (!HeroAttackRangeFlag || !HeroAttackRangeDottedLine) return;
    // Hiding, a missing object and an object that isn't a hero all end in null and take the same
    // path below.
    const HeroEntity* hero = show && object ? AsHero(MonoComponent::EntityOf(*object)) : nullptr;
    HeroAttackRangeDottedLine->Object().SetShown(hero != nullptr);
    if (!hero) return HeroAttackRangeFlag->SetSize({flagWidth, 0});

    const float range = SkillComponent::Of(*hero).GetMaxAttackRange();
    // A range of 100 gives a flag 110 high at y 45 and a dotted line at y 55.
    HeroAttackRangeFlag->SetSize({flagWidth, range + 10});
    HeroAttackRangeFlag->Object().SetLocalPosition({0, range * 0.5f - 5, 0});
    HeroAttackRangeDottedLine->Object().SetLocalPosition({0, range * 0.5f + 5, 0});
}

Vector3 SpawnPoints::HeroYOffset() { return {0, DataManager::GlobalFloat("HeroYOffset"), 0}; }

void SpawnPoints::GenFloorsPoint(int count, ECamp camp) {
    // Up to 9 heroes get 3 by 3 places, up to 16 get 4 by 4, and more get 5 by 4. A count of 12
    // therefore yields 16 points.
    const int columns = count <= 9 ? 3 : count <= 16 ? 4 : 5, rows = std::min(columns, 4);
    const engine::Vector2 step = columns == 3 ? engine::Vector2{1.55f, 1.1f} : engine::Vector2{1.526f, 1.077f};
    // Four columns have no middle one, so half a step centres them: 0, -1, 1, -2 become 0.5, -0.5,
    // 1.5, -1.5.
    const float firstRow = columns == 3 ? 0 : 0.27f, shift = columns == 4 ? 0.5f : 0;
    // The player's rows go down from the middle point and the opponent's go up.
    const float away = camp == ECamp::Player ? -1 : 1;
    const Vector3 middle = PositionOf(camp == ECamp::Player ? HeroPoint.Get() : GetOpponentPoint());

    std::vector<Vector3>& points = SideOf(camp).Points;
    points.clear();
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            points.push_back(middle +
                             Vector3{(Alternate(column) + shift) * step.x, away * (float(row) * step.y - firstRow)});
}

void SpawnPoints::GenFloors(int count, std::span<const std::string> spriteNames, ECamp camp) {
    GenFloorsPoint(count, camp);
    const Node* original = (camp == ECamp::Player ? HeroFloor : OpponentFloor).Get();
    // Without a floor to copy, the grid points stay but the extra places at the end are not added.
    if (!original) return;

    // Floors are reused between calls. The list grows when needed, and surplus floors are hidden
    // below instead of removed.
    auto& [points, floors] = SideOf(camp);
    while (floors.size() < points.size()) floors.push_back(engine::Scene::Copy(*original, original->Parent()));
    for (size_t index = 0; index < floors.size(); ++index) {
        floors[index]->SetShown(index < points.size());
        if (index >= points.size()) continue;
        floors[index]->SetPosition(points[index]);
        auto* image = floors[index]->Get<engine::SpriteRenderer>();
        // Without sprite names the floor keeps the sprite it has, and no index is drawn from an
        // empty range.
        if (!image || spriteNames.empty()) continue;
        const int drawn = engine::SharedRandom().Range(0, int(spriteNames.size()));
        image->Sprite = engine::Sprite::Find(spriteNames[size_t(drawn)]);
    }
    // The grid ends at 20 places, so this adds points from the 21st hero on, beside the original
    // floor. For 22 heroes the offsets are 0 and -0.7. They come after the floor loop and so get
    // no floor.
    for (int extra = 0; int(points.size()) < count; ++extra)
        points.push_back(original->Position() + Vector3{Alternate(extra) * 0.7f});
}

Vector3 SpawnPoints::GetMonsterPoint() {
    // Gives an x from -4 to 4.
    const float x = (engine::SharedRandom().Range(0.f, 80.f) - 40) / 10;
    // The lanes take turns as 0, 1, 2, 0. The list needs three entries, since at() throws for a
    // missing one. Only y comes from the lane's node.
    return {x, PositionOf(MonsterPoint.at(_nextLane++ % 3).Get()).y, 0};
}

Vector3 SpawnPoints::GetArenaBossPoint() const { return PositionOf(ArenaBossPoint.Get()); }

Vector3 SpawnPoints::GetWallPoint() const { return PositionOf(WallPoint.Get()); }

// Of several monsters, the lowest is the one in front.
void SpawnPoints::OnPress(engine::Vector2 point) {
    const Node* lowest = nullptr;
    for (const engine::Collider* collider : engine::Physics::CollidersAt(point)) {
        const Node& object = collider->Object();
        if (object.Tag() == "Player") {
            SetHeroAttackRangeFlag(true, &object);
            // A hero ends the search, so later colliders at this point are not looked at.
            break;
        }
        if (object.Tag() == "Monster" && (!lowest || object.LocalPosition().y < lowest->LocalPosition().y))
            lowest = &object;
    }
    CombatEntity* monster = lowest ? MonoComponent::EntityOf(*lowest) : nullptr;
    if (!monster || monster->Type == EntityType::Summon) return;
    // Either attribute, if not 0, keeps the monster from being marked.
    if (monster->GetAttValue(AttrType::Conceal) == 0 && monster->GetAttValue(AttrType::Snake) == 0)
        monster->ShowAimEffect(true);
}

}   // namespace game::battle
