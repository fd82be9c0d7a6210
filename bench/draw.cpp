// A crowded battle at 1080 x 1920, made of the game's own models and effects: whole frames, with their animation.
// `bench_draw picture.png` also saves the last frame.
#include "LiveScreen.h"
#include "Ratio.h"

#include "app/Features.h"
#include "app/Game.h"
#include "engine/anim/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/draw/DrawThreads.h"
#include "engine/draw/pixel/PixelOps.h"
#include "engine/render/Camera.h"
#include "engine/render/FloatingTexts.h"
#include "engine/render/Particles.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/package/UiPackage.h"

#include <filesystem>

using namespace engine;

namespace {

// Fills one scene with floor tiles, heroes, walking monsters, bullets and hit effects, then times
// whole frames of it in a headless program. The constructor places the objects once; subscriptions
// in main call Step to move and trigger them and DrawHud to paint the buttons on top. main plays
// 60 frames as loading, 240 for the medians and then three zooms, and its exit code says whether
// the limits were kept. The Program has to exist before the battle, whose members already create
// nodes and look up pictures.
class Battle {
public:
    Battle() {
        _camera.Size = 12;
        _camera.Object().SetPosition({0, -1.5f, -10});
        Scene::Copy(*Assets::Load<Template>("Maps/Scenery/Harbour"));
        for (int i = 0; i < 70; ++i) AddSprite(i % 3 ? "tile_harbour_cell" : "tile_harbour_path", Cell(i), -150);
        const auto heroes = Assets::LoadAll<Template>("Models/Heros");
        // 7/4 spreads 40 heroes over the 70 cells without using one twice: 0, 1, 3, 5 and so on up
        // to 68.
        for (size_t i = 0; i < 40; ++i) _heroes.push_back(&Place(*heroes[i % heroes.size()], Cell(int(i * 7 / 4))));
        auto monsters = Assets::LoadAll<Template>("Models/Monsters");   // the five bosses come first
        // The shell has no life bar.
        std::erase_if(monsters, [](const auto& model) { return model.Location().find("1009") != std::string::npos; });
        // Skips the bosses and cycles through the rest, so more than five models have to be left
        // after the erasure.
        for (size_t i = 0; i < 100; ++i) {
            _monsters.push_back(
                {&Place(*monsters[5 + i % (monsters.size() - 5)], Anywhere()), _random.Direction() * 1.6f});
            _monsters.back().object->Get<Animator>()->SetBool("Walk", true);
        }
        const char* const shots[] = {"shot_stone", "shot_fish", "shot_rocket", "shot_knife", "shot_spine"};
        for (int i = 0; i < 1000; ++i)
            _bullets.push_back({&AddSprite(shots[i % 5], Anywhere(), 10), _random.Direction() * 7});
        const auto effects = Assets::LoadAll<Template>("Effects/Hit");
        for (size_t i = 0; i < 50; ++i) _effects.push_back(&Place(*effects[i % effects.size()], Anywhere()));
    }

    void Step() {
        ++_frame;
        for (Mover& monster : _monsters) Move(monster);
        for (Mover& bullet : _bullets) {
            Move(bullet);
            bullet.object->SetLocalAngles({0, 0, AngleOf(bullet.speed)});
        }
        // One hero a frame, in turn: with 40 of them, each attacks again after 40 frames.
        _heroes[_frame % _heroes.size()]->Get<Animator>()->SetTrigger("Attack");
        // Two of the 50 effects a frame: frame 27 takes numbers 2 and 27. Hiding and showing one
        // is what restarts it.
        for (size_t i = _frame % 25; i < _effects.size(); i += 25) {   // each starts again after 0.4 s
            _effects[i]->SetShown(false);
            _effects[i]->SetPosition(Anywhere().WithZ());
            _effects[i]->SetShown(true);
        }
        // A text lasts 0.8 s, or 48 frames at 60 a second, and five frames in eight spawn one: 48
        // * 5 / 8 = 30.
        if (_frame % 8 < 5) Hit(*_monsters[size_t(_random.Range(0, 100))].object);   // about 30 texts at a time
    }

    void DrawHud(Canvas& canvas) const {
        for (const float y : {20.f, 1560.f, 1740.f})
            for (const float x : {30.f, 380.f, 730.f}) {
                _button->Draw(canvas, {x, y, 320, 150});
                _label.Draw(canvas, x + 60, y + 40);
            }
    }

    Camera& Eye() { return _camera; }

private:
    // Speed is in units a second, as Move multiplies it by the frame's time.
    struct Mover {
        Node* object;
        Vector2 speed;
    };

    // Five rows of seven above the middle, and the same mirrored through the origin from 35 on:
    // cell 8 lies at (-2.8, 3), cell 43 at (2.8, -3).
    static Vector2 Cell(int i) {
        return Vector2{1.4f * float(i % 7 - 3), 1.6f + 1.4f * float(i / 7 % 5)} * (i < 35 ? 1.f : -1.f);
    }
    Vector2 Anywhere() { return {_random.Range(-4.9f, 4.9f), _random.Range(-7.9f, 7.9f)}; }

