/*
 * Checks how a skill picks targets in its sight. One pirate, four monsters and a rock are set up
 * once, then SelectInSight runs with different orders, counts and owners, and its exact lists are
 * compared.
 */
#include "battle/skill/SightSelector.h"

#include "SkillBench.h"
#include "battle/core/LayerUtility.h"
#include "battle/skill/CollisionSkill.h"
#include "engine/physics/Collider.h"
#include "tables/SkillCfg.h"

namespace skill_test {
namespace {

TEST(SightSelector, TakesOnlyThoseInRangeThatNoObstacleHides) {
    Cells cells;
    SkillBench game;
    HeroEntity& polly = game.Passive();
    const auto dummy = [&](Vector3 offset, int life) { return &game.Dummy(polly.Position() + offset, life); };
    CombatEntity *const nearest = dummy({1, 0, 0}, 900), *const weakest = dummy({0, 2, 0}, 500);
    dummy({0, 4, 0}, 10);    // too far
    dummy({-2, 0, 0}, 10);   // behind the rock
    engine::Node& rock = engine::Scene::Create("Rock");
    rock.SetLayer(LayerUtility::ObstacleLayer());
    rock.SetPosition(polly.Position() + Vector3{-1, 0, 0});
    rock.Add<engine::CircleCollider>().Radius = 0.3f;
    game.Frame();

    const auto select = [&](CombatEntity& owner, SightOrder order, int count) {
        SkillCfg row{};
        row.AttRange = 3;
        row.FilterCondition = cells({count});
        std::vector<CombatEntity*> found;
        for (const EntityRef& target : SelectInSight(CollisionSkill(row, owner), order)) found.push_back(target.Get());
        return found;
    };
    // 99 asks for more than the two that qualify, so both come, at distances 1 and 2.
    EXPECT_EQ(select(polly, SightOrder::MinDistance, 99), (std::vector{nearest, weakest}));
    // The two excluded monsters have 10 life each, so one of them would win here if range or rock
    // were ignored.
    EXPECT_EQ(select(polly, SightOrder::MinHp, 1), std::vector{weakest});
    EXPECT_EQ(select(polly, SightOrder::Random, 5).size(), 2u);
    // For a monster only the pirate counts, though the weakest one is also within 3.
    EXPECT_EQ(select(*nearest, SightOrder::Random, 1), std::vector<CombatEntity*>{&polly});
}

}   // namespace
}   // namespace skill_test
