#include "engine/draw/picture/ShapePath.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <charconv>
#include <cmath>
#include <memory>
#include <numbers>
#include <type_traits>

namespace engine {
namespace {

constexpr float round = 0.5523f;   // how far a quarter circle's curve is steered, as part of its radius

using Point = ShapePath::Point;

Point Between(Point a, Point b, float share) { return {a.X + (b.X - a.X) * share, a.Y + (b.Y - a.Y) * share}; }
float Distance(Point a, Point b) { return std::hypot(b.X - a.X, b.Y - a.Y); }

FT_Library OutlineLibrary() {
    thread_local const std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)> library(
        [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }(),
        FT_Done_FreeType);
    return library.get();
}

Coverage Draw(FT_Outline& outline, int width, int height) {
    Coverage result(width, height);
    FT_Bitmap bitmap{};
    bitmap.width = static_cast<unsigned>(width);
    bitmap.rows = static_cast<unsigned>(height);
    bitmap.pitch = width;
    bitmap.buffer = result.Row(0);
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    if (!result.IsEmpty()) FT_Outline_Get_Bitmap(OutlineLibrary(), &outline, &bitmap);
    return result;
}

}   // namespace

// The path as FreeType takes it, which counts y upwards.
struct ShapePath::Outline {
    std::vector<FT_Vector> Points;
    // Their signs differ between versions of FreeType.
    std::vector<std::remove_pointer_t<decltype(FT_Outline::tags)>> Tags;
    std::vector<std::remove_pointer_t<decltype(FT_Outline::contours)>> Ends;
    FT_Outline Handle{};

    Outline(const ShapePath& path, int height) {
        const auto fixed = [](float value) { return static_cast<FT_Pos>(std::lround(value * 64)); };
        for (const Point& point : path._points)
            Points.push_back({fixed(point.X), fixed(static_cast<float>(height) - point.Y)});
        for (const char kind : path._kinds)
            Tags.push_back(static_cast<char>(kind == 1 ? FT_CURVE_TAG_ON : FT_CURVE_TAG_CUBIC));
        for (const size_t end : path._ends) Ends.push_back(static_cast<short>(end - 1));
        Handle.n_points = static_cast<short>(Points.size());
        Handle.n_contours = static_cast<short>(Ends.size());
        Handle.points = Points.data();
        Handle.tags = Tags.data();
        Handle.contours = Ends.data();
    }
};

void ShapePath::MoveTo(Point to) {
    _ends.push_back(_points.size());
    LineTo(to);
}

void ShapePath::LineTo(Point to) {
    _points.push_back(to);
    _kinds.push_back(1);
    _ends.back() = _points.size();
}

void ShapePath::CurveTo(Point control1, Point control2, Point to) {
    _points.insert(_points.end(), {control1, control2});
    _kinds.insert(_kinds.end(), {2, 2});
    LineTo(to);
}

ShapePath ShapePath::Box(const Rect& area, const std::array<float, 4>& radii) {
    const float most = std::min(area.W, area.H) / 2;
    const auto radius = [&](int i) { return std::clamp(radii[static_cast<size_t>(i)], 0.f, most); };
    const Point corners[] = {
        {area.X, area.Y}, {area.Right(), area.Y}, {area.Right(), area.Bottom()}, {area.X, area.Bottom()}};
    ShapePath path;
    for (int i = 0; i < 4; ++i) {
        const Point corner = corners[i], before = corners[(i + 3) % 4], after = corners[(i + 1) % 4];
        const float r = radius(i);
        const Point from = Between(corner, before, r / std::max(Distance(corner, before), 1e-3f)),
                    to = Between(corner, after, r / std::max(Distance(corner, after), 1e-3f));
        if (i == 0)
            path.MoveTo(from);
        else
            path.LineTo(from);
        if (r > 0) path.CurveTo(Between(from, corner, round), Between(to, corner, round), to);
    }
    return path;
}

ShapePath ShapePath::Oval(const Rect& area) {
    ShapePath path = Box({-1, -1, 2, 2}, {1, 1, 1, 1});
    path.Apply(Matrix::Move(area.X + area.W / 2, area.Y + area.H / 2) * Matrix::Scale(area.W / 2, area.H / 2));
    return path;
}

ShapePath ShapePath::Polygon(const std::vector<Point>& corners, float radius) {
    ShapePath path;
    const size_t count = corners.size();
    for (size_t i = 0; i < count; ++i) {
        const Point corner = corners[i], before = corners[(i + count - 1) % count], after = corners[(i + 1) % count];
        // A corner may take up to half of its sides.
        const auto start = [&](Point other) {
            return Between(corner, other, std::min(radius / std::max(Distance(corner, other), 1e-3f), 0.5f));
        };
        const Point from = start(before), to = start(after);
        if (i == 0)
            path.MoveTo(from);
        else
            path.LineTo(from);
        if (radius > 0) path.CurveTo(Between(from, corner, round), Between(to, corner, round), to);
    }
    return path;
}

