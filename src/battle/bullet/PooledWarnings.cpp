#include "battle/bullet/PooledWarnings.h"

#include "battle/bullet/BulletTools.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/entity/CombatEntity.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::LogLevel;
using engine::Node;
using engine::Vector2;

namespace {

engine::Ref<WarningPool> pool;

template <class T>
const T* ArgOf(const WarningData& data, size_t index) {
    return index < data.Args.size() ? std::get_if<T>(&data.Args[index]) : nullptr;
}

BaseWarning* AddMarker(Node& object, EarlyWarningType type) {
    switch (type) {
        case EarlyWarningType::Sprint:
            return &object.GetOrAdd<SprintWarning>();
        case EarlyWarningType::Circle:
            return &object.GetOrAdd<CircleWarning>();
        case EarlyWarningType::Ellipse:
            return &object.GetOrAdd<EllipseWarning>();
        case EarlyWarningType::TrackLaser:
            return &object.GetOrAdd<TrackLaserWarning>();
        case EarlyWarningType::StaticLaser:
            return &object.GetOrAdd<StaticLaserWarning>();
        case EarlyWarningType::Rectange:
            break;
    }
    return object.Get<BaseWarning>();
}

}   // namespace

void BaseWarning::OnActive(const WarningData& data) {
    _durationTime = data.DurationTime;
    _caster = data.Caster;
    _target = data.Target;
    _timer = 0;
    Object().SetShown(true);
    SetPosition();
    Show();
}

void BaseWarning::Hide() {
    if (NodePool::IsInUse(Object())) NodePool::Release(Object());
}

void BaseWarning::OnCreated() { _initScale = Object().LocalScale(); }

void BaseWarning::OnFrame() {
    _timer += engine::Clock::Dt();
    if (_timer <= WarningPlacementTime) SetPosition();
    if (_timer >= _durationTime) Hide();
}

void EllipseWarning::OnInit(const WarningData& data) {
    const auto* anchor = ArgOf<EWarningPos>(data, 0);
    const auto* scale = ArgOf<Vector2>(data, 1);
    if (!anchor || !scale) return engine::Log(LogLevel::Error, "EllipseWarning args is Invalid");
    _posType = *anchor;
    _scale = *scale;
}

void EllipseWarning::Show() {
    Object().SetLocalScale(_scale.WithZ(_initScale.z));
    FitParticles(Object(), _durationTime);
}

void EllipseWarning::SetPosition() {
    if (const EntityRef& anchor = _posType == EWarningPos::Target ? _target : _caster)
        Object().SetPosition(anchor->HitPoint());
}

void SprintWarning::OnInit(const WarningData& data) {
    const auto* distance = ArgOf<float>(data, 0);
    if (!distance) return engine::Log(LogLevel::Error, "SprintWarning args is null");
    _chargeDistance = *distance;
}

void SprintWarning::OnLate() {
    if (_timer > WarningPlacementTime || !_caster || !_caster->EntityObj) return;
    const Vector2 way = (_targetPos - _caster->Position()).Plane();
    SetTurn(Object(), engine::AngleOf(_caster->EntityObj->LocalScale().x > 0 ? -way : way));
}

void SprintWarning::Show() {
    const float width = FactorToWidth(Object(), _chargeDistance) * Object().LocalScale().x;
    Object().SetLocalScale({width, _initScale.y, _initScale.z});
}

void SprintWarning::SetPosition() {
    if (_caster) Object().SetPosition(_caster->Position() + SprintWarningOffset.WithZ());
}

void StaticLaserWarning::Show() {
    if (_caster && _target)
        SetTurn(Object(), engine::AngleTo(_caster->HitPoint().Plane(), _target->HitPoint().Plane()));
}

void StaticLaserWarning::SetPosition() {
    if (_caster) Object().SetPosition(_caster->HitPoint());
}

void TrackLaserWarning::OnInit(const WarningData&) {
    _beam = BeamParts(Object(), "Front", "Mid", "Back", "TrackEffect");
}

void TrackLaserWarning::Show() {
    if (!_caster || !_target) return engine::Log(LogLevel::Error, "TrackLaserWarning target or caster is null");
    Object().SetPosition(_caster->HitPoint());
    LayOutBeam(Object(), _beam, _caster->HitPoint().Plane(), _target->HitPoint().Plane());
}

WarningPool& WarningPool::Instance() {
    if (!pool) pool = engine::Scene::Create("WarningPool").Add<WarningPool>();
    return *pool;
}

WarningPool* WarningPool::Existing() { return pool.Get(); }

BaseWarning* WarningPool::Get(const WarningData& data) {
    AssetCacheManager* assets = AssetCacheManager::Ins();
    const auto* asset = assets ? assets->GetAssets<engine::Template>(data.Path) : nullptr;
    if (!asset) return nullptr;

    const auto create = [&](Node& parent) -> Node& {
        Node& made = engine::Scene::Copy(*asset, &parent);
        if (auto* skillMarker = made.Get<EarlyWarning>()) skillMarker->SetEnabled(false);   // skills share templates
        if (BaseWarning* marker = AddMarker(made, data.WarningType)) marker->OnInit(data);
        return made;
    };
    Node& object = _pool.Get(asset, create, &Object());
    BaseWarning* marker = object.Get<BaseWarning>();
    if (marker)
        marker->OnActive(data);
    else
        NodePool::Release(object);
    return marker;
}

}   // namespace game::battle
