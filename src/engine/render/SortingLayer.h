#pragma once

#include "engine/scene/ContentReader.h"

#include <string_view>
#include <vector>

namespace engine {

// One of the layers in which the world is drawn, by name. Unknown names count as "Default".
class SortingLayer {
public:
    constexpr SortingLayer() = default;
    SortingLayer(std::string_view name);

    std::string_view Name() const;
    int Rank() const;   // higher ones are drawn later

    // From back to front. "Default" and "Combat" always exist, in front when they are not listed.
    static void SetAll(const std::vector<std::string>& backToFront);

    friend bool operator==(SortingLayer, SortingLayer) = default;

private:
    int _number = 0;
};

void ReadContent(ContentReader& reader, const Json& json, SortingLayer& value);

}   // namespace engine
