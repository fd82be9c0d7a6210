#pragma once

#include "battle/bullet/EarlyWarning.h"
#include "battle/entity/EntityRef.h"
#include "engine/core/Recycling.h"
#include "framework/pool/NodePool.h"

#include <string_view>
#include <variant>
#include <vector>

// Markers that anybody can ask for, and that go away by themselves.
namespace game::battle {

struct WarningData {
    EarlyWarningType WarningType = EarlyWarningType::Rectange;
    EntityRef Caster = {}, Target = {};
    std::string_view Path = {};   // of the template
    float DurationTime = 0;       // seconds
    // An ellipse takes its anchor and its scale, a sprint its length.
    engine::RecycledVector<std::variant<EWarningPos, engine::Vector2, float>> Args = {};
};

class BaseWarning : public engine::Component {
public:
    virtual void OnInit(const WarningData& /*data*/) {}   // only for a new marker
    void OnActive(const WarningData& data);
    void Hide();

    void OnCreated() override;
    void OnFrame() override;

protected:
    virtual void Show() {}
    virtual void SetPosition() {}

    EntityRef _caster, _target;
    engine::Vector3 _initScale;
    float _durationTime = 0, _timer = 0;
};

class CircleWarning : public BaseWarning {};

class EllipseWarning : public BaseWarning {
public:
    void OnInit(const WarningData& data) override;

protected:
    void Show() override;
    void SetPosition() override;

private:
    EWarningPos _posType = EWarningPos::Caster;
    engine::Vector2 _scale{1, 1};
};

class SprintWarning : public BaseWarning {
public:
    void OnInit(const WarningData& data) override;
    void OnLate() override;

    // Nothing in the game calls this yet.
    void SetTargetPos(engine::Vector3 position) { _targetPos = position; }

protected:
    void Show() override;
    void SetPosition() override;

private:
    float _chargeDistance = 0;
    engine::Vector3 _targetPos;
};

class StaticLaserWarning : public BaseWarning {
protected:
    void Show() override;
    void SetPosition() override;
};

class TrackLaserWarning : public BaseWarning {
public:
    void OnInit(const WarningData& data) override;
    void OnLate() override { Show(); }

protected:
    void Show() override;

private:
    BeamParts _beam;
};

// Keeps the markers by template. A reused one keeps the Args with which it was made. The pool ends with the
// scene.
class WarningPool : public engine::Component {
public:
    static WarningPool& Instance();
    static WarningPool* Existing();

    // Shows a marker. Returns null if the template is missing, or if a Rectange's has no marker component.
    BaseWarning* Get(const WarningData& data);
    void Clear() { _pool.ReleaseAll(); }
    int ShownCount() const { return _pool.InUseCount(); }

private:
    NodePool _pool{"Warnings"};
};

}   // namespace game::battle
