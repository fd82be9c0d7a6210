#include "ui_common/tools/UiEffects.h"

#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "engine/ui/control/Graph.h"
#include "framework/asset/SimCacheManager.h"
#include "framework/extension/SceneObject_Extension.h"

namespace game::CommonTools {

engine::Node* CreatEffect(engine::Graph& holder, std::string_view path, engine::Vector3 scale, bool isIgnoreTimescale) {
    if (engine::Node* shown = holder.Hosted(); shown && shown->Name() == path) return shown;
    engine::Node* effect = Instantiate(SimCacheManager::Ins().GetAssets<engine::Template>(path));
    if (!effect) return nullptr;
    effect->SetName(path);
    if (scale != engine::Vector3()) effect->SetLocalScale(scale);
    if (isIgnoreTimescale)
        for (engine::Particles* particles : effect->AllBelow<engine::Particles>()) particles->IsUnscaled = true;
    if (engine::Node* before = holder.Host(effect)) engine::Scene::Destroy(before);
    return effect;
}

void IgnoreTimeScale(engine::Node& root) {
    for (engine::Node& child : root.Children())
        for (engine::Particles* particles : child.AllBelow<engine::Particles>()) particles->IsUnscaled = true;
}

}   // namespace game::CommonTools
