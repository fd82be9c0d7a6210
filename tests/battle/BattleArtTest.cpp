#include "battle/effect/EffectManager.h"
#include "engine/anim/Skeleton.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "framework/table/Rows.h"
#include "support/BattleDriver.h"
#include "tables/EffectCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillCfg.h"
#include "tables/XMonsterCfg.h"

#include <gtest/gtest.h>

using namespace game;
using namespace game::battle;

namespace {

void ExpectModel(const std::string& address, std::initializer_list<const char*> clips) {
    const auto model = engine::Assets::Load<engine::Template>(address);
    ASSERT_TRUE(model) << address;
    engine::Node& object = engine::Scene::Copy(*model.Share());
    const auto* skeleton = object.Get<engine::Skeleton>();
    ASSERT_TRUE(skeleton) << address;
    for (const char* clip : clips) EXPECT_GT(skeleton->Duration(clip).value_or(0), 0) << address << " " << clip;
    engine::Scene::DestroyNow(&object);
}

}   // namespace

TEST(BattleArt, EveryRowHasItsModelEffectAndSound) {
    BattleDriver game;
    for (const HeroFightCfg& hero : AllRows<HeroFightCfg>())
        for (const auto& model : hero.HeroStarModel)
            ExpectModel("Models/Heros/" + std::string(model), {"idle", "attack", "hit", "dead"});
    for (const XMonsterCfg& monster : AllRows<XMonsterCfg>())
        ExpectModel("Models/Monsters/" + std::string(monster.MonsterModel), {"walk", "attack", "hit", "jump", "dead"});

    for (const SkillCfg& skill : AllRows<SkillCfg>())
        for (const std::string_view sound : {skill.SoundAttID, skill.SoundID})
            EXPECT_TRUE(sound.empty() || engine::Audio::ClipLength("Sound/" + std::string(sound)) > 0)
                << "skill " << skill.ID << " names no sound: " << sound;

    // An effect that is meant to end, but whose particles loop, would stay on the board.
    for (const EffectCfg& row : AllRows<EffectCfg>()) {
        const auto type = EffectType(row.Type);
        if (row.IsLoop || (type != EffectType::POINTONCE && type != EffectType::FOLLOWOBJ)) continue;
        const EffectRef effect = EffectManager::Ins()->GetEffect(row.ID);
        EXPECT_GT(effect->Duration, 100) << row.Path;
        EXPECT_LT(effect->Duration, 2000) << row.Path;
    }
}

TEST(BattleArt, EffectsOnTheOpponentsHalfAreFainter) {
    BattleDriver game;
    const auto alphaAt = [](float y) {
        constexpr int stoneHit = 210;
        const EffectRef effect = EffectManager::Ins()->ShowEffect(stoneHit, engine::Vector3{0, y, 0});
        const float alpha = effect->Eobj()->Get<engine::SortingGroup>()->Alpha;
        EffectManager::Ins()->ReleaseEffect(effect);
        return alpha;
    };
    EXPECT_LT(alphaAt(4), 1);
    EXPECT_EQ(alphaAt(-4), 1) << "the pooled effect is back at full strength";
}
