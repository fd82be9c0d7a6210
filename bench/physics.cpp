// Moving triggers among 100 moving monsters, with enter and leave. The floor is a plain grid over arrays of numbers.
#include "Ratio.h"

#include "engine/core/task/Loop.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"

#include <array>
#include <bit>

using namespace engine;

namespace {

// Times a step of the engine's triggers against a plain grid that looks for the same contacts.
// PlainGrid and Engine each move a Field of their own, but from the same seed and by the same rule
// for the same number of rounds, so their enter counts can be compared. main judges the times as
// ratios, which depend less on the machine than microseconds do.
constexpr float Width = 7.2f, Height = 12.8f, BulletRadius = 0.1f, MonsterRadius = 0.35f;
constexpr size_t Monsters = 100;

// The monsters, then the bullets. Each bounces off the edges.
struct Field {
    // Parallel arrays: an index below Monsters is a monster, the others are bullets.
    std::vector<Vector2> places, speeds;

    explicit Field(size_t bullets) {
        Rng random(1);
        for (size_t i = 0; i < Monsters + bullets; ++i) {
            places.push_back({random.Range(0.4f, Width - 0.4f), random.Range(0.4f, Height - 0.4f)});
            speeds.push_back(random.Direction() * (i < Monsters ? random.Range(0.5f, 1.5f) : random.Range(3.f, 8.f)));
        }
    }
    void Move() {
        // An object that would cross an edge stays where it is on that axis and only turns, so it
        // never leaves the field. A monster at 0.36 with speed -1.2 would reach 0.34, below its
        // radius of 0.35, so it waits a step. PlainGrid relies on this for its cell numbers.
        const auto move = [](float& place, float& speed, float radius, float end) {
            const float next = place + speed / 60;
            if (next < radius || next > end - radius)
                speed = -speed;
            else
                place = next;
        };
        for (size_t i = 0; i < places.size(); ++i) {
            const float radius = i < Monsters ? MonsterRadius : BulletRadius;
            move(places[i].x, speeds[i].x, radius, Width);
            move(places[i].y, speeds[i].y, radius, Height);
        }
    }
};

struct Result {
    double nanoseconds;
    long enters;
};

// Every monster is listed in the cells within reach, a bullet looks into one cell, and a bit remembers each contact.
Result PlainGrid(size_t bullets) {
    constexpr float cell = 0.8f, reach = BulletRadius + MonsterRadius;
    // 9 * 0.8 = 7.2 and 16 * 0.8 = 12.8, so the cells cover the field exactly.
    constexpr int columns = 9, rows = 16;
    Field field(bullets);
    // Two words hold 128 bits, enough for 100 monsters.
    std::vector<std::array<uint64_t, 2>> touching(field.places.size());
    std::vector<std::vector<size_t>> cells(columns * rows);
    long enters = 0;
    const double time = bench::Median(601, 1, [&] {
        field.Move();
        // Clearing keeps the lists' memory, so later rounds seldom allocate.
        for (auto& list : cells) list.clear();
        for (size_t i = 0; i < Monsters; ++i) {
            const Vector2 at = field.places[i];
            // Takes the cells under a square of 0.45 to each side: x = 1 reaches from 0.55 to
            // 1.45, columns 0 and 1. A bullet in contact is thus sure to find the monster in its
            // own cell.
            for (int y = std::max(0, int((at.y - reach) / cell)); y <= std::min(rows - 1, int((at.y + reach) / cell));
                 ++y)
                for (int x = std::max(0, int((at.x - reach) / cell));
                     x <= std::min(columns - 1, int((at.x + reach) / cell)); ++x)
                    cells[size_t(y * columns + x)].push_back(i);
        }
        for (size_t i = Monsters; i < field.places.size(); ++i) {
            const Vector2 at = field.places[i];
            std::array<uint64_t, 2> now{};
            for (const size_t monster : cells[size_t(int(at.y / cell) * columns + int(at.x / cell))])
                if ((at - field.places[monster]).LengthSquared() <= reach * reach)
                    now[monster / 64] |= 1ull << monster % 64;
            // Bits set now but not in the last step are new contacts; each pass counts one and
            // clears the lowest bit.
            for (size_t word = 0; word < 2; ++word)
                for (uint64_t fresh = now[word] & ~touching[i][word]; fresh != 0; fresh &= fresh - 1)
                    bench::Keep(++enters);
            touching[i] = now;
        }
    });
    return {time, enters};
}

long enters = 0, exits = 0;

class Bullet : public Component {
public:
    void OnTriggerEnter(Collider&) override { ++enters; }
    void OnTriggerExit(Collider&) override { ++exits; }
};

Result Engine(size_t bullets) {
    Loop loop(Loop::Time::Virtual);
    const int bulletLayer = Scene::LayerIndex("PlayerBullet"), monsterLayer = Scene::LayerIndex("Enemy");
    Physics::SetLayersMeet(bulletLayer, monsterLayer);
    Field field(bullets);
    std::vector<Node*> objects;
    for (size_t i = 0; i < field.places.size(); ++i) {
        Node& object = *objects.emplace_back(&Scene::Create("object"));
        object.SetLayer(i < Monsters ? monsterLayer : bulletLayer);
        CircleCollider& collider = object.Add<CircleCollider>();
        collider.Radius = i < Monsters ? MonsterRadius : BulletRadius;
        collider.IsTrigger = true;
        if (i >= Monsters) object.Add<Bullet>();
    }
    // The counter is shared by both runs of the engine, so it has to start afresh.
    enters = 0;
    const double time = bench::Median(601, 1, [&] {
        field.Move();
        // The places come from Field alone, whatever time Frame is given, so they match those of
        // the grid.
        for (size_t i = 0; i < objects.size(); ++i) objects[i]->SetPosition(field.places[i].WithZ());
        loop.Frame(0.02);
    });
    return {time, enters};
}

}   // namespace

int main() {
    const Result floor = PlainGrid(1000), usual = Engine(1000), crowded = Engine(5000);
    std::printf("a step: plain grid %.1f us, engine %.1f us\n", floor.nanoseconds / 1000, usual.nanoseconds / 1000);
    // With 20,000 contacts in the grid and 20,010 in the engine, this gives 0.5. Misses and
    // inventions can cancel out, as only the totals are compared.
    bool isMet = bench::Report("contacts missed or invented, of 1,000",
                               std::abs(double(usual.enters - floor.enters)) * 1000 / double(floor.enters), 1, "");
    isMet &= bench::Report("1,000 triggers, against the plain grid", usual.nanoseconds / floor.nanoseconds, 1.5, "x");
    // Five times the triggers may take 5.5 times as long, a tenth more than in proportion.
    isMet &= bench::Report("5,000 triggers, against 1,000", crowded.nanoseconds / usual.nanoseconds, 5.5, "x");
    return isMet ? 0 : 1;
}
