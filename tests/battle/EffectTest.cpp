#include "battle/bullet/GlobalShotManager.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/effect/BattleFeedback.h"
#include "battle/effect/DamageScript.h"
#include "battle/effect/DamageTextManager.h"
#include "battle/effect/DynamicResolution.h"
#include "battle/effect/EffectFactory.h"
#include "battle/effect/EffectHelper.h"
#include "battle/effect/EffectManager.h"
#include "battle/effect/EffectScripts.h"
#include "battle/effect/FlashEffect.h"
#include "battle/effect/ParabolaLine.h"
#include "battle/effect/TipsDocker.h"
#include "battle/effect/TweenGroup.h"
#include "data/player/SettingManager.h"
#include "engine/anim/Skeleton.h"
#include "engine/app/Graphics.h"
#include "engine/app/Screen.h"
#include "engine/draw/pixel/Pixels.h"
#include "engine/render/BleedOverlay.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/Scene.h"
#include "framework/table/Rows.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/TestTables.h"
#include "tables/EffectCfg.h"

#include <gtest/gtest.h>

#include <set>

using namespace std::chrono_literals;
using namespace engine;
using namespace game;
using namespace game::battle;

namespace {

constexpr int StoneHit = 210, Whirlpool = 185, ShareLine = 271, InkBlob = 274, NoSuchEffect = 99999;

struct Dummy final : EffectTarget {
    explicit Dummy(Vector3 position = {0, -3, 0}) { Body.SetPosition(position); }

    Life& TargetLife() override { return Lifetime; }
    Role TargetRole() const override { return Is; }
    bool IsOnPlayerSide() const override { return true; }
    bool IsTargetDead() const override { return IsDead; }
    Node* TargetObject() const override { return &Body; }
    Vector3 TargetHitPoint() const override { return Body.Position(); }

    Node& Body = Scene::Create("dummy");
    Role Is = Role::Monster;
    bool IsDead = false;
    Life Lifetime;
};

// The battle's three managers for effects, without a battle.
class EffectTest : public testing::Test {
protected:
    struct City : GameDriver {
        City() { EnterCity(); }
    };

    // Shows the queued texts, and returns all that can be seen.
    std::vector<std::string> ShownTexts() {
        texts.Tick();
        std::vector<std::string> shown;
        for (Node* root : {Scene::Find("DamageRoot(Clone)"), Scene::Find("Popup(Clone)"),
                           Scene::Find("PopupCrit(Clone)"), Scene::Find("AtkSpeed(Clone)")})
            if (root)
                for (const TextMesh* text : root->AllBelow<TextMesh>()) shown.push_back(text->Text);
        return shown;
    }

    City game;
    AssetCacheManager assets;
    EffectManager effects;
    DamageTextManager texts;
};

}   // namespace

TEST_F(EffectTest, EveryRowPlaysAndEnds) {
    Dummy from({0, 0, 0}), to({2, 0, 0});
    std::vector<std::pair<int, EffectRef>> plays;
    for (const EffectCfg& row : AllRows<EffectCfg>()) {
        const auto type = EffectType(row.Type);
        if (type == EffectType::NONE || type == EffectType::OTHER) continue;
        EffectArgs args = from.Body;
        if (type == EffectType::THUNDER) args = EffectBolt{{}, {2, 0, 0}};
        if (type == EffectType::LINE) args = EffectLine{from, to};
        if (type == EffectType::MOVETOWARDS) args = EffectFlight{{}, to, 0.5f};
        const EffectRef play = effects.ShowEffect(row.ID, args);
        ASSERT_TRUE(play) << row.ID;
        if (type != EffectType::LINE) plays.emplace_back(row.ID, play);
    }
    game.Step(4s);
    for (const auto& [id, play] : plays) {
        if (play) play->Stop();
        EXPECT_FALSE(play) << id;
    }
}

TEST_F(EffectTest, ALateReleaseLeavesTheNextPlayAlone) {
    effects.ShowBossDieEffect({});
    effects.ReleaseAllEffect();
    const EffectRef first = effects.ShowEffect(Whirlpool, Vector3());
    effects.ReleaseEffect(first);
    const EffectRef second = effects.ShowEffect(Whirlpool, Vector3());
    EXPECT_EQ(effects.Pool().ParkedCount(), 0);   // one node has served all three

    effects.ReleaseEffect(first);
    game.Step(3s);
    EXPECT_TRUE(second);
}

