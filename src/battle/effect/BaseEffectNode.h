#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/effect/EffectTarget.h"
#include "engine/core/Callback.h"
#include "engine/scene/Component.h"

#include <variant>

namespace game {
struct EffectCfg;
}

namespace game::battle {

// A lightning bolt between two world positions.
struct EffectBolt {
    engine::Vector3 Start, End;
};

// A line that joins two entities until it is released.
struct EffectLine {
    EffectTargetRef First, Second = {};
};

// A flight to an entity's hit point. `OnArrival` is not called if the target dies on the way.
struct EffectFlight {
    engine::Vector3 Start;
    EffectTargetRef Target;
    float Seconds = 0;
    engine::Callback<void()> OnArrival = {};
};

// Where an effect plays. A point effect takes a position or an object, a following one an object, and the other kinds
// their own structs.
using EffectArgs =
    std::variant<std::monostate, engine::Vector3, engine::Ref<engine::Node>, EffectBolt, EffectLine, EffectFlight>;

// One pooled instance of a row of `Effect.csv`, as a component on the effect's scene object. Get one from the
// `EffectManager`. A play that has a natural end releases the node.
class BaseEffectNode : public engine::Component {
public:
    int Cid = 0;
    int Duration = 0;   // of one play in milliseconds; negative when nothing in the effect ends
    EffectType EftType = EffectType::NONE;
    const EffectCfg* EftCfg = nullptr;   // null for an id without a row

    // The scene object, or null if the asset is missing.
    engine::Node* Eobj() const { return _hasAsset ? &Object() : nullptr; }

    // A node without an asset releases itself at once; the callback of a flight still runs.
    void Play(EffectArgs args = {});
    // Releases a looping effect. The others end by themselves.
    void Stop();

protected:
    friend class EffectFactory;

    virtual engine::Task<> AsyncPlay(EffectArgs args);
    virtual void CalEffectDuration();

    bool IsLoop() const;
    // Logs the mistake if the row doesn't loop although the effect has no end.
    bool CheckDuration() const;
    void Release();

private:
    bool _hasAsset = false;
};

// Refers to one play of an effect, and tests false once that has been released.
using EffectRef = engine::Ref<BaseEffectNode>;

}   // namespace game::battle
