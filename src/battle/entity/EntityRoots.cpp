/*
 * Finds or creates the scene nodes that battle objects hang under, mostly as a root with one child
 * for things in use and one for parked things. Moving an object between the two children takes it
 * in or out of view.
 */
#include "battle/entity/EntityRoots.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"

namespace game::battle {
namespace {

using engine::Scene;

constexpr engine::Vector3 outOfSight = {100000, 0, 0};

EntityRoots::Pair MakePair(std::string_view rootName, const std::string& prefix,
                           engine::Vector3 hidePosition = outOfSight) {
    engine::Node& root = Scene::FindOrCreate(rootName);
    EntityRoots::Pair pair{root, Scene::FindOrCreate(prefix + "SHOWROOT", &root),
                           Scene::FindOrCreate(prefix + "HIDEROOT", &root)};
    // Only the hide child is moved away. With the prefix M the children are MSHOWROOT and
    // MHIDEROOT.
    pair.Hide->SetPosition(hidePosition);
    return pair;
}

}   // namespace

EntityRoots::EntityRoots()
    : Player(MakePair("PLAYERROOT", "P", {120000, 120000, 120000})),
      Monster(MakePair("MONSTERROOT", "M")),
      Drop(MakePair("DROPITEMROOT", "D")),
      EarnFloating(MakePair("EARNFLOATINGROOT", "E")),
      Summon(MakePair("SUMMONROOT", "SUMMON")),
      Public(Scene::FindOrCreate("PUBLICROOT")),
      Warning(MakePair("WARNINGROOT", "WARNING")) {
    // This root has no hide child, so it lies out of sight as a whole.
    Public->SetPosition(outOfSight);
    // The root may have been found rather than created, so an existing sorting group is reused.
    auto& floatingTexts = EarnFloating.Root->GetOrAdd<engine::SortingGroup>();
    floatingTexts.Layer = engine::SortingLayer("Combat");
    floatingTexts.SortingOrder = 10;
}

}   // namespace game::battle