TEST_F(EffectTest, AMissingEffectIsReleasedAtOnceAndItsFlightStillArrives) {
    Dummy target;
    int arrivals = 0;
    ExpectLog("99999");
    for (int i = 0; i < 3; ++i)
        EXPECT_FALSE(effects.ShowEffect(NoSuchEffect, EffectFlight{{}, target, 1, [&] { ++arrivals; }}));
    EXPECT_EQ(arrivals, 3);
    EXPECT_EQ(effects.Pool().ParkedCount(), 1);
}

TEST_F(EffectTest, AFlightOnlyArrivesAtTheLifeThatItWasSentTo) {
    Dummy alive, dying, reused;
    std::string arrivals;
    for (const auto& [target, name] : {std::pair{&alive, 'a'}, {&dying, 'd'}, {&reused, 'r'}})
        effects.ShowEffect(InkBlob, EffectFlight{{}, target, 0.5f, [&, name = name] { arrivals += name; }});
    game.Step(200ms);
    dying.IsDead = true;
    reused.Lifetime.Renew();
    game.Step(1s);
    EXPECT_EQ(arrivals, "a");
    EXPECT_EQ(effects.Pool().InUseCount(), 0);
}

TEST_F(EffectTest, AReusedEffectIsAnimatedLikeANewOne) {
    const auto look = [&] {
        const EffectRef hit = effects.ShowEffect(StoneHit, Vector3());
        game.Step(100ms);
        std::vector<float> scales;
        for (const Renderer* part : hit->Object().AllBelow<Renderer>()) scales.push_back(part->Object().WorldScale().x);
        effects.ReleaseEffect(hit);
        return scales;
    };
    const std::vector<float> first = look();
    EXPECT_EQ(look(), first);
}

TEST_F(EffectTest, TheChainClosesWhenAMemberLeaves) {
    Dummy a({1, 0, 0}), b({2, 0, 0}), c({3, 0, 0}), d({4, 0, 0});
    const auto lines = [&] {
        std::string ends;
        for (const LineRenderer* line : effects.ShowRoot()->AllBelow<LineRenderer>())
            ends += std::to_string(int(line->Points[0].x)) + "-" + std::to_string(int(line->Points[1].x)) + " ";
        return ends;
    };
    for (Dummy* member : {&a, &b, &c, &d}) effects.AddShareLink(*member, ShareLine);
    EXPECT_EQ(lines(), "1-2 2-3 3-4 ");
    effects.RemoveShareLink(b);
    EXPECT_EQ(lines(), "1-3 3-4 ");
    effects.RemoveShareLink(a);
    EXPECT_EQ(lines(), "3-4 ");
    effects.ClearShareEffect();
    EXPECT_EQ(lines(), "");
}

