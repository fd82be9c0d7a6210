/*
 * Shows a cell's land and cultivate images with the sprite of their level, and finds the scene
 * node that holds a camp's tiles.
 */
#include "battle/entity/TileConfig.h"

#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"

#include <string>

namespace game::battle {

namespace {

// Level 3 with the prefix "land_" looks up the sprite "land_3". Hiding ignores the level and
// leaves the last sprite in place.
void ShowLevel(const engine::Ref<engine::Node>& image, const std::string& prefix, int level, bool show) {
    if (!image) return;
    image->SetShown(show);
    auto* renderer = image->Get<engine::SpriteRenderer>();
    if (show && renderer) renderer->Sprite = engine::Sprite::Find(prefix + std::to_string(level));
}

}   // namespace

void TileConfig::SetLandSprite(int level, bool show) const { ShowLevel(ImageLand, "land_", level, show); }

engine::Node* TileConfig::FindTileRoot(ECamp camp) {
    const engine::Node* group = engine::Scene::Find(GroupName(camp));
    return group ? group->Child("TileBg") : nullptr;
}

void TileConfig::SetCultivateSprite(int level, bool show) const {
    ShowLevel(ImageCultivate, "cultivate_", level, show);
}

}   // namespace game::battle
