#pragma once

#include "engine/draw/Matrix.h"
#include "engine/draw/Rect.h"
#include "engine/draw/pixel/Coverage.h"

#include <array>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// An outline of lines and curves, in pixels. Every part of it is closed.
class ShapePath {
public:
    struct Point {
        float X = 0, Y = 0;
    };

    void MoveTo(Point to);
    void LineTo(Point to);
    void CurveTo(Point control1, Point control2, Point to);

    // Corners from the upper left one clockwise.
    static ShapePath Box(const Rect& area, const std::array<float, 4>& radii);
    static ShapePath Oval(const Rect& area);
    static ShapePath Polygon(const std::vector<Point>& corners, float radius);
    // `inner`: how far the inner corners lie from the middle, as part of the outer ones.
    static ShapePath Star(const Rect& area, int points, float inner, float radius);
    static ShapePath Rays(const Rect& area, int count);
    // The form of SVG: M L H V C Q Z, capital letters absolute, small ones relative. Returns nullopt when malformed.
    static std::optional<ShapePath> Parse(std::string_view text);

    void Apply(const Matrix& matrix);

    Rect Bounds() const;   // of all points, including the control points of curves

    Coverage Inside(int width, int height) const;
    // The line itself, with round joints. An open line doesn't return to its start and has round ends.
    Coverage Along(int width, int height, float lineWidth, bool isOpen = false) const;

private:
    struct Outline;

    std::vector<Point> _points;
    std::vector<char> _kinds;    // 1: on the line, 2: steers a curve
    std::vector<size_t> _ends;   // of the parts
};

}   // namespace engine