TEST_F(EffectTest, HitsBecomeTexts) {
    using Role = EffectTarget::Role;
    const struct {
        int Damage;
        EHurtType Type;
        Role Target;
        std::vector<std::string> Shown;
    } cases[] = {{-12345, EHurtType::Damage, Role::Monster, {"12.3K"}},
                 {250, EHurtType::Damage, Role::Monster, {"+250"}},
                 {0, EHurtType::Damage, Role::Monster, {}},
                 {-80, EHurtType::Crit, Role::Monster, {"80"}},
                 {250, EHurtType::AtkSpeed, Role::Hero, {"2%"}},
                 {350, EHurtType::AtkSpeed, Role::Hero, {"4%"}},
                 {0, EHurtType::Unbeatable, Role::Monster, {"Immune"}},
                 {0, EHurtType::Unbeatable, Role::Hero, {}},
                 {0, EHurtType::ShieldHP, Role::Other, {}}};
    texts.EnterBattle();
    Dummy target;
    for (const auto& hit : cases) {
        target.Is = hit.Target;
        effects.ShowDamage(&target, hit.Damage, hit.Type);
        EXPECT_EQ(ShownTexts(), hit.Shown) << hit.Damage << " " << int(hit.Type);
        game.Step(1s);
    }

    engine::Node& root = *engine::Scene::Find("DamageRoot(Clone)");
    root.Get<DamageScript>()->SpawnSpritePopup({}, "1.5K", false, DamageTxtType::Hemophagia);
    EXPECT_EQ(ShownTexts(), std::vector<std::string>{"1.5K"});
    EXPECT_EQ(DamageScript::StringToSprite("5.K", {255, 0, 16, 255}),
              "<sprite=5 color=#FF0010><sprite=15 color=#FF0010><sprite=12 color=#FF0010>");
    auto& icon = Scene::Create("icon").Add<SpriteRenderer>();
    DamageScript::SetIcon(&icon, "icon_deepblue_spar");
    DamageScript::SetIcon(&icon, "");
    ASSERT_TRUE(icon.Sprite);
    EXPECT_EQ(std::max(icon.Size().x, icon.Size().y), 10);

    engine::Node& letter = root.Get<TipsDocker>()->AllocateChar();
    EXPECT_TRUE(TipsDocker::RecycleChar(letter));
    EXPECT_EQ(&root.Get<TipsDocker>()->AllocateChar(), &letter);
    TipsDocker::RecycleChar(letter);
    const Ref<Node> recycled = letter;
    root.Get<TipsDocker>()->Clear();
    game.Step(2s);
    EXPECT_FALSE(recycled);

    // On one spot, each finds a place of its own.
    for (int damage = 1; damage <= 9; ++damage) effects.ShowDamage(&target, -damage, EHurtType::Damage);
    EXPECT_EQ(ShownTexts().size(), 9u);
    const std::vector<TextMesh*> numbers = root.AllBelow<TextMesh>();
    for (size_t i = 1; i < numbers.size(); ++i) {
        const Vector3 apart = numbers[i]->Object().Position() - numbers[i - 1]->Object().Position();
        EXPECT_TRUE(std::abs(apart.x) > 0.2f || std::abs(apart.y) > 0.2f) << i;
    }
    game.Step(1s);

    for (int damage = 1; damage <= 40; ++damage)
        texts.ShowText({0, -2.f * float(damage), 0}, damage, DamageTxtType::Normal);
    const std::vector<std::string> burst = ShownTexts();
    EXPECT_EQ(burst.size(), 12u);
    EXPECT_EQ(burst.back(), "12");
    EXPECT_EQ(ShownTexts(), burst);
}

TEST_F(EffectTest, AWordIsLeftOutOnlyWhereItHasJustBeenShown) {
    const Dummy target, neighbour({0.3f, -3, 0});
    texts.EnterBattle();
    for (const auto& [at, word] : {std::pair{&target, "Blocked"}, {&target, "Blocked"}, {&neighbour, "Immune"}})
        texts.ShowDmgText(*at, word, DamageTxtType::ShieldHP);
    texts.Tick();
    std::vector<std::string> shown;
    while (Node* popup = Scene::Find("Popup(Clone)")) {
        shown.push_back(popup->AllBelow<TextMesh>().front()->Text);
        popup->SetName("seen");
    }
    EXPECT_EQ(std::set(shown.begin(), shown.end()), (std::set<std::string>{"Blocked", "Immune"}));
    EXPECT_EQ(shown.size(), 2u);
}

TEST_F(EffectTest, AFlashRestsAfterEachHitAndEndsWhenHidden) {
    Node& body = Scene::Create("body");
    Renderer& renderer = body.Add<TextMesh>();
    auto& flash = body.Add<FlashEffect>();
    const auto isLitAfterHit = [&] {
        flash.ShowFlash();
        return renderer.MaterialAt().Float("_IsFlash") > 0;
    };
    EXPECT_TRUE(isLitAfterHit());
    game.Step(500ms);
    EXPECT_FALSE(isLitAfterHit());
    game.Step(400ms);
    EXPECT_TRUE(isLitAfterHit());
    body.SetShown(false);
    EXPECT_EQ(renderer.MaterialAt().Float("_IsFlash"), 0);
}

