#pragma once

#include "engine/draw/picture/PictureBook.h"

#include <string>
#include <vector>

namespace tools {

// All windows side by side, each with its name.
class WindowSheet {
public:
    void Add(const std::string& name, const engine::Pixels& picture);
    void Save(const std::string& file) const;

private:
    struct Cell {
        std::string Name;
        engine::ImagePtr Picture;
    };
    std::vector<Cell> _cells;
    int _height = 0;
};

// The pictures whose names contain one of the parts, or all without any, each with its name.
engine::Pixels DrawPictureSheet(const engine::PictureBook& book, const std::vector<std::string>& parts);

}   // namespace tools
