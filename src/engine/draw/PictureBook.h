#pragma once

#include "engine/draw/Picture.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Pictures and colours by name, read from XML texts:
//
//     <pictures>
//       <color name="gold" value="#ffd35c"/>
//       <panel name="button_green" size="300 96">
//         <box round="30" fill="#7be05a #2f8f2a" border="4 #1f6b1a" shadow="0 6 8 black/40" inner="0 4 2 white/50"/>
//       </panel>
//       <picture name="hero_octopus" size="100 100">
//         <use picture="frame_blue"/>
//         <glyph text="🐙" inset="10" outline="3 white"/>
//       </picture>
//     </pictures>
//
// A picture grows as a whole; a panel keeps the size of its corners and borders. Sizes are in units. Layers lie over
// each other from the first to the last:
//   box (round="r" or "r r r r" from the upper left clockwise), oval, polygon (points="0,0 100,0 50,100" in % of the
//   area, round), star (points="5" reach="0.5" round), rays (count="12"), path (d="M 0 0 L …" as in SVG, view="100
//   100"), glyph (text), text (text size color bold outline shadow), use (picture: the name of one written earlier)
// All take:
//   inset="5", "5 10" or "left top right bottom"   units or %, away from the edges
//   fill="#a #b"         from top to bottom; with "across", "diagonal" or "round" before the colours
//   border="3 #a #b"     inside of the edge             outline="3 #a"   around it
//   shadow="x y blur color"                             inner="x y blur color": light or shade from an edge inwards
//   grain="strength length height"                      turn="degrees"   mirror="yes"   alpha="0.5"
//   tint="color"   grey="yes"                           (glyph and use)
// Colours are "#rgb", "#rrggbb", "#rrggbbaa" or a name, with "/40" for 40 % opacity. Several shadows are parted by ";".
class PictureBook {
public:
    // What is malformed is logged with file, line and what was expected, and only that picture is left out.
    void Read(std::string_view xml, const std::string& file);
    void ReadFolder(const std::string& folder);   // every .xml file below it, in the order of their names

    PicturePtr Find(std::string_view name) const;                  // none when unknown
    std::vector<PicturePtr> All() const;                           // by name
    std::optional<Color> FindColor(std::string_view text) const;   // any of the forms above

private:
    std::map<std::string, PicturePtr, std::less<>> _pictures;
    std::map<std::string, Color, std::less<>> _colors;
};

}   // namespace engine
