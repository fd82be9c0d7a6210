/*
 * Copies effect templates into the scene. GenEffect looks up the table row, lets its type choose
 * the component that will play the effect, and adds that to the copy. It returns a node even on
 * failure, so callers need no null check but must expect one without an asset. The other methods
 * copy a template by its path alone and may return null.
 */
#include "battle/effect/EffectFactory.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/effect/EffectKinds.h"
#include "engine/core/Log.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "framework/table/TableManager.h"
#include "tables/EffectCfg.h"

namespace game::battle {
namespace {

using engine::LogLevel;
using engine::Node;
using engine::Scene;

// Null stands for a type that cannot be played. That includes a number from the table that matches
// no enumerator, since it passes through the switch.
const engine::ComponentKind* KindFor(EffectType type) {
    switch (type) {
        case EffectType::POINTONCE:
            return &engine::KindOf<TargetEffect>;
        case EffectType::MULPOINTONCE:
            return &engine::KindOf<MulTargetEffect>;
        case EffectType::FOLLOWOBJ:
            return &engine::KindOf<FollowEffect>;
        case EffectType::THUNDER:
            return &engine::KindOf<ThunderEffect>;
        case EffectType::LINE:
            return &engine::KindOf<LineEffect>;
        case EffectType::MOVETOWARDS:
            return &engine::KindOf<MoveTowardsEffect>;
        case EffectType::NONE:
        case EffectType::OTHER:
            break;
    }
    return nullptr;
}

Node* CopyAsset(std::string_view path, Node* parent) {
    AssetCacheManager* assets = AssetCacheManager::Ins();
    const auto* asset = assets ? assets->GetAssets<engine::Template>(path) : nullptr;
    return asset ? &Scene::Copy(*asset, parent) : nullptr;
}

}   // namespace

BaseEffectNode& EffectFactory::GenEffect(int eftCid, Node& parent) {
    const auto* row = TableManager::Ins().GetTableData<EffectCfg>(eftCid);
    // A missing row is treated as NONE, so the check of `kind` covers it. Wherever `kind` is set,
    // `row` is set too and its path can be read.
    const EffectType type = row ? EffectType(row->Type) : EffectType::NONE;
    const engine::ComponentKind* kind = KindFor(type);
    Node* object = kind ? CopyAsset(row->Path, &parent) : nullptr;
    if (!kind)
        engine::Log(LogLevel::Error, "The effect ", eftCid, " has no row of a kind that can be played");
    else if (!object)
        engine::Log(LogLevel::Error, "未找到名为 [", eftCid, "] 的特效: ", row->Path);

    // The cast relies on each class in KindFor deriving from BaseEffectNode; one added there must
    // do so as well.
    auto& node = object ? static_cast<BaseEffectNode&>(object->Add(*kind))
                        : Scene::Create("MissingEffect", &parent).Add<BaseEffectNode>();
    node.Cid = eftCid;
    // Null if the row is missing, so code that gets a node has to check this before it reads the
    // row.
    node.EftCfg = row;
    node.EftType = type;
    node._hasAsset = object != nullptr;
    if (object) node.CalEffectDuration();
    return node;
}

Node* EffectFactory::CreateCommEffectGO(std::string_view path, Node* parent) {
    Node* object = CopyAsset(path, parent);
    if (!object) engine::Log(LogLevel::Error, "未找到文件:", path);
    return object;
}

engine::Particles* EffectFactory::CreateCommEffect(std::string_view path, Node* parent) {
    Node* object = CopyAsset(path, parent);
    if (!object) engine::Log(LogLevel::Error, "未找到特效:", path);
    // Null can also mean that the copy has no Particles on its own node, a case that is not
    // logged.
    return object ? object->Get<engine::Particles>() : nullptr;
}

engine::Particles* EffectFactory::CreateBuffLinkEffect(Node* parent) {
    return CreateCommEffect("XGame/Effects/Battle/lianxian", parent);
}

engine::Particles* EffectFactory::CreateCobwebBindingEffect(Node* parent) {
    return CreateCommEffect("XGame/Effects/Battle/miaozhun2", parent);
}

}   // namespace game::battle
