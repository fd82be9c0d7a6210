#pragma once

#include "battle/entity/BattleBlock.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Node.h"

#include <string_view>

namespace game::battle {

// Marks a scene object of the map as a cell, and holds the images that show the cell's state.
class TileConfig : public engine::Component {
public:
    int Index = 0;
    int Priority = 0;
    GridPos CellPos;

    engine::Ref<engine::Node> ImageLand;        // the base under the hero
    engine::Ref<engine::Node> ImageCultivate;   // optional
    engine::Ref<engine::Node> ImageUp;          // the hero can merge
    engine::Ref<engine::Node> ImageFrostbite;
    engine::Ref<engine::Node> ImageSentinel;   // has the children "enable" and "disable"
    engine::Ref<engine::Node> ImageInvite;     // the player can summon here

    engine::Vector2 Position() const { return Object().Position().Plane(); }

    void SetLandSprite(int level, bool show) const;

    // Returns the node below which a camp's cells and floors lie in the scene, or null without a map.
    static engine::Node* FindTileRoot(ECamp camp);
    static std::string_view GroupName(ECamp camp) { return camp == ECamp::Player ? "GroupPlayer" : "GroupEnemy"; }

    // Nothing in the game calls this yet.
    void SetCultivateSprite(int level, bool show) const;
};
AUTHORED(TileConfig, Index, Priority, ImageLand, ImageCultivate, ImageUp, ImageFrostbite, ImageSentinel, ImageInvite)

// Shows or hides an object that may be missing.
inline void SetShown(const engine::Ref<engine::Node>& object, bool isShown) {
    if (object) object->SetShown(isShown);
}

}   // namespace game::battle