TEST_F(EffectTest, ASpriteFlashTakesItsSpritesFromAnAtlas) {
    Node& body = Scene::Create("body");
    auto& sprite = body.Add<SpriteRenderer>();
    auto& flash = body.Add<SpriteFlash>();
    flash.Renderer = {sprite};
    flash.AtlasName = "Pictures/effects";
    flash.SpriteAtlasKey = {"1,fx_aim", "2,fx_guard", "bad"};
    flash.DefaultAtlasIndex = 1;
    flash.OnCreated();   // a template fills the fields before this call
    EXPECT_EQ(sprite.Sprite, Sprite::Find("fx_guard"));
    flash.ChangeSprite(3);
    EXPECT_EQ(sprite.Sprite, Sprite::Find("fx_guard"));
    flash.ResetSprite();   // takes the index as a key
    EXPECT_EQ(sprite.Sprite, Sprite::Find("fx_aim"));

    flash.ShowFlash();
    EXPECT_EQ(sprite.MaterialAt().Float("_IsFlash"), 1);
    game.Step(150ms);
    EXPECT_EQ(sprite.MaterialAt().Float("_IsFlash"), 0);
}

TEST_F(EffectTest, ADissolvedBodyIsWholeAgainAtTheEnd) {
    Dummy target;
    const Material& material = target.Body.Add<SpriteRenderer>().MaterialAt();
    const Task<> dissolve = effects.Dissolve(target);
    game.Step(650ms);
    EXPECT_EQ(material.Float("_DissolveEffect"), 1);
    EXPECT_NEAR(material.Float("_Clip"), 0.5, 0.05);
    game.Step(800ms);
    EXPECT_TRUE(dissolve.IsDone());
    EXPECT_EQ(material.Float("_DissolveEffect") + material.Float("_Clip"), 0);
}

TEST_F(EffectTest, ADissolveCanBeCutShort) {
    Dummy target;
    const Material& material = target.Body.Add<SpriteRenderer>().MaterialAt();
    {
        const Task<> dissolve = effects.Dissolve(target);
        game.Step(650ms);
    }
    const Task<> reset = effects.ResetDissolve(target);
    EXPECT_EQ(material.Float("_DissolveEffect") + material.Float("_Clip"), 0);
}

TEST_F(EffectTest, ALightFollowsThePointerAtItsOwnDepth) {
    Node& light = Scene::Create("light");
    light.SetPosition({0, 0, 2});
    game.Tap(300, 960);
    light.Add<LightFollow>().SetPosition(LightFollow::GetMousePosition().WithZ());
    EXPECT_NEAR(Camera::Main()->WorldToScreen(light.Position()).x, 300, 1);
    EXPECT_EQ(light.Position().z, 2);
}

TEST_F(EffectTest, TheDevelopersFiguresAreDrawnOverTheGame) {
    const auto countInCorner = [&](Color color) {
        game.Frame();
        const Pixels picture = Screen::Picture();
        int count = 0;
        for (int y = 0; y < 300; ++y)
            for (int x = 0; x < 300; ++x) count += picture.At(x, y) == color;
        return count;
    };
    constexpr Color pink{255, 0, 255, 255};
    auto& rate = Scene::Create("rate").Add<FPSTool>();
    rate.FontColor = {255, 0, 255, 0};   // its alpha is ignored
    EXPECT_GT(countInCorner(pink), 0);
    rate.IsShow = false;
    EXPECT_EQ(countInCorner(pink), 0);

    const int white = countInCorner(White);
    Scene::Create("shots").Add<OnScreenDisplay>();
    EXPECT_GT(countInCorner(White), white + 200);
}

TEST_F(EffectTest, AllShareOneAimMarkerButEachHasItsOwnShield) {
    Dummy first({1, 0, 0}), second({2, 0, 0});
    auto &firstHelper = first.Body.Add<EffectHelper>(), &secondHelper = second.Body.Add<EffectHelper>();
    firstHelper.ShowAimEffect(true);
    secondHelper.ShowAimEffect(true);
    game.Frame();
    const auto markers = effects.ShowRoot()->AllBelow<EffectFllowHelper>();
    ASSERT_EQ(markers.size(), 1u);
    EXPECT_EQ(markers[0]->Object().Position().x, 2);
    firstHelper.OnRelease();            // it dies
    firstHelper.ShowAimEffect(false);   // and is born again
    EXPECT_EQ(markers[0]->Object().Parent(), effects.ShowRoot()) << "it is the second's now";
    secondHelper.OnRelease();
    EXPECT_EQ(markers[0]->Object().Parent(), effects.HideRoot());

    secondHelper.ShowShieldEffect(false, 1);
    for (const float scale : {1.f, 2.f}) firstHelper.ShowShieldEffect(true, scale);
    const auto shields = first.Body.AllBelow<EffectFllowHelper>();
    ASSERT_EQ(shields.size(), 1u);
    EXPECT_EQ(shields[0]->Object().LocalScale().x, 2);
    firstHelper.ShowShieldEffect(false, 1);
    EXPECT_FALSE(shields[0]->Object().Shown());
    EXPECT_FALSE(second.Body.Child("ShieldEffect"));
}

