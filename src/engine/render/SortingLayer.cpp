/*
 * Holds layers as numbers that index one shared table of names and ranks, so a new order changes
 * ranks without touching the layers that objects already hold. Entries are added but never removed
 * or moved, which keeps those numbers valid.
 */
#include "engine/render/SortingLayer.h"

#include "engine/core/PerRun.h"

#include <algorithm>
#include <string>

namespace engine {
namespace {

struct Layer {
    std::string name;
    int rank;
};
// A layer keeps its number for the whole run, whatever is set later.
struct Layers {
    std::vector<Layer> all{{"Default", 0}, {"Combat", 1}};
};
PerRun<Layers> layers;

}   // namespace

SortingLayer::SortingLayer(std::string_view name) {
    const auto found = std::ranges::find(layers->all, name, &Layer::name);
    if (found != layers->all.end()) _number = int(found - layers->all.begin());
}

std::string_view SortingLayer::Name() const { return layers->all[size_t(_number)].name; }
int SortingLayer::Rank() const { return layers->all[size_t(_number)].rank; }

void SortingLayer::SetAll(const std::vector<std::string>& backToFront) {
    // Makes room below the old ranks: after a list of 3 new names, Default goes from 0 to 3 and
    // Combat from 1 to 4.
    for (Layer& layer : layers->all) layer.rank += int(backToFront.size());
    for (size_t i = 0; i < backToFront.size(); ++i) {
        const auto found = std::ranges::find(layers->all, backToFront[i], &Layer::name);
        if (found != layers->all.end())
            found->rank = int(i);
        else
            layers->all.push_back({backToFront[i], int(i)});
    }
}

void ReadContent(ContentReader& reader, const Json& json, SortingLayer& value) {
    std::string name;
    ReadContent(reader, json, name);
    value = SortingLayer(name);
    // An unknown name has become Default by now, so comparing names reveals it.
    if (value.Name() != name) reader.Expected("the name of a sorting layer", json);
}

}   // namespace engine
