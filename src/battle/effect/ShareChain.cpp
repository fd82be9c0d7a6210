/*
 * Keeps a row of entities whose neighbours are joined by line effects: an entry holds the line
 * from the one before it, so taking an entity out means releasing or re-aiming the line after it.
 */
#include "battle/effect/ShareChain.h"

#include "battle/effect/EffectManager.h"

#include <algorithm>

namespace game::battle {

void ShareChain::Add(EffectManager& effects, EffectTarget& entity, int effectID) {
    EffectRef line;
    if (!_members.empty()) line = effects.ShowEffect(effectID, EffectLine{_members.back().Entity, entity});
    _members.push_back({entity, line});
}

void ShareChain::Remove(EffectManager& effects, const EffectTarget& entity) {
    const auto member =
        std::ranges::find_if(_members, [&](const ShareEffectNode& each) { return each.Entity.Get() == &entity; });
    if (member == _members.end()) return;
    effects.ReleaseEffect(member->Effect);
    const auto next = _members.erase(member);
    if (next == _members.end()) return;
    // With A, B, C, taking out B re-aims C's line to run from A, while taking out A leaves B
    // first, where no line belongs.
    if (next == _members.begin())
        effects.ReleaseEffect(next->Effect);
    else if (next->Effect)
        next->Effect->Play(EffectLine{std::prev(next)->Entity, next->Entity});
}

void ShareChain::Clear(EffectManager& effects) {
    for (const ShareEffectNode& member : _members) effects.ReleaseEffect(member.Effect);
    _members.clear();
}

}   // namespace game::battle
