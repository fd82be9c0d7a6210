#pragma once

#include <algorithm>

namespace engine {

struct Rect {
    float X = 0, Y = 0, W = 0, H = 0;

    float Right() const { return X + W; }
    float Bottom() const { return Y + H; }
    bool Contains(float x, float y) const { return x >= X && y >= Y && x < Right() && y < Bottom(); }

    friend bool operator==(const Rect&, const Rect&) = default;
};

// Whole pixels; the right and lower border lie outside.
struct PixelRect {
    int Left = 0, Top = 0, Right = 0, Bottom = 0;

    int Width() const { return Right - Left; }
    int Height() const { return Bottom - Top; }
    bool IsEmpty() const { return Right <= Left || Bottom <= Top; }

    friend bool operator==(const PixelRect&, const PixelRect&) = default;
};

inline PixelRect Common(const PixelRect& a, const PixelRect& b) {
    return {std::max(a.Left, b.Left), std::max(a.Top, b.Top), std::min(a.Right, b.Right), std::min(a.Bottom, b.Bottom)};
}

}   // namespace engine
