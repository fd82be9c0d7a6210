#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>

namespace engine {

// Vectors shorter than this have no direction: normalising one returns zero.
constexpr float ShortestLength = 0.00001f;

struct Vector3;

// A point or direction in the plane. Two are equal when they nearly coincide, so == suits no map or set.
struct Vector2 {
    float x = 0;
    float y = 0;

    float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vector2 Normalized() const;                         // of length 1, or zero
    Vector2 Perpendicular() const { return {-y, x}; }   // a quarter turn counter-clockwise
    Vector3 WithZ(float z = 0) const;

    Vector2& operator+=(Vector2 other) { return x += other.x, y += other.y, *this; }
    Vector2& operator-=(Vector2 other) { return x -= other.x, y -= other.y, *this; }
    Vector2& operator*=(float factor) { return x *= factor, y *= factor, *this; }
    Vector2& operator/=(float divisor) { return x /= divisor, y /= divisor, *this; }
};

// The same in space.
struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    Vector3 Normalized() const;
    Vector2 Plane() const { return {x, y}; }

    Vector3& operator+=(Vector3 other) { return x += other.x, y += other.y, z += other.z, *this; }
    Vector3& operator-=(Vector3 other) { return x -= other.x, y -= other.y, z -= other.z, *this; }
    Vector3& operator*=(float factor) { return x *= factor, y *= factor, z *= factor, *this; }
    Vector3& operator/=(float divisor) { return x /= divisor, y /= divisor, z /= divisor, *this; }
};

inline Vector3 Vector2::WithZ(float z) const { return {x, y, z}; }

template <class T>
concept Vector = std::same_as<T, Vector2> || std::same_as<T, Vector3>;

template <Vector T>
T operator+(T a, T b) {
    return a += b;
}
template <Vector T>
T operator-(T a, T b) {
    return a -= b;
}
template <Vector T>
T operator-(T a) {
    return a *= -1;
}
template <Vector T>
T operator*(T a, float factor) {
    return a *= factor;
}
template <Vector T>
T operator*(float factor, T a) {
    return a *= factor;
}
template <Vector T>
T operator/(T a, float divisor) {
    return a /= divisor;
}
template <Vector T>
bool operator==(T a, T b) {
    return (a - b).LengthSquared() < 1e-10f;
}

template <Vector T>
float Distance(T a, T b) {
    return (a - b).Length();
}
inline float PlaneDistance(Vector3 a, Vector3 b) { return Distance(a.Plane(), b.Plane()); }

inline float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
inline float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

inline Vector2 Vector2::Normalized() const {
    const float length = Length();
    return length < ShortestLength ? Vector2{} : *this / length;
}
inline Vector3 Vector3::Normalized() const {
    const float length = Length();
    return length < ShortestLength ? Vector3{} : *this / length;
}

// From a at 0 to b at 1, held outside.
template <Vector T>
T Lerp(T a, T b, float t) {
    return a + (b - a) * std::clamp(t, 0.f, 1.f);
}

// One step of at most maxStep toward the target, never past it.
template <Vector T>
T MoveToward(T current, T target, float maxStep) {
    const T way = target - current;
    const float distance = way.Length();
    return distance <= maxStep || distance == 0 ? target : current + way / distance * maxStep;
}

}   // namespace engine
