// The frames of a large battle: many components with frame hooks, pools full of hidden ones, a thousand tweens.
#include "Ratio.h"

#include "engine/core/task/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"

#include <memory>
#include <vector>

using namespace engine;

namespace {

// A small work as most components have it: a clock that runs up to its limit.
struct Work {
    float value = 0, rate = 1, limit = 0.5f;
    int ticks = 0;

    void Step(float seconds) {
        value += rate * seconds;
        if (value >= limit) value -= limit, ++ticks;
    }
};

// Eight classes, on both sides: with one, the compiler would call it directly.
template <int Number>
class Worker : public Component {
public:
    Work Task;
    void OnFrame() override { Task.Step(Clock::Dt() * (Number + 1)); }
};

// The least that such a frame costs in C++: objects of their own and one virtual call for each.
struct PlainWorker {
    virtual ~PlainWorker() = default;
    virtual void Step(float seconds) = 0;
    Work Task;
};
template <int Number>
struct PlainWorkerOf : PlainWorker {
    void Step(float seconds) override { Task.Step(seconds * (Number + 1)); }
};

constexpr int objects = 1000, componentsEach = 8, rounds = 200;

template <class Visit>
void ForEachKind(Visit visit) {
    [&]<int... Kinds>(std::integer_sequence<int, Kinds...>) { (visit(std::integral_constant<int, Kinds>()), ...); }
    (std::make_integer_sequence<int, componentsEach>());
}

double PlainFrame() {
    std::vector<std::unique_ptr<PlainWorker>> workers;
    for (int i = 0; i < objects; ++i)
        ForEachKind([&](auto kind) { workers.push_back(std::make_unique<PlainWorkerOf<kind.value>>()); });
    return bench::Median(rounds, 1, [&] {
        for (const auto& worker : workers) worker->Step(0.016f);
        bench::Keep(workers);
    });
}

}   // namespace

int main() {
    Loop loop(Loop::Time::Virtual);
    const auto frame = [&] { loop.Frame(0.016); };
    const double empty = bench::Median(rounds, 1, frame);
    const double floor = PlainFrame();
    bool isFast = true;

    std::vector<Node*> nodes;
    for (int i = 0; i < objects; ++i) {
        nodes.push_back(&Scene::Create("object"));
        ForEachKind([&](auto kind) { nodes.back()->Add<Worker<kind.value>>(); });
    }
    const double shown = bench::Median(rounds, 1, frame) - empty;
    isFast &= bench::Report("8,000 frame hooks, against virtual calls", shown / floor, 3, "x");

    const auto showAll = [&](bool isShown) {
        for (Node* node : nodes) node->SetShown(isShown);
    };
    const double toggle = bench::Median(rounds, 1, [&] { showAll(false), showAll(true); }) / (2 * objects);
    isFast &= bench::Report("hiding or showing an object of 8 components", toggle, 1000, "ns");
    showAll(false);
    const double hidden = bench::Median(rounds, 1, frame) - empty;
    isFast &= bench::Report("passing over as many hidden ones", hidden / floor, 1, "x");

    float moved = 0;
    const auto moveAll = [&](bool turns) {
        return bench::Median(rounds, 1, [&] {
            for (Node* node : nodes) {
                node->SetPosition({moved += 0.001f, 1, 0});
                if (turns) node->SetAngles({0, 0, moved});
                bench::Keep(node->WorldPlace());
            }
        });
    };
    isFast &= bench::Report("1,000 moves", moveAll(false) / 1000, 15, "us");
    isFast &= bench::Report("1,000 moves with a turn", moveAll(true) / 1000, 60, "us");

    const double copy = bench::Median(rounds, 10, [&] { Scene::DestroyNow(&Scene::Copy(*nodes[0])); });
    isFast &= bench::Report("copying and destroying such an object", copy / 1000, 20, "us");
    frame();
    for (Node* node : nodes) Scene::DestroyNow(node);
    frame();

    std::vector<Vector3> places(objects);
    const double plainTweens = bench::Median(rounds, 1, [&] {
        for (Vector3& place : places) place = Lerp(place, {1, 2, 3}, Ease(EaseType::QuadOut, 0.3f));
        bench::Keep(places);
    });
    for (int i = 0; i < objects; ++i) TweenPosition(Scene::Create("moved"), {1, 2, 3}, 1e6f);
    const double tweens = bench::Median(rounds, 1, frame) - empty;
    isFast &= bench::Report("1,000 tweens, against plain blending", tweens / plainTweens, 15, "x");
    isFast &= bench::Report("1,000 tweens", tweens / 1000, 200, "us");
    return isFast ? 0 : 1;
}
