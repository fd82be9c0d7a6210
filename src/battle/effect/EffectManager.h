#pragma once

#include "battle/core/BaseManager.h"
#include "battle/effect/BaseEffectNode.h"
#include "battle/effect/ShareChain.h"
#include "framework/pool/NodePool.h"

#include <string_view>
#include <unordered_set>

namespace game::battle {

// Owns the battle's pooled visual effects, and turns hit results into floating texts.
//
//     EffectManager::Ins()->ShowEffect(173, position);
//     _glow = EffectManager::Ins()->ShowEffect(id, hero.EntityObj);   // later: ReleaseEffect(_glow)
class EffectManager final : public SharedManager<EffectManager> {
public:
    static constexpr std::string_view EFTROOTNAME = "EffectRoot", SHOWROOT = "EShowRoot", HIDEROOT = "EHideRoot";

    EffectManager();
    void Dispose() override;

    NodePool& Pool() { return _pool; }
    engine::Node* ShowRoot() const { return _showRoot.Get(); }
    engine::Node* HideRoot() const { return _hideRoot.Get(); }

    // Returns a hidden node that is not playing yet. An id without a playable row or asset is logged, and gives a node
    // without `Eobj`.
    BaseEffectNode& GetEffect(int cid);
    // The result is already empty if the play ended at once.
    EffectRef ShowEffect(int cid, EffectArgs args = {});
    // Does nothing if that play has been released already.
    void ReleaseEffect(const EffectRef& effect);
    void ReleaseEffect(BaseEffectNode* effect);

    // `damage` is negative for a loss and positive for healing.
    void ShowDamage(EffectTarget* target, int damage, EHurtType hurtType);
    void ShowHemophagia(EffectTarget* target, int hemophagia);
    void ShowMiss(EffectTarget* target);
    void ShowParrotEnergy(EffectTarget* target, int energy);
    void UpdateUI(EffectTarget& entity);

    // The lines between the entities of a camp that share damage.
    void AddShareLink(EffectTarget& entity, int effectID);
    void RemoveShareLink(EffectTarget& entity);
    void ClearShareEffect();
    void ClearShareEffect(ECamp camp);

    void ShowBossDieEffect(engine::Vector3 pos);

    // Nothing in the game calls these yet.
    void ReleaseAllEffect() { _pool.ReleaseAll(); }
    engine::Task<> Dissolve(EffectTargetRef entity);
    engine::Task<> ResetDissolve(EffectTargetRef entity);

private:
    ShareChain& ChainOf(const EffectTarget& entity);

    engine::Ref<engine::Node> _root, _showRoot, _hideRoot;
    NodePool _pool;
    std::unordered_set<int> _cids;   // the address of an id is its kind in the pool
    ShareChain _shareListPlayer, _shareListOpponent;
};

}   // namespace game::battle