ShapePath ShapePath::Star(const Rect& area, int points, float inner, float radius) {
    std::vector<Point> corners;
    for (int i = 0; i < 2 * points; ++i) {
        const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / static_cast<float>(points);
        const float reach = i % 2 == 0 ? 1 : inner;
        corners.push_back(
            {area.X + area.W / 2 * (1 + reach * std::sin(angle)), area.Y + area.H / 2 * (1 - reach * std::cos(angle))});
    }
    return Polygon(corners, radius);
}

ShapePath ShapePath::Rays(const Rect& area, int count) {
    ShapePath path;
    const Point middle{area.X + area.W / 2, area.Y + area.H / 2};
    const float step = std::numbers::pi_v<float> / static_cast<float>(count);
    for (int i = 0; i < count; ++i) {
        const auto edge = [&](float angle) {
            return Point{middle.X + area.W / 2 * std::sin(angle), middle.Y - area.H / 2 * std::cos(angle)};
        };
        const float angle = 2 * step * static_cast<float>(i);
        path.MoveTo(middle);
        path.LineTo(edge(angle - step / 2));
        path.LineTo(edge(angle + step / 2));
    }
    return path;
}

std::optional<ShapePath> ShapePath::Parse(std::string_view text) {
    ShapePath path;
    Point now, start;
    char command = 0;
    const auto skip = [&] {
        while (!text.empty() && (text[0] == ' ' || text[0] == ',' || text[0] == '\n' || text[0] == '\t'))
            text.remove_prefix(1);
    };
    bool isGood = true;
    const auto number = [&] {
        skip();
        float value = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error != std::errc()) isGood = false;
        text.remove_prefix(static_cast<size_t>(end - text.data()));
        return value;
    };
    for (skip(); isGood && !text.empty(); skip()) {
        if (std::isalpha(static_cast<unsigned char>(text[0]))) {
            command = text[0];
            text.remove_prefix(1);
            if (command == 'Z' || command == 'z') {
                now = start;
                continue;
            }
        }
        const bool isRelative = command >= 'a';
        const Point origin = isRelative ? now : Point{};
        const auto point = [&] {
            const float x = number(), y = number();
            return Point{origin.X + x, origin.Y + y};
        };
        const char kind = static_cast<char>(std::toupper(static_cast<unsigned char>(command)));
        if (kind != 'M' && path._ends.empty()) return {};
        if (kind == 'M') {
            start = now = point();
            path.MoveTo(now);
            command = isRelative ? 'l' : 'L';   // further points are lines
        } else if (kind == 'L') {
            path.LineTo(now = point());
        } else if (kind == 'H') {
            now.X = origin.X + number();
            path.LineTo(now);
        } else if (kind == 'V') {
            now.Y = origin.Y + number();
            path.LineTo(now);
        } else if (kind == 'C') {
            const Point control1 = point(), control2 = point(), to = point();
            path.CurveTo(control1, control2, to);
            now = to;
        } else if (kind == 'Q') {
            const Point control = point(), to = point();
            path.CurveTo(Between(now, control, 2 / 3.f), Between(to, control, 2 / 3.f), to);
            now = to;
        } else {
            return {};
        }
    }
    if (!isGood || path._ends.empty()) return {};
    return path;
}

void ShapePath::Apply(const Matrix& matrix) {
    for (Point& point : _points) point = {matrix.MapX(point.X, point.Y), matrix.MapY(point.X, point.Y)};
}

Rect ShapePath::Bounds() const {
    if (_points.empty()) return {};
    const auto [left, right] = std::ranges::minmax(_points, {}, &Point::X);
    const auto [top, bottom] = std::ranges::minmax(_points, {}, &Point::Y);
    return {left.X, top.Y, right.X - left.X, bottom.Y - top.Y};
}

Coverage ShapePath::Inside(int width, int height) const {
    Outline outline(*this, height);
    return Draw(outline.Handle, width, height);
}

Coverage ShapePath::Along(int width, int height, float lineWidth, bool isOpen) const {
    Outline outline(*this, height);
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(OutlineLibrary(), &stroker);
    FT_Stroker_Set(stroker, static_cast<FT_Fixed>(std::lround(lineWidth * 32)), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Stroker_ParseOutline(stroker, &outline.Handle, isOpen);
    FT_UInt points = 0, parts = 0;
    FT_Stroker_GetCounts(stroker, &points, &parts);
    FT_Outline line{};
    FT_Outline_New(OutlineLibrary(), points, static_cast<FT_Int>(parts), &line);
    line.n_points = 0;
    line.n_contours = 0;
    FT_Stroker_Export(stroker, &line);
    Coverage result = Draw(line, width, height);
    FT_Outline_Done(OutlineLibrary(), &line);
    FT_Stroker_Done(stroker);
    return result;
}

}   // namespace engine
