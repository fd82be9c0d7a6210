#include "engine/render/WorldContent.h"

#include "engine/anim/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/render/BleedOverlay.h"
#include "engine/render/Camera.h"
#include "engine/render/FloatingTexts.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/SpriteAtlas.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/ComponentKinds.h"
#include "engine/scene/Template.h"
#include "engine/ui/UiPackage.h"
#include "engine/ui/UiPanel.h"

namespace engine {
namespace {

template <class T>
void AddAsset(std::string extension) {
    Assets::AddKind<T>({std::move(extension)},
                       [](const AssetSource& source) { return T::Read(source.Bytes, source.Location); });
}

template <class... Components>
void AddComponents() {
    (ComponentKinds::Add<Components>(), ...);
}

// From back to front.
void ReadSortingLayers() {
    constexpr const char* location = "Scenes/SortingLayers";
    if (!Assets::Exists<TextAsset>(location)) return;
    const auto text = Assets::Load<TextAsset>(location);
    ContentReader reader(text->Bytes, location);
    std::vector<std::string> names;
    ReadContent(reader, reader.Root(), names);
    SortingLayer::SetAll(names);
}

}   // namespace

void AddWorldContent() {
    ReadSortingLayers();
    AddComponents<Animator, BleedOverlay, Camera, FloatingText, LightningBolt, LineRenderer, Particles, SoundPlayer,
                  SortingGroup, SpriteMask, SpriteRenderer, TextMesh, UiPanel>();
    Sprite::SetSource(UiPackage::FindPicture);
    Assets::AddNames<Sprite>(Sprite::Find);
    Assets::AddKind<Image>({".png", ".jpg", ".webp"}, [](const AssetSource& source) {
        return MakeImage(DecodePixels(source.Bytes.data(), source.Bytes.size(), source.Location));
    });
    AddAsset<Template>(".template.json");
    AddAsset<SceneData>(".scene.json");
    AddAsset<AnimationData>(".animation.json");
    AddAsset<SpriteAtlas>(".xml");
}

}   // namespace engine
