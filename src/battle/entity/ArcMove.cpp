/*
 * Plays an arc as two tweens over sampled points of a Bezier curve, split at the highest point so
 * that rise and fall can have their own times. DisplayMove sorts out the moves that aren't needed;
 * DoMove starts the tweens and returns at once with the time to wait.
 */
#include "battle/entity/ArcMove.h"

#include "battle/entity/CombatEntity.h"
#include "engine/math/Bezier.h"
#include "engine/scene/Node.h"
#include "engine/tween/NodeTweens.h"

#include <algorithm>

namespace game::battle::XCommonTools {

namespace {

constexpr float ID_HEIGHT = 3.5f;   // of the arc's control point above its higher end

float DoMove(CombatEntity& monster, engine::Vector3 target, float part1Time, float part2Time) {
    const engine::Vector3 start = monster.AnchorPosition();
    // Straight above the target, so the path ends steeply: from (0, 0) to (4, 2) it is (4, 5.5).
    const engine::Vector3 control{target.x, std::max(start.y, target.y) + ID_HEIGHT, 0};
    const std::vector<engine::Vector3> points = engine::BezierPoints(start, {control}, target, 10);
    auto top = std::ranges::max_element(points, {}, &engine::Vector3::y);
    if (top->y <= 0) top = points.begin();

    engine::Node& object = *monster.EntityObj;
    std::vector<engine::Tween> steps;
    steps.push_back(engine::TweenAlong(object, {points.begin(), top + 1}, part1Time).Ease(engine::EaseType::Linear));
    // Nothing is left for a second step if the top is the last point.
    if (top + 1 != points.end())
        steps.push_back(engine::TweenAlong(object, {top + 1, points.end()}, part2Time).Ease(engine::EaseType::Linear));
    engine::TweenSequence(std::move(steps)).OwnedBy(monster).OnDone([&object, target] { object.SetPosition(target); });
    // The wait runs 0.2 s past both parts: 0.3 and 0.4 give 0.9.
    return part1Time + part2Time + 0.2f;
}

}   // namespace

float DisplayMove(CombatEntity* monster, engine::Vector3 target, float part1Time, float part2Time) {
    if (!monster || !monster->EntityObj || Distance(monster->AnchorPosition(), target) <= 0.2f) return 0;
    return DoMove(*monster, target, part1Time, part2Time);
}

}   // namespace game::battle::XCommonTools
