#include "engine/draw/picture/PaintedSizes.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <mutex>
#include <set>
#include <utility>

namespace engine {
namespace {

constexpr size_t mostSizes = 32;   // of one picture

struct Shared {
    std::mutex mutex;
    std::set<PaintedSizes*> owners;
    size_t bytes = 0, budget = 256 << 20;
    uint64_t frame = 0;   // the latest
};

// Never destroyed: pictures may outlive any other static object.
Shared& TheShared() {
    static Shared& shared = *new Shared;
    return shared;
}

size_t BytesOf(const PaintedSize& painted) {
    const Image& image = *painted.Image.Content;
    return static_cast<size_t>(image.Width()) * static_cast<size_t>(image.Height()) * 4;
}

// 0 for a match. A wrong scale only blurs, so it counts less than a wrong area.
float Difference(const PaintSize& kept, const PaintSize& wanted) {
    const auto apart = [](float a, float b) { return std::max(a, b) / std::min(a, b) - 1; };
    const float blur = apart(kept.Scale, wanted.Scale) + (kept.IsSharpEnoughFor(wanted) ? 0 : 4);
    if (kept.HasAreaOf(wanted)) return std::min(blur, 5 + blur / 1000);
    return 2 + blur + (kept.Height == wanted.Height ? 0 : 4 + apart(kept.Height, wanted.Height)) +
           std::min(apart(kept.Width, wanted.Width) / 10, 1.f);
}

}   // namespace

bool PaintSize::Matches(const PaintSize& other) const { return HasAreaOf(other) && IsSameScale(Scale, other.Scale); }

template <class Test>
void PaintedSizes::DropIf(Test test) {
    for (const Kept& kept : _kept)
        if (test(kept)) TheShared().bytes -= BytesOf(kept.painted);
    std::erase_if(_kept, test);
}

PaintedSizes::~PaintedSizes() {
    const std::lock_guard lock(TheShared().mutex);
    DropIf([](const Kept&) { return true; });
    TheShared().owners.erase(this);
}

std::optional<PaintedSize> PaintedSizes::Nearest(const PaintSize& size, uint64_t frame) {
    Shared& shared = TheShared();
    const std::lock_guard lock(shared.mutex);
    shared.frame = std::max(shared.frame, frame);
    Kept* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (Kept& kept : _kept)
        if (const float difference = Difference(kept.painted.Size, size); difference < least) {
            least = difference;
            nearest = &kept;
        }
    if (!nearest) return std::nullopt;
    nearest->lastUse = shared.frame;
    return nearest->painted;
}

void PaintedSizes::Add(const PaintedSize& painted) {
    Shared& shared = TheShared();
    const std::lock_guard lock(shared.mutex);
    DropIf([&](const Kept& kept) { return kept.painted.Size.Matches(painted.Size); });
    if (_kept.size() >= mostSizes) {
        const PaintSize oldest = std::ranges::min_element(_kept, {}, &Kept::lastUse)->painted.Size;
        DropIf([&](const Kept& kept) { return kept.painted.Size.Matches(oldest); });
    }
    _kept.push_back({painted, shared.frame});
    shared.bytes += BytesOf(painted);
    shared.owners.insert(this);
    if (shared.bytes > shared.budget) KeepToBudget();
}

bool PaintedSizes::IsFull(uint64_t frame) const {
    const std::lock_guard lock(TheShared().mutex);
    return _kept.size() >= mostSizes &&
           std::ranges::all_of(_kept, [&](const Kept& kept) { return kept.lastUse >= frame; });
}

bool PaintedSizes::Order(const PaintSize& size, size_t limit) {
    const std::lock_guard lock(TheShared().mutex);
    if (_ordered.size() >= limit ||
        std::ranges::any_of(_ordered, [&](const PaintSize& other) { return other.Matches(size); }))
        return false;
    _ordered.push_back(size);
    return true;
}

void PaintedSizes::EndOrder(const PaintSize& size) {
    const std::lock_guard lock(TheShared().mutex);
    std::erase_if(_ordered, [&](const PaintSize& other) { return other.Matches(size); });
}

int PaintedSizes::CountWish(const PaintSize& size, const Canvas& canvas) {
    Wish* free = nullptr;
    for (Wish& wish : _wishes) {
        if (wish.frames == 0 || wish.lastFrame < canvas.LastFrame()) {
            free = &wish;
        } else if (wish.size.Matches(size)) {
            wish.frames += wish.lastFrame != canvas.Frame();
            wish.lastFrame = canvas.Frame();
            return wish.frames;
        }
    }
    if (free) *free = {size, 1, canvas.Frame()};
    return 1;
}

size_t PaintedSizes::SetBudget(size_t bytes) {
    const std::lock_guard lock(TheShared().mutex);
    return std::exchange(TheShared().budget, bytes);
}

size_t PaintedSizes::BytesKept() {
    const std::lock_guard lock(TheShared().mutex);
    return TheShared().bytes;
}

// Goes down to three quarters of the budget, so that it is not needed again at once. The present frame's images stay.
void PaintedSizes::KeepToBudget() {
    Shared& shared = TheShared();
    std::vector<std::pair<uint64_t, size_t>> uses;
    for (const PaintedSizes* owner : shared.owners)
        for (const Kept& kept : owner->_kept) uses.emplace_back(kept.lastUse, BytesOf(kept.painted));
    std::ranges::sort(uses);
    uint64_t firstKept = 0;
    size_t left = shared.bytes;
    for (const auto& [lastUse, bytes] : uses) {
        if (left <= shared.budget / 4 * 3) break;
        left -= bytes;
        firstKept = std::min(lastUse + 1, shared.frame);
    }
    for (PaintedSizes* owner : shared.owners) owner->DropIf([&](const Kept& kept) { return kept.lastUse < firstKept; });
}

}   // namespace engine
