#pragma once

#include "engine/draw/picture/PictureBook.h"

#include <pugixml.hpp>

#include <stdexcept>

namespace engine {

// A syntax error; `Offset` counts bytes from the start of the file.
struct PictureError : std::runtime_error {
    PictureError(const std::string& expected, ptrdiff_t offset) : std::runtime_error(expected), Offset(offset) {}
    ptrdiff_t Offset;
};

// Turns a <picture> or <panel> into a picture. Throws PictureError.
PicturePtr ReadPicture(const pugi::xml_node& node, const PictureBook& book);

}   // namespace engine
