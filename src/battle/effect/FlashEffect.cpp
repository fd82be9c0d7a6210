/*
 * Flashes a body or a set of sprites when hit, by setting material values. HitFlash holds the
 * timing and the cooldown; its subclasses only say in SetLit what lit and unlit look like.
 * SpriteFlash also swaps its sprites by key, using a table that OnCreated parses from its authored
 * strings.
 */
#include "battle/effect/FlashEffect.h"

#include "battle/core/AssetCacheManager.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/render/SpriteAtlas.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/text/Parse.h"

namespace game::battle {
namespace {

constexpr double cooldownSeconds = 0.8;

}   // namespace

std::vector<engine::Renderer*> BodyRenderers(const engine::Node& body) {
    if (auto* own = body.Get<engine::Renderer>()) return {own};
    return body.AllBelow<engine::Renderer>();
}

void HitFlash::ShowFlash() {
    if (engine::Clock::Time() < _readyAt) return;
    // A hit at 10.0 blocks further ones until 10.8. The cooldown starts even if the object is
    // hidden and no flash is seen.
    _readyAt = engine::Clock::Time() + cooldownSeconds;
    if (Object().Shown()) _flash = Flash();
}

void HitFlash::OnDisabled() {
    if (_flash.IsDone()) return;
    // The dropped task no longer reaches its own SetLit(false), so the light is put out here;
    // otherwise a pooled object could come back lit.
    _flash = {};
    SetLit(false);
}

engine::Task<> HitFlash::Flash() {
    SetLit(true);
    co_await engine::Delay(_flashMs);
    SetLit(false);
}

void FlashEffect::SetBlockValue(float flashField, float emissionPower) {
    for (const auto& renderer : _renderers) {
        if (!renderer) continue;
        renderer->MaterialAt().SetFloat("_IsFlash", flashField);
        renderer->MaterialAt().SetFloat("_EmissionPower", emissionPower);
    }
}

void FlashEffect::OnCreated() {
    for (engine::Renderer* renderer : BodyRenderers(Object())) _renderers.push_back(renderer);
    SetLit(false);
}

void FlashEffect::SetLit(bool isLit) { SetBlockValue(isLit ? 1 : 0, isLit ? 2 : 1); }

void SpriteFlash::ChangeSprite(int key) {
    const auto found = _skillSpriteMap.find(key);
    // An unknown key, or the sprite that was chosen last, changes nothing.
    if (found == _skillSpriteMap.end() || found->second == _lastAtlasName) return;
    _lastAtlasName = found->second;
    AssetCacheManager* assets = AssetCacheManager::Ins();
    const auto* atlas = assets ? assets->GetAssets<engine::SpriteAtlas>(AtlasName) : nullptr;
    if (!atlas) return engine::Log(engine::LogLevel::Warning, "SpriteFlash: ", AtlasName, " is NULL");
    for (const auto& renderer : Renderer)
        if (renderer) renderer->Sprite = atlas->Find(_lastAtlasName);
}

void SpriteFlash::ResetFlash(float value) {
    for (const auto& renderer : Renderer)
        if (renderer) renderer->MaterialAt().SetFloat("_IsFlash", value);
}

void SpriteFlash::OnCreated() {
    std::vector<int> keys;
    for (const std::string& entry : SpriteAtlasKey) {
        const size_t comma = entry.find(',');
        // Exactly one comma is required: "7,fire" maps 7 to "fire", while "7" and "7,a,b" are
        // skipped. Of entries with the same key, the first wins.
        if (comma == std::string::npos || comma != entry.rfind(',')) continue;
        const std::optional<int> key = engine::ParseInt(entry.substr(0, comma));
        if (key && _skillSpriteMap.emplace(*key, entry.substr(comma + 1)).second) keys.push_back(*key);
    }
    if (keys.empty()) return engine::Log(engine::LogLevel::Warning, "SpriteFlash: SpriteAtlasKey is NULL");
    // Counts through the accepted entries in their listed order, and is not a key itself. A
    // negative index becomes a huge size_t and fails the check.
    if (size_t(DefaultAtlasIndex) < keys.size()) ChangeSprite(keys[size_t(DefaultAtlasIndex)]);
}

}   // namespace game::battle
