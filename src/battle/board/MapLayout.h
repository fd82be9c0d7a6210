#pragma once

#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"

#include <string>
#include <vector>

namespace engine {
class SpriteRenderer;
}

namespace game::battle {

// Builds both halves of a map from a diagram when the map is created: cells, floors, path points and placement areas.
// See content/maps/README.md.
class MapLayout : public engine::Component {
public:
    std::vector<std::string> Rows;
    std::string Theme;
    engine::TemplatePtr Scenery;   // may be null
    engine::TemplatePtr Cell, Floor, Ground;

    void OnCreated() override;
    void OnFrame() override;

private:
    class HalfBuilder;

    struct Arrow {
        engine::SpriteRenderer* Image;
        int Order;   // along the path
    };

    void AddScenery();

    std::vector<Arrow> _arrows;
};
AUTHORED(MapLayout, Rows, Theme, Scenery, Cell, Floor, Ground)

}   // namespace game::battle