TEST_F(EffectTest, ABoltKeepsBothItsColours) {
    auto& bolt = Scene::Create("bolt").Add<engine::LightningBolt>();
    bolt.EndColor = {255, 0, 0, 255};
    bolt.Strike({}, {1, 0, 0}, 1);
    game.Step(0.1s);
    EXPECT_EQ(bolt.StartColor, engine::White);
    EXPECT_EQ(bolt.EndColor, (engine::Color{255, 0, 0, 255}));
}

TEST_F(EffectTest, TheEffectsOutsideThePoolExist) {
    Node& parent = Scene::Create("parent");
    EXPECT_TRUE(EffectFactory::CreateCobwebBindingEffect(&parent));
    EXPECT_TRUE(EffectFactory::CreateBuffLinkEffect(&parent));
    EXPECT_TRUE(EffectFactory::CreateCommEffectGO("Effects/Hit/Stone", &parent));
    ExpectLog("Effects/Nothing");
    EXPECT_FALSE(EffectFactory::CreateCommEffectGO("Effects/Nothing", &parent));
}

TEST_F(EffectTest, SmallScriptsMoveTheirObjects) {
    Node& body = Scene::Create("body");
    Scene::Create("eff", &body).SetPosition({3, 4, 0});
    body.Add<Skeleton>();
    Node& light = Scene::Create("light", &body);
    light.Add<LightScale>();
    Node& flag = Scene::Create("flag");
    flag.SetLocalScale({1, 0, 1});
    flag.Add<FlagEffect>();
    const Material& texture = flag.Add<SpriteRenderer>().MaterialAt();
    flag.Add<UVscroll>();

    game.Step(250ms);
    EXPECT_NEAR(light.LocalScale().x, 1.25, 0.02);
    EXPECT_EQ(light.Position(), (Vector3{3, 4, 0}));
    const float offset = texture.TextureOffset("_MainTex").x;
    game.Step(250ms);
    EXPECT_NEAR(light.LocalScale().x, 1, 0.04);
    EXPECT_EQ(flag.LocalScale().y, 1);
    EXPECT_NEAR(texture.TextureOffset("_MainTex").x - offset, 0.125, 0.01);
}

TEST_F(EffectTest, AHurtDrawsBloodAndABossObeysTheSoundSwitch) {
    Node& scenery = Scene::Create("scenery");
    scenery.Add<BattleEffectComponent>().PlayHurt(50, 100);
    EXPECT_FLOAT_EQ(BleedOverlay::Amount(), 0.5f);
    EXPECT_FLOAT_EQ(BleedOverlay::Minimum(), 0.2f);

    auto& player = scenery.Add<FeedbackPlayer>();
    player.Feedbacks.resize(2);
    auto& boss = scenery.Add<ArenaBossEffectComponent>();
    boss.FBOnSkill = player;
    SettingManager::Ins().SetEftActive(false);
    boss.OnSkill();
    EXPECT_TRUE(player.IsPlaying());
    EXPECT_FALSE(player.Feedbacks[1].Active);
}

TEST_F(EffectTest, TheMapAndABossShakeTheScreen) {
    Node& scenery = Scene::Create("scenery");
    auto &map = scenery.Add<FeedbackPlayer>(), &boss = scenery.Add<FeedbackPlayer>();
    for (FeedbackPlayer* player : {&map, &boss}) player->Feedbacks.resize(1);
    scenery.Add<BattleEffectComponent>().FShake = map;
    scenery.Add<ArenaBossEffectComponent>().FBShake = boss;
    scenery.Get<BattleEffectComponent>()->Shake();
    EXPECT_TRUE(map.IsPlaying() && !boss.IsPlaying());
    scenery.Send("Shake");   // as the boss's animation does
    EXPECT_TRUE(boss.IsPlaying());
}

