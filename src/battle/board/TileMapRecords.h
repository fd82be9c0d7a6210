#pragma once

#include "engine/core/collection/OrderedMap.h"

#include <string>
#include <vector>

// A map as a tile editor describes it. Our maps are diagrams (MapDiagram.h) and don't use these records.
namespace game::battle {

struct XMapNode {
    int Uid = 0;
    int MapXInt = 0, MapYInt = 0;
    std::string TileName = {}, PrefabName = {};
};

// One layer of tiles.
struct XTileMap {
    // The first node of a place stays.
    void AddNode(const XMapNode& node) {
        const std::string key = std::to_string(node.MapXInt) + "_" + std::to_string(node.MapYInt) + "_0";
        if (!Nodes.Has(key)) Nodes.Set(key, node);
    }

    std::string TilemapName;
    engine::OrderedMap<std::string, XMapNode> Nodes;   // by "x_y_z"
};

struct MapPos {
    float MapX = 0, MapY = 0;
};

struct XMap {
    std::vector<MapPos> SpawnDatas;
    engine::OrderedMap<std::string, XTileMap> MapDatas;   // by the layer's name
    std::vector<std::string> AllCanWalkNode;
    int CanWalkWidth = 0, CanWalkDepth = 0;
};

}   // namespace game::battle
