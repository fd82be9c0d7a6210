/*
 * Inverts, turns and chains affine transforms, where a product applies its right factor first.
 */
#include "engine/draw/Matrix.h"

#include <cmath>
#include <numbers>

namespace engine {

Matrix Matrix::Inverse() const {
    const float area = XX * YY - XY * YX;
    if (!(std::abs(area) > 1e-9f)) return {0, 0, 0, 0, 0, 0};
    const Matrix turned{YY / area, -XY / area, -YX / area, XX / area, 0, 0};
    // The turned part has no shift of its own, so it maps the old shift, which is then negated:
    // doubling with X = 10 is undone by halving with X = -5.
    return {turned.XX, turned.XY, turned.YX, turned.YY, -turned.MapX(X, Y), -turned.MapY(X, Y)};
}

Matrix Matrix::Turn(float degrees) {
    // Quarter turns are exact, so that pictures stay sharp.
    const float quarters = degrees / 90;
    if (quarters == std::round(quarters)) {
        // Adding 4 lifts negative turns: -90 degrees is -1, then 3, so sine -1.
        const int quarter = static_cast<int>(std::fmod(quarters, 4.f) + 4) % 4;
        const float sine = quarter == 1 ? 1.f : quarter == 3 ? -1.f : 0.f;
        const float cosine = quarter == 0 ? 1.f : quarter == 2 ? -1.f : 0.f;
        return {cosine, -sine, sine, cosine, 0, 0};
    }
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {std::cos(angle), -std::sin(angle), std::sin(angle), std::cos(angle), 0, 0};
}

Matrix operator*(const Matrix& o, const Matrix& i) {
    return {o.XX * i.XX + o.XY * i.YX, o.XX * i.XY + o.XY * i.YY, o.YX * i.XX + o.YY * i.YX,
            o.YX * i.XY + o.YY * i.YY, o.MapX(i.X, i.Y),          o.MapY(i.X, i.Y)};
}

}   // namespace engine
