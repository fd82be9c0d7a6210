#pragma once

#include "engine/physics/Shape.h"

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// The broad phase: finds the shapes whose bounds may overlap those of another. It is a uniform grid stored by its
// columns and rows, each with one bit for every shape that begins at or before it, and one for every shape that ends at
// or after it. A look-up is four ANDs for each 64 shapes, however large the shapes are. What lies outside the grid
// counts as lying in its outermost cells.
class Grid {
public:
    void Build(std::span<const Shape> shapes);

    size_t Words() const { return _words; }

    // Calls `visit` for each 64 shapes, with the index of the first and a bit for each candidate among them. Only those
    // count whose bit is set in `wanted`, which has Words() elements.
    template <class Visit>
    void ForCandidates(const Shape& shape, const uint64_t* wanted, Visit visit) const {
        const Cells cells = CellsOf(shape);
        const Line *left = At(cells.left), *right = At(cells.right), *bottom = At(cells.bottom), *top = At(cells.top);
        for (size_t word = 0; word < _words; ++word)
            visit(word * 64,
                  wanted[word] & right[word].beginsX & left[word].endsX & top[word].beginsY & bottom[word].endsY);
    }

private:
    static constexpr int LineCount = 256;
    static constexpr float LinesPerUnit = 8;   // the grid reaches 16 units from the origin

    struct Line {
        uint64_t beginsX = 0, endsX = 0, beginsY = 0, endsY = 0;
    };
    struct Cells {
        size_t left, right, bottom, top;
    };

    // The order of the arguments turns not-a-number into 0.
    static size_t LineOf(float coordinate) {
        return size_t(int(std::min(float(LineCount - 1), std::max(0.f, coordinate * LinesPerUnit + LineCount * 0.5f))));
    }
    static Cells CellsOf(const Shape& shape) {
        const Vector2 center = shape.Center, reach = shape.Extents();
        return {LineOf(center.x - reach.x), LineOf(center.x + reach.x), LineOf(center.y - reach.y),
                LineOf(center.y + reach.y)};
    }
    const Line* At(size_t line) const { return _lines.data() + line * _words; }

    std::vector<Line> _lines;
    size_t _words = 0;
};

}   // namespace engine