TEST_F(EffectTest, WithoutFrameTimingsOnlyTheQualityLevelFalls) {
    Graphics::SetQualityLevel(3);
    const int width = Screen::Width();
    for (RenderScale* scale : {&DynamicResolution::Scale(), &DynamicResolutionGL::Scale()}) {
        Node& watcher = Scene::Create("watcher");
        if (scale == &DynamicResolution::Scale())
            watcher.Add<DynamicResolution>();
        else
            watcher.Add<DynamicResolutionGL>();
        EXPECT_TRUE(scale->IsSupportedOnPlatform());
        game.Step(200ms);
        scale->Enable();
        EXPECT_FALSE(scale->IsEnabled() || scale->IsSupportedOnPlatform());
        EXPECT_EQ(Graphics::QualityLevel(), 1);
        EXPECT_EQ(Screen::Width(), width);
        Scene::Destroy(&watcher);
        game.Step(100ms);
        EXPECT_EQ(Graphics::QualityLevel(), 3);
    }
}

TEST_F(EffectTest, WeaponsAreLoadedAhead) {
    const TestTables tables{{"Weapon", "ID^WeaponModel\n\n1^Hook\n"}};
    const auto place = [](int x) {
        Assets::AddBuiltIn("Models/Weapons/Hook.template.json", "{\"Position\": [" + std::to_string(x) + ", 0]}");
    };
    place(1);
    assets.PreLoadWeaponAsset();
    place(2);
    Assets::UnloadUnused();
    EXPECT_EQ(assets.GetAssets<Template>("XGame/Prefabs/Weapons/Hook.prefab")->Root().LocalPosition().x, 1);
}

TEST_F(EffectTest, AThrowArcsAndLandsOnce) {
    Node& stone = Scene::Create("stone");
    int landings = 0;
    stone.Add<ParabolaLine>().StartThrow({}, {10, 0, 0}, [&] { ++landings; });
    game.Step(1s);
    EXPECT_NEAR(stone.Position().x, 5, 0.2);
    EXPECT_NEAR(stone.Position().y, 30, 0.2);
    game.Step(1100ms);
    EXPECT_EQ(landings, 1);
    game.Step(2s);
    EXPECT_EQ(landings, 1);
}

TEST(TweenGroup, InterpolatesTheChosenComponentsAndHoldsMissingKeys) {
    TweenGroup group({0, 0.5f, 1});
    group.SetValues({1, 1, 0}, {});
    EXPECT_FLOAT_EQ(group.GetValueAtPrecent(0.25f), 1);
    EXPECT_FLOAT_EQ(group.GetValueAtPrecent(0.75f), 0.5f);
    EXPECT_FLOAT_EQ(group.GetValueAtPrecent(1), 0);
    group.SetTimeScale(4);
    EXPECT_FLOAT_EQ(group.GetValueAtTime(3), 0.5f);
    EXPECT_FLOAT_EQ(group.GetValueAtTime(9), 0);

    group.SetVectors({{0, 0, 0}, {8, 8, 8}}, {EaseType::QuadIn}, RankV1);
    EXPECT_EQ(group.GetVectorAtPrecent(0.25f, {5, 5, 5}), (Vector3{5, 2, 5}));
    EXPECT_EQ(group.GetVectorAtPrecent(0.9f, {5, 5, 5}), (Vector3{5, 8, 5}));
    EXPECT_EQ(group.GetVectorAtTime(1, {5, 5, 5}), (Vector3{5, 2, 5}));
    group.SetColors({Black, White}, {});
    EXPECT_EQ(group.GetColorAtTime(2, Transparent), White);
}

TEST(RenderScale, FallsAtOnceAndRisesSlowly) {
    RenderScale scale;
    EXPECT_TRUE(scale.Step(20));
    EXPECT_NEAR(scale.CurrentScaleFactor(), 0.8, 1e-4);
    int samples = 1;
    while (!scale.Step(12)) ++samples;
    EXPECT_EQ(samples, 118);   // 10 points for the faster frame, then 3 for each
    EXPECT_NEAR(scale.CurrentScaleFactor(), 0.8206, 1e-4);

    scale.SetTargetFramerate(30);
    EXPECT_FALSE(scale.Step(20));
    EXPECT_EQ(scale.CurrentScaleFactor(), 1);
}
