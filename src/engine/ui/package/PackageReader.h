#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "engine/draw/picture/PictureBook.h"
#include "engine/ui/package/UiTemplate.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The parsed contents of a package.
struct PackageContent {
    struct Style {
        std::vector<std::pair<std::string, std::string>> Attributes;
    };

    std::string Name;
    OrderedMap<std::string, std::shared_ptr<UiTemplate>> Components;
    OrderedMap<std::string, Style> Styles;
    PictureBook Pictures;
    std::vector<std::string> Items;   // in the order of the text
    std::vector<std::string> Used;    // the packages that it needs
};

// Reads a package. Malformed parts are logged as "file:line: expected …" and skipped.
std::shared_ptr<PackageContent> ReadPackage(const std::string& name, std::string_view text, const std::string& file);

}   // namespace engine
