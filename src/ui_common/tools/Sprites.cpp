#include "ui_common/tools/Sprites.h"

#include "engine/assets/Assets.h"
#include "engine/render/Material.h"
#include "engine/render/SpriteAtlas.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/log/Debugger.h"

namespace game::CommonTools {

using engine::SpritePtr;
using engine::UiPackage;
using engine::Vector2;

SpritePtr GetUISprite(std::string_view packageName, std::string_view textureName, Vector2 pivot, float pixelsPerUnit) {
    if (packageName.empty() || textureName.empty()) {
        Debugger::LogError(LogKey::LE, "no sprite for package \"", packageName, "\" and texture \"", textureName, "\"");
        return nullptr;
    }
    const std::string package(packageName);
    if (!UiPackage::IsLoaded(package) && UiPackage::Exists(package)) UiPackage::Load(package);
    const engine::PicturePtr picture = UiPackage::FindPicture(package + "/" + std::string(textureName));
    if (picture) return std::make_shared<const engine::Sprite>(picture, pivot, pixelsPerUnit);
    engine::Log(engine::LogLevel::Log, packageName, "没有资源", textureName);
    return nullptr;
}

void SetSpriteByUI(engine::SpriteRenderer& renderer, std::string_view packageName, std::string_view textureName,
                   Vector2 size, Vector2 pivot, float pixelsPerUnit) {
    renderer.Sprite = GetUISprite(packageName, textureName, pivot, pixelsPerUnit);
    if (!renderer.Sprite) return;
    const Vector2 source = renderer.Sprite->Size();
    renderer.SetSize(source.x > source.y ? Vector2{size.x, source.y / source.x * size.y}
                                         : Vector2{source.x / source.y * size.x, size.y});
}

bool SetSpriteRendererWithAtlas(engine::SpriteRenderer& renderer, std::string_view spriteName,
                                std::string_view atlasPath) {
    SpritePtr sprite;
    if (atlasPath.empty()) {
        sprite = engine::Sprite::Find(spriteName);
    } else if (const auto atlas = engine::Assets::Load<engine::SpriteAtlas>(atlasPath)) {
        sprite = atlas->Find(spriteName);
    } else {
        engine::Log(engine::LogLevel::Error, "检查图集");
    }
    if (sprite) renderer.Sprite = sprite;
    return sprite != nullptr;
}

void SetMaterial(engine::Material& material, std::string_view property, std::string_view texturePath) {
    if (texturePath.empty()) return;
    if (const auto image = engine::Assets::Load<engine::Image>(texturePath))
        material.SetTexture(property, image.Share());
}

}   // namespace game::CommonTools