    static Node& Place(const Template& original, Vector2 place) {
        Node& object = Scene::Copy(original);
        object.SetPosition(place.WithZ());
        return object;
    }
    // The order also picks the layer: the floor's -150 goes to Default, the bullets' 10 to Combat.
    static Node& AddSprite(const char* name, Vector2 place, int order) {
        SpriteRenderer& sprite = Scene::Create(name).Add<SpriteRenderer>();
        sprite.Sprite = Sprite::Find(name);
        sprite.Layer = SortingLayer(order > 0 ? "Combat" : "Default");
        sprite.SortingOrder = order;
        sprite.Object().SetPosition(place.WithZ());
        return sprite.Object();
    }

    static void Move(Mover& mover) {
        const Vector2 place = mover.object->Position().Plane() + mover.speed * Clock::Dt();
        // Points the speed inwards instead of negating it, so an object that is still outside in
        // the next frame isn't turned outwards again. At x = 5 a speed of 7 becomes -7, and stays
        // -7 until it is back.
        if (std::abs(place.x) > 4.9f) mover.speed.x = std::copysign(mover.speed.x, -place.x);
        if (std::abs(place.y) > 7.9f) mover.speed.y = std::copysign(mover.speed.y, -place.y);
        mover.object->SetPosition(place.WithZ());
    }

    // Needs a life bar in the monster's model, which is why the constructor drops the one without.
    void Hit(Node& monster) {
        monster.Get<Animator>()->SetTrigger("Hit");
        SpriteRenderer& bar = *monster.Child("BloodBar/ValueSprite")->Get<SpriteRenderer>();
        bar.SetSize({_random.Range(0.05f, 0.4f), bar.Size().y});
        FloatingTexts::Spawn(_damage, monster.Position(), std::to_string(_random.Range(10, 999)));
    }

    Rng _random{1};
    size_t _frame = 0;
    Camera& _camera = Scene::Create("camera").Add<Camera>();
    std::vector<Node*> _heroes, _effects;
    std::vector<Mover> _monsters, _bullets;
    TemplatePtr _damage = Template::Read(
        R"({"TextMesh": {"Layer": "Combat", "SortingOrder": 100}, "FloatingText": {"Duration": 0.8}})", "Damage");
    PicturePtr _button = UiPackage::FindPicture("button_green");
    TextLayout _label{"Summon", TextStyle{.Size = 52, .Bold = true}};
};

}   // namespace

int main(int count, char** arguments) {
    RunOptions options = game::GameOptions();
    options.Headless = true;
    options.DataFolder = std::filesystem::temp_directory_path() / "r7-bench-draw";
    options.Start = game::RegisterFeatures;
    Program program(options);
    bench::LiveScreen screen;
    Battle battle;
    // Both lambdas hold the battle by reference; declared after it, the subscriptions are
    // destroyed before it.
    const Subscription steps = Loop::At(Step::Frame).Add([&] { battle.Step(); });
    const Subscription hud = Screen::AddPainter(Screen::Ui, [&](Canvas& canvas) { battle.DrawHud(canvas); });
    const auto play = [&](int frames) {
        for (int i = 0; i < frames; ++i) program.Frame();
        return screen.TakeCosts();
    };

    const bench::FrameCosts loading = play(60);
    // Background work left from loading would compete with the measured frames. The frame after
    // the wait is played apart and its costs are dropped.
    screen.Canvas().Threads()->WaitForBackground();
    play(1);
    const bench::FrameCosts steady = play(240);
    // The medians come from the steady frames alone; the zooms only count towards the longest
    // frame. The last zoom returns to the size of 12, so a saved picture shows the usual view.
    bench::FrameCosts all = steady;
    for (const float size : {9.f, 15.f, 12.f}) {
        TweenCameraSize(battle.Eye(), size, 0.5f);
        std::ranges::copy(play(60), std::back_inserter(all));
    }
    if (count > 1) SavePng(screen.Canvas().Result(), arguments[1]);

    using Cost = bench::FrameCost;
    std::printf("%s; main thread: %.1f ms a frame, at most %.1f while loading and %.1f afterwards\n",
                FastestPixelOps().Name, Median(steady, &Cost::MainThread), Longest(loading, &Cost::MainThread),
                Longest(all, &Cost::MainThread));
    bool isMet = bench::Report("a frame, processor time", Median(steady, &Cost::Processor), 10, "ms");
    // &= rather than && lets the later reports print even after a miss.
    isMet &= bench::Report("a frame, by the clock", Median(steady, &Cost::Clock), 5, "ms");
    isMet &= bench::Report("longest frame once loaded, zooms included", Longest(all, &Cost::Clock), 50, "ms");
    std::filesystem::remove_all(options.DataFolder);
    return isMet ? 0 : 1;
}
