#include "engine/math/Rotation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr double radians = std::numbers::pi / 180;

}   // namespace

float AngleOf(Vector2 direction) { return float(std::atan2(double(direction.y), double(direction.x)) / radians); }

float AngleTo(Vector2 from, Vector2 to) { return AngleOf(to - from); }

float AngleBetween(Vector2 a, Vector2 b) {
    const double lengths = std::sqrt(double(a.LengthSquared()) * b.LengthSquared());
    if (lengths < 1e-15) return 0;
    return float(std::acos(std::clamp(Dot(a, b) / lengths, -1.0, 1.0)) / radians);
}

Vector2 DirectionOf(float angle) { return {float(std::cos(angle * radians)), float(std::sin(angle * radians))}; }

Vector2 Turned(Vector2 vector, float angle) {
    const Vector2 turn = DirectionOf(angle);
    return {vector.x * turn.x - vector.y * turn.y, vector.x * turn.y + vector.y * turn.x};
}

float FullTurn(float angle) {
    const float rest = std::fmod(angle, 360.f);
    // A tiny negative rest would round up to 360 itself.
    return rest < 0 ? std::fmod(rest + 360.f, 360.f) : rest;
}

float ShortestTurn(float from, float to) { return FullTurn(to - from + 180) - 180; }

Rotation Rotation::AboutAxis(Vector3 axis, float angle) {
    const Vector3 unit = axis.Normalized();
    if (unit.LengthSquared() == 0) return {};
    const double sine = std::sin(angle * radians / 2);
    return Rotation(unit.x * sine, unit.y * sine, unit.z * sine, std::cos(angle * radians / 2)).Normalized();
}

Rotation Rotation::AboutZ(float angle) { return {0, 0, std::sin(angle * radians / 2), std::cos(angle * radians / 2)}; }

Rotation Rotation::FromAngles(Vector3 angles) {
    if (angles.x == 0 && angles.y == 0) return AboutZ(angles.z);
    return AboutAxis({0, 1, 0}, angles.y) * AboutAxis({1, 0, 0}, angles.x) * AboutZ(angles.z);
}

Vector3 Rotation::Angles() const {
    if (IsInPlane()) return {0, 0, FullTurn(float(std::atan2(2 * _w * _z, 1 - 2 * _z * _z) / radians))};
    const double sineX = 2 * (_w * _x - _y * _z);
    double x = std::asin(std::clamp(sineX, -1.0, 1.0));
    double y = std::atan2(2 * (_x * _z + _w * _y), 1 - 2 * (_x * _x + _y * _y));
    double z = std::atan2(2 * (_x * _y + _w * _z), 1 - 2 * (_x * _x + _z * _z));
    if (std::abs(sineX) > 0.9999999) {
        // Looking straight up or down, y and z turn about the same axis: y takes it all.
        y = std::atan2(2 * (_w * _y - _x * _z), 1 - 2 * (_y * _y + _z * _z));
        z = 0;
    }
    return {FullTurn(float(x / radians)), FullTurn(float(y / radians)), FullTurn(float(z / radians))};
}

Vector3 Rotation::Turn(Vector3 v) const {
    const double x = 2 * (_y * v.z - _z * v.y);
    const double y = 2 * (_z * v.x - _x * v.z);
    const double z = 2 * (_x * v.y - _y * v.x);
    return {float(v.x + _w * x + _y * z - _z * y), float(v.y + _w * y + _z * x - _x * z),
            float(v.z + _w * z + _x * y - _y * x)};
}

Rotation Rotation::Inverse() const { return {-_x, -_y, -_z, _w}; }

Rotation::TurnedAxes Rotation::Axes() const {
    if (!IsInPlane()) return {Turn({1, 0, 0}), Turn({0, 1, 0}), Turn({0, 0, 1})};
    const auto cosine = float(1 - 2 * _z * _z), sine = float(2 * _w * _z);
    return {{cosine, sine, 0}, {-sine, cosine, 0}, {0, 0, 1}};
}

Rotation operator*(const Rotation& a, const Rotation& b) {
    return {
        a._w * b._x + a._x * b._w + a._y * b._z - a._z * b._y, a._w * b._y + a._y * b._w + a._z * b._x - a._x * b._z,
        a._w * b._z + a._z * b._w + a._x * b._y - a._y * b._x, a._w * b._w - a._x * b._x - a._y * b._y - a._z * b._z};
}

Rotation Blend(const Rotation& a, const Rotation& b, float t) {
    const double cosine = a._x * b._x + a._y * b._y + a._z * b._z + a._w * b._w;
    const double side = cosine < 0 ? -1 : 1;   // a rotation and its negative are the same: take the nearer one
    const double angle = std::acos(std::min(std::abs(cosine), 1.0));
    const double share = std::clamp(t, 0.f, 1.f);
    double ofA = 1 - share;
    double ofB = share;
    if (angle > 1e-6) {
        ofA = std::sin(ofA * angle) / std::sin(angle);
        ofB = std::sin(ofB * angle) / std::sin(angle);
    }
    ofB *= side;
    return Rotation(ofA * a._x + ofB * b._x, ofA * a._y + ofB * b._y, ofA * a._z + ofB * b._z, ofA * a._w + ofB * b._w)
        .Normalized();
}

Rotation Rotation::Normalized() const {
    const double length = std::sqrt(_x * _x + _y * _y + _z * _z + _w * _w);
    return {_x / length, _y / length, _z / length, _w / length};
}

}   // namespace engine
