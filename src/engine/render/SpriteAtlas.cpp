/*
 * Collects the names in a file of pictures and uses them as a filter in front of Sprite::Find, so
 * an atlas hands out the same shared sprites as a direct search.
 */
#include "engine/render/SpriteAtlas.h"

#include "engine/core/Log.h"

#include <pugixml.hpp>

namespace engine {

SpritePtr SpriteAtlas::Find(std::string_view name) const {
    return _hasAll || _names.contains(name) ? Sprite::Find(name) : nullptr;
}

std::shared_ptr<const SpriteAtlas> SpriteAtlas::Read(std::string_view xml, const std::string& file) {
    pugi::xml_document document;
    document.load_buffer(xml.data(), xml.size());   // slips are told when the pictures themselves are read
    auto atlas = std::make_shared<SpriteAtlas>();
    // pugixml returns empty nodes and attributes for what is absent, so this chain needs no checks
    // and ends in false.
    atlas->_hasAll = document.child("atlas").attribute("all").as_bool();
    const pugi::xml_node pictures = document.child("pictures");
    if (!pictures && !atlas->_hasAll) {
        Log(LogLevel::Error, file, ":1: expected <pictures>");
        return nullptr;
    }
    for (const pugi::xml_node& picture : pictures.children())
        if (const std::string_view kind = picture.name(); kind == "picture" || kind == "panel")
            atlas->_names.insert(picture.attribute("name").value());
    return atlas;
}

}   // namespace engine
