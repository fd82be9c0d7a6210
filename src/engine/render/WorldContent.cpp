/*
 * Fills the registries that content is later looked up in. Settings come first: they fix the
 * sorting layers, the address prefixes and which physics layers meet. Then come the component
 * kinds, the source of sprites and the readers for each asset extension.
 */
#include "engine/render/WorldContent.h"

#include "engine/ai/BehaviorTree.h"
#include "engine/ai/PathFinder.h"
#include "engine/anim/Animator.h"
#include "engine/anim/FeedbackPlayer.h"
#include "engine/anim/Skeleton.h"
#include "engine/assets/Assets.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/json/Json.h"
#include "engine/physics/Body.h"
#include "engine/render/BleedOverlay.h"
#include "engine/render/Camera.h"
#include "engine/render/FloatingTexts.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/SpriteAtlas.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/ComponentKinds.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/package/UiPackage.h"

namespace engine {
namespace {

// Binds an extension to the type's own static Read, so T needs one that takes the bytes and the
// location.
template <class T>
void AddAsset(std::string extension) {
    Assets::AddKind<T>({std::move(extension)},
                       [](const AssetSource& source) { return T::Read(source.Bytes, source.Location); });
}

// The fold over the comma registers the kinds one by one, in the order of the list.
template <class... Components>
void AddComponents() {
    (ComponentKinds::Add<Components>(), ...);
}

// Calls `read` with one of the scenes' settings, if the content has it.
template <class Read>
void ReadSettings(const char* location, Read read) {
    // Each settings file is optional; without it the defaults stay as they are.
    if (!Assets::Exists<TextAsset>(location)) return;
    // Held in a local so that the bytes outlive the reader and the call to `read`.
    const auto text = Assets::Load<TextAsset>(location);
    ContentReader reader(text->Bytes, location);
    read(reader);
}

// From back to front.
void ReadSortingLayers(ContentReader& reader) {
    std::vector<std::string> names;
    ReadContent(reader, reader.Root(), names);
    SortingLayer::SetAll(names);
}

// Each key is an address prefix and its value the folder it stands for.
void ReadAddresses(ContentReader& reader) {
    for (const auto& [prefix, json] : reader.Root().items()) {
        std::string folder;
        ReadContent(reader, json, folder);
        Assets::AddPrefix(prefix, folder);
    }
}

// Each key is a layer and its value the list of layers it meets: "A": ["B", "C"] joins A with B
// and A with C.
void ReadContacts(ContentReader& reader) {
    for (const auto& [name, json] : reader.Root().items()) {
        std::vector<std::string> others;
        ReadContent(reader, json, others);
        for (const std::string& other : others) {
            const int a = Scene::LayerIndex(name), b = Scene::LayerIndex(other);
            if (a < 0 || b < 0) reader.Expected("the names of layers", json);
            Physics::SetLayersMeet(a, b);
        }
    }
}

}   // namespace

void AddWorldContent() {
    // Must run before any content that names a sorting layer is read, because a name that is still
    // unknown turns into Default and stays so.
    ReadSettings("Scenes/SortingLayers", ReadSortingLayers);
    ReadSettings("Scenes/Addresses", ReadAddresses);
    ReadSettings("Scenes/Contacts", ReadContacts);
    // An engine component has to be in this list before scene data can use it.
    AddComponents<Animator, BehaviorTree, BleedOverlay, Body, BoxCollider, Camera, CircleCollider, FeedbackPlayer,
                  FloatingText, LightningBolt, LineRenderer, Particles, PathAvoidance, PathFinder, Skeleton,
                  SoundPlayer, SortingGroup, SpriteMask, SpriteRenderer, TextMesh, UiPanel>();
    // Setting the source also forgets the sprites found so far, including names that failed while
    // there was none.
    Sprite::SetSource(UiPackage::FindPicture);
    Assets::AddNames<Sprite>(Sprite::Find);
    Assets::AddKind<Image>({".png", ".jpg", ".webp"}, [](const AssetSource& source) {
        return MakeImage(DecodePixels(source.Bytes.data(), source.Bytes.size(), source.Location));
    });
    // These kinds are all JSON, so the longer extensions tell them apart.
    AddAsset<Template>(".template.json");
    AddAsset<SceneData>(".scene.json");
    AddAsset<AnimationData>(".animation.json");
    AddAsset<TreeData>(".tree.json");
    AddAsset<SpriteAtlas>(".xml");
}

}   // namespace engine
