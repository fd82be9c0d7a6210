#include "engine/physics/Grid.h"

namespace engine {

void Grid::Build(std::span<const Shape> shapes) {
    _words = (shapes.size() + 63) / 64;
    _lines.assign(LineCount * _words, {});
    Line* const lines = _lines.data();
    for (size_t i = 0; i < shapes.size(); ++i) {
        const Cells cells = CellsOf(shapes[i]);
        const size_t word = i / 64;
        const uint64_t bit = uint64_t{1} << i % 64;
        lines[cells.left * _words + word].beginsX |= bit;
        lines[cells.right * _words + word].endsX |= bit;
        lines[cells.bottom * _words + word].beginsY |= bit;
        lines[cells.top * _words + word].endsY |= bit;
    }
    for (size_t word = 0, words = _words; word < words; ++word) {
        Line sum;
        for (size_t line = 0; line < LineCount; ++line) {
            Line &ahead = lines[line * words + word], &behind = lines[(LineCount - 1 - line) * words + word];
            ahead.beginsX = sum.beginsX |= ahead.beginsX;
            ahead.beginsY = sum.beginsY |= ahead.beginsY;
            behind.endsX = sum.endsX |= behind.endsX;
            behind.endsY = sum.endsY |= behind.endsY;
        }
    }
}

}   // namespace engine
