#pragma once

#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <map>
#include <string>
#include <vector>

namespace engine {
class Renderer;
class SpriteRenderer;
}   // namespace engine

namespace game::battle {

// The renderers that draw a body: that of its own object, usually a skeleton, or else all below it.
std::vector<engine::Renderer*> BodyRenderers(const engine::Node& body);

// Lights an object up for a moment when it is hit, then ignores hits for a while.
class HitFlash : public engine::Component {
public:
    void ShowFlash();

    void OnDisabled() override;

protected:
    explicit HitFlash(float flashMs) : _flashMs(flashMs) {}
    virtual void SetLit(bool isLit) = 0;

private:
    engine::Task<> Flash();

    float _flashMs;
    double _readyAt = 0;   // in game time
    engine::Task<> _flash;
};

// The flash of a whole body.
class FlashEffect : public HitFlash {
public:
    FlashEffect() : HitFlash(200) {}

    void SetBlockValue(float flashField, float emissionPower);

    void OnCreated() override;

private:
    void SetLit(bool isLit) override;

    std::vector<engine::Ref<engine::Renderer>> _renderers;
};

// The flash of a chosen set of sprites, which can also be exchanged for others of an atlas.
class SpriteFlash : public HitFlash {
public:
    SpriteFlash() : HitFlash(100) {}

    std::vector<engine::Ref<engine::SpriteRenderer>> Renderer;
    int DefaultAtlasIndex = 0;
    std::vector<std::string> SpriteAtlasKey;   // each "key,sprite name"
    std::string AtlasName;

    void ChangeSprite(int key);
    void ResetFlash(float value);

    void OnCreated() override;
    void OnEnabled() override { ResetFlash(0); }

    // Nothing in the game calls this yet.
    void ResetSprite() { ChangeSprite(DefaultAtlasIndex); }

private:
    void SetLit(bool isLit) override { ResetFlash(isLit ? 1 : 0); }

    std::map<int, std::string> _skillSpriteMap;
    std::string _lastAtlasName;
};
AUTHORED(SpriteFlash, Renderer, DefaultAtlasIndex, SpriteAtlasKey, AtlasName)

}   // namespace game::battle
