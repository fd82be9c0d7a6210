#pragma once

#include "engine/render/Sprite.h"

#include <set>
#include <string>
#include <string_view>

namespace engine {

// The sprites of one file of pictures, as an asset such as "Pictures/effects". A file that holds only
// <atlas all="yes"/> stands for every picture.
class SpriteAtlas {
public:
    SpritePtr Find(std::string_view name) const;   // null when the file has no such picture
    const std::set<std::string, std::less<>>& Names() const { return _names; }

    static std::shared_ptr<const SpriteAtlas> Read(std::string_view xml, const std::string& file);

private:
    std::set<std::string, std::less<>> _names;
    bool _hasAll = false;
};

}   // namespace engine
