// What a ladder battle costs: its frames, headless and drawn, its attribute writes, building its waves, and loading it.
#include "Allocations.h"
#include "LiveScreen.h"
#include "Ratio.h"

#include "battle/XScene.h"
#include "battle/core/BattleProbe.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/app/Screen.h"
#include "engine/core/Log.h"
#include "engine/core/value/Value.h"
#include "engine/diagnostics/Counts.h"
#include "engine/draw/DrawThreads.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "framework/ZaveDedi.h"
#include "framework/pool/NodePool.h"
#include "framework/scene/SceneManager.h"
#include "support/Duel.h"

#include <array>
#include <bitset>
#include <numeric>

using namespace game;
using namespace game::battle;

namespace {

// The processor time of this thread, which other programs don't lengthen.
template <class Function>
double WorkMs(Function function) {
    const double start = bench::LiveScreen::Now().MainThread;
    function();
    return bench::LiveScreen::Now().MainThread - start;
}

double MedianOf(std::vector<double> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

// The median processor time of one call.
template <class Function>
double WorkNs(int callsPerRound, Function function) {
    const auto round = [&] {
        for (int call = 0; call < callsPerRound; ++call) function();
    };
    std::vector<double> times(15);
    for (double& time : times) time = WorkMs(round) * 1e6 / callsPerRound;
    return MedianOf(times);
}

// The floor for a frame: 1,000 bullets fly among 100 moving targets on a plain grid, and each new contact is counted.
class BulletGrid {
public:
    BulletGrid() {
        engine::Rng random(1);
        for (size_t i = 0; i < _things.size(); ++i) {
            const float radius = RadiusOf(i);
            _things[i].Position = {random.Range(radius, Width - radius), random.Range(radius, Height - radius)};
            _things[i].Step =
                random.Direction() * (i < Targets ? random.Range(50.f, 150.f) : random.Range(300.f, 800.f)) / 60;
        }
    }

    void Step() {
        for (size_t i = 0; i < _things.size(); ++i) {
            Move(_things[i].Position.x, _things[i].Step.x, RadiusOf(i), Width);
            Move(_things[i].Position.y, _things[i].Step.y, RadiusOf(i), Height);
        }
        for (std::vector<size_t>& cell : _cells) cell.clear();
        for (size_t target = 0; target < Targets; ++target) {
            const engine::Vector2 at = _things[target].Position;
            for (size_t y = CellOf(at.y - Reach, Rows); y <= CellOf(at.y + Reach, Rows); ++y)
                for (size_t x = CellOf(at.x - Reach, Columns); x <= CellOf(at.x + Reach, Columns); ++x)
                    _cells[y * Columns + x].push_back(target);
        }
        for (size_t i = Targets; i < _things.size(); ++i) {
            Thing& bullet = _things[i];
            std::bitset<Targets> touched;
            for (size_t target : _cells[size_t(bullet.Position.y / Cell) * Columns + size_t(bullet.Position.x / Cell)])
                if ((bullet.Position - _things[target].Position).LengthSquared() <= Reach * Reach)
                    touched[target] = true;
            _contacts += (touched & ~bullet.Touched).any();
            bullet.Touched = touched;
        }
        bench::Keep(_contacts);
    }

private:
    static constexpr size_t Targets = 100, Bullets = 1000, Columns = 9, Rows = 16;
    static constexpr float Width = 720, Height = 1280, Cell = 80, Reach = 45;

    struct Thing {
        engine::Vector2 Position, Step;
        std::bitset<Targets> Touched;
    };

    static float RadiusOf(size_t index) { return index < Targets ? 35 : 10; }
    static size_t CellOf(float at, size_t count) { return size_t(std::clamp(int(at / Cell), 0, int(count) - 1)); }
    static void Move(float& at, float& step, float radius, float end) {
        if (at + step < radius || at + step > end - radius)
            step = -step;
        else
            at += step;
    }

    std::array<Thing, Targets + Bullets> _things;
    std::array<std::vector<size_t>, Columns * Rows> _cells;
    size_t _contacts = 0;
};

// The floor for an attribute write: an array store, and a list of listeners that may change while it is called.
double FloorWriteNs() {
    constexpr size_t entities = 140, attributes = 32;
    using Listener = void (*)(double&, float, float);
    std::vector<float> values(entities * attributes);
    std::vector<std::vector<Listener>> listeners(attributes, {[](double& sum, float a, float b) { sum += b - a; }});
    double sum = 0;
    size_t i = 0, depth = 0;
    return WorkNs(200000, [&] {
        ++i;
        float& value = values[i % entities * attributes + i % attributes];
        const float before = std::exchange(value, float(i));
        const std::vector<Listener>& list = listeners[i % attributes];
        bench::Keep(++depth);
        for (size_t n = list.size(); n-- > 0;)
            if (list[n]) list[n](sum, before, value);
        bench::Keep(--depth);
    });
}

bool MeasureAttributeWrite(BattleDriver& game) {
    HeroEntity& hero = game.Place(ECamp::Player, 200, 501001);
    int heard = 0, value = 0;
    const engine::Subscription listening = ZaveDedi::StrEventMgr().Add(
        AttributeComponent::ChangeEvent(hero.InsID, AttrType::DmgInc), [&](const engine::Args&) { ++heard; });
    const double write =
        WorkNs(200000, [&] { hero.AttrComponent->SetValue(AttrType::DmgInc, {.Override = float(++value & 1023)}); });
    const double floor = FloorWriteNs();
    std::printf("     an attribute write: %.1f ns, its floor: %.1f ns\n", write, floor);
    return bench::Report("attribute write with one listener", write / floor, 5, "x floor") && heard == value;
}

// The frame in which both sides' full boards become waves. The first turn's has to make its monsters.
bool MeasureWaves(BattleDriver& game) {
    for (ECamp camp : {ECamp::Player, ECamp::Opponent})
        while (const BattleBlock* cell = game.Battle().GetMapSystem()->GetPriorityBlock(camp))
            game.Place(camp, cell->Index, 502001);
    std::vector<double> times;
    for (int turn = 0; turn < 4; ++turn) {
        game.Battle().GMEndWave();
        double last = 0;
        while (game.Entities().GetMonsterNum() == 0) last = WorkMs([&] { game.Frame(); });
        times.push_back(last);
        for (ECamp camp : {ECamp::Player, ECamp::Opponent}) game.Entities().SetCampAllMonsterDead(camp);
        game.FinishTurn();
    }
    const bool isFirstMet = bench::Report("building 30 monsters, first turn", times.front(), 2, "ms");
    return bench::Report("building 30 monsters, later turns", MedianOf(times), 2, "ms") && isFirstMet;
}

bool MeasureWholeBattles(BattleDriver& game) {
    double totalMs = 0, frames = 0, quietFrames = 0;
    for (uint64_t seed = 1; seed <= 5; ++seed) {
        game.LeaveBattle();
        game.StartBattle({.Seed = seed, .IsComputerOn = true, .IsPlayerScripted = true});
        totalMs += WorkMs([&] {
            for (; !game.Battle().IsFinished(); ++frames) {
                const size_t before = bench::allocations;
                game.Frame();
                quietFrames += bench::allocations == before;
            }
        });
        // These must be the same in every build.
        const HeroStatisticsManager& statistics = *HeroStatisticsManager::Ins();
        std::printf("     seed %d: %d turns, hearts %d:%d, damage %d:%d\n", int(seed), game.Battle().GetCurrTurnNum(),
                    game.Battle().PlayerHp(), game.Battle().OpponentHp(),
                    statistics.GetStatisticsData(true).TotalDamage, statistics.GetStatisticsData(false).TotalDamage);
    }
    BulletGrid grid;
    const double frameUs = totalMs * 1000 / frames, floorUs = WorkNs(200, [&] { grid.Step(); }) / 1000;
    std::printf("     a frame: %.1f us, the grid's step: %.1f us; %.0f times real time; %.0f%% of frames allocate\n",
                frameUs, floorUs, 1e6 / 60 / frameUs, 100 - 100 * quietFrames / frames);
    return bench::Report("average frame of a whole battle", frameUs / floorUs, 3, "x floor");
}

// A lobby of eight has three side battles beside the player's. The slowest frames are those that pair it again.
bool MeasureAutoChess(BattleDriver& game) {
    game.LeaveBattle();
    game.StartBattle({.IsComputerOn = true, .IsPlayerScripted = true, .LobbyOpponents = 7});
    std::vector<double> times;
    while (!game.Battle().IsFinished()) times.push_back(WorkMs([&] { game.Frame(); }));
    BulletGrid grid;
    const double frameUs = std::reduce(times.begin(), times.end()) * 1000 / double(times.size());
    const double floorUs = WorkNs(200, [&] { grid.Step(); }) / 1000;
    std::printf("     a frame of auto-chess: %.1f us over %d turns\n", frameUs, game.Battle().GetCurrTurnNum());
    const bool isQuick = bench::Report("average frame of auto-chess", frameUs / floorUs, 3, "x floor");
    return bench::Report("slowest frame of auto-chess", std::ranges::max(times), 16, "ms") && isQuick;
}

void DrawFrame(BattleDriver& game, engine::Canvas& canvas) {
    game.Frame();
    canvas.Begin(engine::Black);
    engine::Screen::Paint(canvas);
    canvas.Finish();
}

// Counts what has ever been made, of the things that a frame may need memory for: scene objects, which the pools keep
// afterwards, and painted images, such as that of a new number.
std::pair<uint64_t, uint64_t> ThingsMade() {
    static uint64_t probes = 0;
    ++probes;
    engine::Node& probe = engine::Scene::Create("probe");
    const uint64_t objects = probe.Age();
    engine::Scene::DestroyNow(&probe);
    return {objects - probes, engine::MakeImage(engine::Pixels(1, 1))->Number() - probes};
}

// Thirty pirates of all kinds shoot at thirty marching monsters and bosses, and every frame is drawn. A frame is steady
// unless it makes a scene object, which a pool keeps from then on, or has a new image painted. So casts, shots, hits,
// buffs, effects and sounds belong to steady frames, and so do the births and deaths of monsters.
bool MeasureSteadyFrames(BattleDriver& game) {
    game.LeaveBattle();
    game.StartBattle();
    for (int index = 0; index < 15; ++index) {
        for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
            const int cell = game.Battle().GetMapSystem()->GetPriorityBlock(camp)->Index;
            game.Place(camp, cell, 501001 + index % 13 * 1000, 2 + index % 4);
            game.Send(camp, index == 0 ? 4010050 : 5210013 + index % 12 * 10000, 100000000, 0.1f);
        }
        game.Step(std::chrono::milliseconds(400));
    }
    engine::Canvas canvas(engine::Screen::Width(), engine::Screen::Height());
    canvas.UseThreads();
    game.Step(std::chrono::seconds(40));   // for the pools to fill

    constexpr int warmUpFrames = 600, frames = 1200;
    int casts = 0, steadyFrames = 0, steadyCasts = 0, allocatingFrames = 0;
    BattleProbe::Ins().SkillCast = [&](int) { ++casts; };
    for (int frame = -warmUpFrames; frame < frames; ++frame) {
        const auto before = ThingsMade();
        const size_t start = bench::allocations;
        casts = 0;
        DrawFrame(game, canvas);
        const bool hasAllocated = bench::allocations != start;
        canvas.Threads()->WaitForBackground();
        if (frame < 0 || ThingsMade() != before) continue;
        ++steadyFrames;
        steadyCasts += casts;
        allocatingFrames += hasAllocated;
    }
    BattleProbe::Ins() = {};
    std::printf("     %d of %d drawn frames of a full fight are steady, with %d casts\n", steadyFrames, frames,
                steadyCasts);
    const bool isBroad = bench::Report("frames that are not steady", 100 - 100.0 * steadyFrames / frames, 25, "%");
    return bench::Report("steady frames that ask for memory", allocatingFrames, 0, "") && isBroad;
}

// Returns what the frames of a duel cost, with its pauses and the windows that the player opens. It stops after
// `mostFrames` of them.
bench::FrameCosts DrawDuel(uint64_t seed, size_t mostFrames) {
    std::optional<bench::LiveScreen> screen;
    bench::FrameCosts frames;
    Play(Duel::Even(seed), [&](BattleDriver& game) {
        if (!screen) screen.emplace();
        const bench::FrameCosts last = screen->TakeCosts();
        frames.insert(frames.end(), last.begin(), last.end());
        const bool isOver = frames.size() >= mostFrames || game.Battle().IsFinished();
        if (isOver) screen.reset();
        return !isOver;
    });
    return frames;
}

// Finds the duel with the most shots and effects at one time, and plays it again in real time with every frame drawn.
bool MeasureBusiestBattle() {
    struct {
        uint64_t Seed = 0;
        int Things = 0;
    } busiest;
    for (uint64_t seed = 1; seed <= 10; ++seed) {
        Play(Duel::Even(seed), [&](BattleDriver&) {
            const int things = engine::Physics::ColliderCount() + EffectManager::Ins()->Pool().InUseCount();
            if (things > busiest.Things) busiest = {seed, things};
            return true;
        });
    }

    // Neither can be shorter than the frame is on an idle machine, and a busy machine inflates only the clock.
    const auto msOf = [](const bench::FrameCost& cost) { return std::min(cost.Clock, cost.Processor); };
    const bench::FrameCosts frames = DrawDuel(busiest.Seed, SIZE_MAX);
    std::printf("     seed %d: up to %d colliders and effects, %zu frames, median %.1f ms\n", int(busiest.Seed),
                busiest.Things, frames.size(), Median(frames, &bench::FrameCost::Clock));
    std::vector<double> times;
    for (const bench::FrameCost& cost : frames) times.push_back(msOf(cost));

    // A duel always takes the same course, so a slow frame is slow each time, while the machine's hiccups move about.
    // Frames over the mark, or close to it, get a second try.
    constexpr double mostMs = 16, closeMs = 12;
    size_t slowEnd = 0;
    for (size_t i = 0; i < times.size(); ++i) {
        if (times[i] <= closeMs) continue;
        std::printf("     first try: frame %zu took %.1f ms (main thread %.1f)\n", i, times[i], frames[i].MainThread);
        slowEnd = i + 1;
    }
    if (slowEnd > 0) {
        const bench::FrameCosts again = DrawDuel(busiest.Seed, slowEnd);
        for (size_t i = 0; i < slowEnd; ++i) times[i] = std::min(times[i], msOf(again.at(i)));
    }
    return bench::Report("longest drawn frame of the busiest battle", std::ranges::max(times), mostMs, "ms");
}

// From the scene switch until the scene has loaded, with every frame drawn.
bool MeasureLoading(BattleDriver& game) {
    game.LeaveBattle();
    engine::Canvas canvas(engine::Screen::Width(), engine::Screen::Height());
    const double ms = bench::Milliseconds([&] {
        ZaveDedi::SceneMgr().LoadScene<XScene>({CombatType::Main, 1});
        for (const XScene* scene = nullptr; !scene || !scene->IsLoadedFinished();
             scene = ZaveDedi::SceneMgr().GetCurScene<XScene>()) {
            DrawFrame(game, canvas);
        }
    });
    return bench::Report("loading the battle, drawn", ms, 1000, "ms");
}

}   // namespace

int main() {
    std::optional<BattleDriver> game(std::in_place);
    engine::SetLogLevel(engine::LogLevel::Log, false);
    bool isMet = MeasureAttributeWrite(*game);
    isMet &= MeasureWaves(*game);
    isMet &= MeasureWholeBattles(*game);
    isMet &= MeasureAutoChess(*game);
    isMet &= MeasureSteadyFrames(*game);
    isMet &= MeasureLoading(*game);
    game.reset();
    isMet &= MeasureBusiestBattle();
    return isMet ? 0 : 1;
}
