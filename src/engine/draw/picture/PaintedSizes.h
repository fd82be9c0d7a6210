#pragma once

#include "engine/draw/picture/Picture.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

// An area in units, and the pixels per unit in which a picture is painted for it.
struct PaintSize {
    float Width = 0, Height = 0, Scale = 0;

    bool HasAreaOf(const PaintSize& other) const { return Width == other.Width && Height == other.Height; }
    bool Matches(const PaintSize& other) const;
    // Whether an image of this size still looks right when it is drawn at the other's scale.
    bool IsSharpEnoughFor(const PaintSize& other) const { return IsNearScale(Scale, other.Scale); }
};

struct PaintedSize {
    PaintSize Size;
    Picture::Made Image;
};

// The cache of one picture's images. All pictures share one memory budget, and the images that were not drawn for the
// longest time are dropped first. Any thread may use it.
class PaintedSizes {
public:
    PaintedSizes() = default;
    ~PaintedSizes();
    PaintedSizes(const PaintedSizes&) = delete;
    PaintedSizes& operator=(const PaintedSizes&) = delete;

    // Returns the image most like `size` and marks it as used in that frame, or nullopt if there is none at all.
    std::optional<PaintedSize> Nearest(const PaintSize& size, uint64_t frame = 0);
    void Add(const PaintedSize& painted);
    // Whether it has as many sizes as a picture may keep, all of them used since that frame.
    bool IsFull(uint64_t frame) const;

    // Notes that a size is being painted in the background. Returns false if it already is, or if `limit` others are.
    bool Order(const PaintSize& size, size_t limit);
    void EndOrder(const PaintSize& size);

    // Notes that the present frame wants a size, and returns for how many frames in a row it has been wanted. Main
    // thread only.
    int CountWish(const PaintSize& size, const Canvas& canvas);

    static size_t SetBudget(size_t bytes);   // returns the previous one
    static size_t BytesKept();

private:
    struct Kept {
        PaintedSize painted;
        uint64_t lastUse;
    };
    struct Wish {
        PaintSize size;
        int frames = 0;
        uint64_t lastFrame = 0;
    };

    template <class Test>
    void DropIf(Test test);
    static void KeepToBudget();

    std::vector<Kept> _kept;
    std::vector<PaintSize> _ordered;
    std::array<Wish, 16> _wishes;
};

}   // namespace engine
