#pragma once

namespace engine {

// An affine transform: x' = XX x + XY y + X, y' = YX x + YY y + Y.
struct Matrix {
    float XX = 1, XY = 0, YX = 0, YY = 1, X = 0, Y = 0;

    float MapX(float x, float y) const { return XX * x + XY * y + X; }
    float MapY(float x, float y) const { return YX * x + YY * y + Y; }
    Matrix Inverse() const;   // all zero when the area shrinks to nothing

    static Matrix Move(float x, float y) { return {1, 0, 0, 1, x, y}; }
    static Matrix Scale(float x, float y) { return {x, 0, 0, y, 0, 0}; }
    static Matrix Turn(float degrees);   // clockwise where y goes down

    friend bool operator==(const Matrix&, const Matrix&) = default;
};

Matrix operator*(const Matrix& outer, const Matrix& inner);   // first inner, then outer

}   // namespace engine
