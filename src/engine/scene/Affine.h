#pragma once

#include "engine/math/Vector.h"

namespace engine {

// A point in double precision: hidden things are parked far out and must come back exactly.
struct Point {
    double x = 0, y = 0, z = 0;

    Point() = default;
    Point(double px, double py, double pz) : x(px), y(py), z(pz) {}
    Point(Vector3 v) : x(double(v.x)), y(double(v.y)), z(double(v.z)) {}
    explicit operator Vector3() const { return {float(x), float(y), float(z)}; }

    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Point operator*(Point a, double f) { return {a.x * f, a.y * f, a.z * f}; }
};

// The axes and origin of a scene object in world space.
struct Affine {
    Point X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1}, Origin;

    Point Turn(Point p) const { return X * p.x + Y * p.y + Z * p.z; }
    Point Map(Point p) const { return Turn(p) + Origin; }

    friend Affine operator*(const Affine& outer, const Affine& inner) {
        return {outer.Turn(inner.X), outer.Turn(inner.Y), outer.Turn(inner.Z), outer.Map(inner.Origin)};
    }

    // The point that Map takes here. Along an axis that is squeezed flat it is 0.
    Point MapBack(Point p) const {
        const Point d = p - Origin;
        const Point yz = Cross(Y, Z);
        const double volume = Dot(X, yz);
        if (volume == 0) return {Along(X, d), Along(Y, d), Along(Z, d)};
        return Point(Dot(d, yz), Dot(d, Cross(Z, X)), Dot(d, Cross(X, Y))) * (1 / volume);
    }

private:
    static double Along(Point axis, Point d) {
        const double square = Dot(axis, axis);
        return square == 0 ? 0 : Dot(axis, d) / square;
    }
    static double Dot(Point a, Point b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    static Point Cross(Point a, Point b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
};

}   // namespace engine
