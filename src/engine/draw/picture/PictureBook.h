#pragma once

#include "engine/draw/picture/Picture.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Pictures and colours by name, read from XML texts in the form that content/pictures/README.md describes.
class PictureBook {
public:
    // A malformed picture is skipped, and logged with file, line and what was expected.
    void Read(std::string_view xml, const std::string& file);
    void ReadFolder(const std::string& folder);   // every .xml file below it, in the order of their names

    PicturePtr Find(std::string_view name) const;                  // null when unknown
    std::vector<PicturePtr> All() const;                           // by name
    std::optional<Color> FindColor(std::string_view text) const;   // any of the forms above

private:
    std::map<std::string, PicturePtr, std::less<>> _pictures;
    std::map<std::string, Color, std::less<>> _colors;
};

}   // namespace engine
