#pragma once

#include "engine/render/Sprite.h"

#include <string_view>

namespace engine {
class Material;
class SpriteRenderer;
}   // namespace engine

// Puts pictures on objects of the scene. Pictures are painted on demand, so nothing here has to wait.
namespace game::CommonTools {

// Returns a picture of a UI package as a sprite, or null (with a log line) if there is no such picture.
engine::SpritePtr GetUISprite(std::string_view packageName, std::string_view textureName,
                              engine::Vector2 pivot = {0.5f, 0.5f},
                              float pixelsPerUnit = engine::Sprite::UsualPixelsPerUnit);

// Shows a picture of a UI package, fitted into `size` without changing its shape. A missing picture clears the sprite.
void SetSpriteByUI(engine::SpriteRenderer& renderer, std::string_view packageName, std::string_view textureName,
                   engine::Vector2 size, engine::Vector2 pivot = {0.5f, 0.5f},
                   float pixelsPerUnit = engine::Sprite::UsualPixelsPerUnit);

// Nothing in the game calls these yet.

// Shows a sprite of an atlas such as "Pictures/tiles", or of any atlas if the path is empty. Returns false and leaves
// the renderer as it was if the atlas or the sprite is missing.
bool SetSpriteRendererWithAtlas(engine::SpriteRenderer& renderer, std::string_view spriteName,
                                std::string_view atlasPath = {});

// Does nothing if the path is empty or there is no such image.
void SetMaterial(engine::Material& material, std::string_view property, std::string_view texturePath);

}   // namespace game::CommonTools
