#pragma once

#include "battle/entity/EntityManager.h"
#include "framework/pool/MultiPlePool.h"
#include "framework/pool/NodePool.h"

#include <string>

namespace game {
struct XMonsterCfg;
}

namespace game::battle {

// What the registry keeps for reuse. Only the registry's own files include this.
struct EntityManager::Pools {
    // By the row's MonsterName.
    template <class T>
    using Entities = MultiPlePool<T*, BaseBattle&, const XMonsterCfg&>;

    explicit Pools(EntityManager& registry);

    template <class T>
    PoolCalls<T*, std::string_view, BaseBattle&, const XMonsterCfg&> CallsFor(
        EntityManager& registry, std::unique_ptr<T> (*create)(BaseBattle&, const XMonsterCfg&));

    bool IsClosed = false;   // the registry has disposed of all entities itself
    Entities<MonsterEntity> Monsters;
    Entities<SummonEntity> Summons;
    Entities<MapEntity> MapEntities;
    NodePool Drops, EarnFloating, Shapes;
    engine::OrderedMap<std::string, engine::Ref<engine::Node>> MonsterTypeRoots;   // by model
};

template <class T>
T* EntityManager::Own(std::unique_ptr<T> entity) {
    T* owned = entity.get();
    if (owned) _owned.push_back(std::move(entity));
    return owned;
}

}   // namespace game::battle
