#pragma once

#include "engine/math/Vector.h"

namespace engine {

// Angles are in degrees and grow counter-clockwise from the x axis.

float AngleOf(Vector2 direction);           // -180 to 180; 0 for the zero vector
float AngleTo(Vector2 from, Vector2 to);    // the direction towards `to`
float AngleBetween(Vector2 a, Vector2 b);   // 0 to 180, whichever side; 0 when one of them is zero
Vector2 DirectionOf(float angle);           // of length 1
Vector2 Turned(Vector2 vector, float angle);
float FullTurn(float angle);                // the same angle, from 0 to below 360
float ShortestTurn(float from, float to);   // -180 to below 180: what to add to `from` to look the same way as `to`

// A rotation in space. a * b turns by b first, then by a.
class Rotation {
public:
    Rotation() = default;   // no rotation

    static Rotation AboutAxis(Vector3 axis, float angle);
    static Rotation AboutZ(float angle);          // within the plane of the board
    static Rotation FromAngles(Vector3 angles);   // about z, then x, then y

    // The angles of FromAngles, each from 0 to below 360.
    Vector3 Angles() const;
    Vector3 Turn(Vector3 vector) const;
    Rotation Inverse() const;

    // The x, y and z axes after the rotation.
    struct TurnedAxes {
        Vector3 X, Y, Z;
    };
    TurnedAxes Axes() const;

    friend Rotation operator*(const Rotation& a, const Rotation& b);

    // Spherical blend along the shorter way, from a at 0 to b at 1, held outside.
    friend Rotation Blend(const Rotation& a, const Rotation& b, float t);

private:
    Rotation(double x, double y, double z, double w) : _x(x), _y(y), _z(z), _w(w) {}
    Rotation Normalized() const;
    bool IsInPlane() const { return _x == 0 && _y == 0; }

    double _x = 0;
    double _y = 0;
    double _z = 0;
    double _w = 1;
};

}   // namespace engine
