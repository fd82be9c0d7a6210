#include "engine/draw/picture/PictureReader.h"

#include "engine/draw/picture/PictureLayer.h"
#include "engine/draw/picture/PicturePainter.h"
#include "engine/math/Numbers.h"
#include "engine/text/Parse.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

namespace engine {
namespace {

// The attributes of one element. Any that were never read are reported as typos.
class Element {
public:
    Element(const pugi::xml_node& node, const PictureBook& book) : _node(node), _book(book) {}

    [[noreturn]] void Fail(const std::string& expected) const { throw PictureError(expected, _node.offset_debug()); }

    bool Has(const char* name) const { return !_node.attribute(name).empty(); }

    std::string_view Text(const char* name) {
        _known.insert(name);
        return _node.attribute(name).value();
    }

    std::string_view Needed(const char* name) {
        if (!Has(name)) Fail(fmt::format("expected {}=\"…\" in <{}>", name, _node.name()));
        return Text(name);
    }

    float Number(const char* name, float otherwise) {
        const std::string_view text = Text(name);
        return text.empty() ? otherwise : ToNumber(name, text);
    }

    bool Flag(const char* name) {
        const std::string_view text = Text(name);
        if (text.empty() || text == "no") return false;
        if (text != "yes") Fail(fmt::format("expected yes or no in {}, not \"{}\"", name, text));
        return true;
    }

    Color Tone(const char* name, Color otherwise) {
        const std::string_view text = Text(name);
        return text.empty() ? otherwise : ToColor(name, text);
    }

    std::vector<float> Numbers(const char* name, std::string_view separators = " \n\t") {
        std::vector<float> numbers;
        for (const std::string_view word : SplitWords(Text(name), separators)) numbers.push_back(ToNumber(name, word));
        return numbers;
    }

    Gradient Colors(const char* name) { return ToGradient(name, SplitWords(Text(name)), 0); }

    Line WidthAndColors(const char* name) {
        const auto words = SplitWords(Text(name));
        if (words.empty()) return {};
        if (words.size() < 2) Fail(fmt::format("expected {}=\"width color\"", name));
        return {ToNumber(name, words[0]), ToGradient(name, words, 1)};
    }

    std::vector<SoftEdge> Edges(const char* name) {
        std::vector<SoftEdge> edges;
        for (const std::string_view part : SplitWords(Text(name), ";")) {
            const auto words = SplitWords(part);
            if (words.size() != 4) Fail(fmt::format("expected {}=\"x y blur color\", not \"{}\"", name, part));
            edges.push_back({ToNumber(name, words[0]), ToNumber(name, words[1]), ToNumber(name, words[2]),
                             ToColor(name, words[3])});
        }
        return edges;
    }

    // One value for all sides, two for left and right and for top and bottom, or four.
    std::array<Measure, 4> Sides(const char* name) {
        const auto words = SplitWords(Text(name));
        if (words.empty()) return {};
        if (words.size() == 3 || words.size() > 4) Fail(fmt::format("expected 1, 2 or 4 lengths in {}", name));
        std::array<Measure, 4> sides;
        for (size_t i = 0; i < 4; ++i) {
            const std::string_view word = words[i % words.size()];
            const size_t percent = word.find('%');
            if (percent == std::string_view::npos) {
                sides[i].Units = ToNumber(name, word);
                continue;
            }
            sides[i].Share = ToNumber(name, word.substr(0, percent)) / 100;
            const std::string_view rest = word.substr(percent + 1);   // as in 100%-20
            if (!rest.empty()) sides[i].Units = ToNumber(name, rest);
        }
        return sides;
    }

    void RefuseOthers() const {
        for (const pugi::xml_attribute& attribute : _node.attributes())
            if (!_known.contains(attribute.name()))
                Fail(fmt::format("expected one of {} in <{}>, not {}", fmt::join(_known, ", "), _node.name(),
                                 attribute.name()));
    }

private:
    float ToNumber(const char* name, std::string_view text) const {
        const auto value = ParseFloat(text);
        if (!value) Fail(fmt::format("expected a number in {}, not \"{}\"", name, text));
        return *value;
    }

    Color ToColor(const char* name, std::string_view text) const {
        const auto color = _book.FindColor(text);
        if (!color) Fail(fmt::format("expected a colour in {}, not \"{}\"", name, text));
        return *color;
    }

    Gradient ToGradient(const char* name, const std::vector<std::string_view>& words, size_t first) const {
        static constexpr std::pair<std::string_view, Gradient::Way> ways[] = {{"down", Gradient::Way::Down},
                                                                              {"across", Gradient::Way::Across},
                                                                              {"diagonal", Gradient::Way::Diagonal},
                                                                              {"round", Gradient::Way::Round}};
        Gradient gradient;
        if (first < words.size()) {
            const auto way = std::ranges::find(ways, words[first], &std::pair<std::string_view, Gradient::Way>::first);
            if (way != std::end(ways)) {
                gradient.Course = way->second;
                ++first;
            }
        }
        for (; first < words.size(); ++first) gradient.Colors.push_back(ToColor(name, words[first]));
        return gradient;
    }

    pugi::xml_node _node;
    const PictureBook& _book;
    std::set<std::string_view> _known;
};

// Insets that put a layer on an area of a picture of the given size. They are shares, so they stretch with a panel.
std::array<Measure, 4> InsetsFor(const Rect& area, float width, float height) {
    return {Measure{0, area.X / width}, Measure{0, area.Y / height}, Measure{0, 1 - area.Right() / width},
            Measure{0, 1 - area.Bottom() / height}};
}

// A <shape> or <line> is written in the picture's own units. Returns the area that it covers.
Rect ReadFreePath(Element& from, PictureLayer& layer, bool isLine) {
    const auto path = ShapePath::Parse(from.Needed("d"));
    if (!path) from.Fail("expected a path of M L H V C Q Z with their numbers in d");
    if (isLine) layer.StrokeWidth = from.Number("width", 3);
    const Rect bounds = path->Bounds();
    const float margin = layer.StrokeWidth / 2;
    const Rect area{bounds.X - margin, bounds.Y - margin, bounds.W + 2 * margin, bounds.H + 2 * margin};
    if (!(area.W > 0) || !(area.H > 0)) from.Fail("expected a path that covers some area in d");
    layer.Path = *path;
    layer.Path.Apply(Matrix::Scale(1 / area.W, 1 / area.H) * Matrix::Move(-area.X, -area.Y));
    return area;
}

// at="x y width height" names the middle and the size. Without a height the area is square.
Rect ReadPlace(Element& from) {
    const std::vector<float> at = from.Numbers("at");
    if (at.size() != 3 && at.size() != 4) from.Fail("expected at=\"x y width height\"");
    return {at[0] - at[2] / 2, at[1] - at.back() / 2, at[2], at.back()};
}

void ReadShape(Element& from, PictureLayer& layer, bool hasPath) {
    using Kind = PictureLayer::Kind;
    const std::vector<float> radii = from.Numbers("round");
    if (radii.size() > 1 && radii.size() != 4) from.Fail("expected 1 or 4 radii in round");
    for (size_t i = 0; i < 4 && !radii.empty(); ++i) layer.Radii[i] = radii[i % radii.size()];

    if (layer.Form == Kind::Polygon) {
        from.Needed("points");
        const std::vector<float> numbers = from.Numbers("points", " ,\n\t");
        if (numbers.size() < 6 || numbers.size() % 2 != 0) from.Fail("expected 3 or more corners \"x,y\" in points");
        for (size_t i = 0; i < numbers.size(); i += 2) layer.Points.push_back({numbers[i] / 100, numbers[i + 1] / 100});
    } else if (layer.Form == Kind::Star) {
        layer.Count = ToInt(from.Number("points", 5));
        layer.InnerReach = from.Number("reach", 0.5f);
    } else if (layer.Form == Kind::Rays) {
        layer.Count = ToInt(from.Number("count", 12));
    } else if (layer.Form == Kind::Path && !hasPath) {
        const auto path = ShapePath::Parse(from.Needed("d"));
        if (!path) from.Fail("expected a path of M L H V C Q Z with their numbers in d");
        std::vector<float> view = from.Numbers("view");
        if (view.empty()) view = {100, 100};
        if (view.size() != 2 || !(view[0] > 0) || !(view[1] > 0)) from.Fail("expected view=\"width height\"");
        layer.Path = *path;
        layer.Path.Apply(Matrix::Scale(1 / view[0], 1 / view[1]));
    }
    if (layer.Count < 2 || layer.Count > 360) from.Fail("expected a count from 2 to 360");

    layer.Fill = from.Colors("fill");
    layer.Border = from.WidthAndColors("border");
    const std::vector<float> grain = from.Numbers("grain");
    if (grain.size() == 3 && grain[1] > 0 && grain[2] > 0)
        layer.Texture = {grain[0], grain[1], grain[2]};
    else if (!grain.empty())
        from.Fail("expected grain=\"strength length height\"");
}

void ReadText(Element& from, PictureLayer& layer) {
    layer.Letters = from.Needed("text");
    layer.Style.Size = from.Number("size", 32);
    layer.Style.Bold = from.Flag("bold");
    const Gradient colors = from.Colors("color");
    if (!colors.Colors.empty()) {
        layer.Style.Top = colors.Colors.front();
        layer.Style.Bottom = colors.Colors.back();
    }
}

PictureLayer ReadLayer(const pugi::xml_node& node, const PictureBook& book, float width, float height) {
    using Kind = PictureLayer::Kind;
    static constexpr std::pair<std::string_view, Kind> kinds[] = {
        {"box", Kind::Box},     {"oval", Kind::Oval},  {"polygon", Kind::Polygon}, {"star", Kind::Star},
        {"rays", Kind::Rays},   {"path", Kind::Path},  {"glyph", Kind::Glyph},     {"text", Kind::Text},
        {"use", Kind::Picture}, {"shape", Kind::Path}, {"line", Kind::Path}};
    Element from(node, book);
    const auto kind =
        std::ranges::find(kinds, std::string_view(node.name()), &std::pair<std::string_view, Kind>::first);
    if (kind == std::end(kinds))
        from.Fail(fmt::format(
            "expected box, oval, polygon, star, rays, path, shape, line, glyph, text or use, not <{}>", node.name()));
    PictureLayer layer;
    layer.Form = kind->second;
    const bool isFreePath = kind->first == "shape" || kind->first == "line";
    if (isFreePath)
        layer.Inset = InsetsFor(ReadFreePath(from, layer, kind->first == "line"), width, height);
    else
        layer.Inset = from.Has("at") ? InsetsFor(ReadPlace(from), width, height) : from.Sides("inset");
    layer.Turn = from.Number("turn", 0);
    layer.Mirrored = from.Flag("mirror");
    layer.Alpha = std::clamp(from.Number("alpha", 1), 0.f, 1.f);
    layer.Outline = from.WidthAndColors("outline");
    layer.Shadows = from.Edges("shadow");
    layer.Inner = from.Edges("inner");
    if (layer.Form == Kind::Text) {
        ReadText(from, layer);
    } else if (layer.Form == Kind::Glyph || layer.Form == Kind::Picture) {
        layer.Tint = from.Tone("tint", White);
        layer.Grey = from.Flag("grey");
        if (layer.Form == Kind::Glyph)
            layer.Letters = from.Needed("text");
        else
            layer.Other = book.Find(from.Needed("picture"));
        if (layer.Form == Kind::Picture && !layer.Other)
            from.Fail(fmt::format("expected a picture written earlier, not \"{}\"", from.Text("picture")));
    } else {
        ReadShape(from, layer, isFreePath);
    }
    from.RefuseOthers();
    return layer;
}

}   // namespace

PicturePtr ReadPicture(const pugi::xml_node& node, const PictureBook& book) {
    Element from(node, book);
    const std::string name(from.Needed("name"));
    from.Needed("size");
    const std::vector<float> size = from.Numbers("size");
    if (size.size() != 2 || !(size[0] > 0) || !(size[1] > 0) || size[0] > 4096 || size[1] > 4096)
        from.Fail("expected size=\"width height\", each from 1 to 4096");
    const bool isClipped = from.Flag("clip");
    from.RefuseOthers();
    std::vector<PictureLayer> layers;
    for (const pugi::xml_node& child : node.children()) layers.push_back(ReadLayer(child, book, size[0], size[1]));
    // Its image holds all of them.
    if (!(OverhangOf(layers, size[0], size[1]) <= 1000))
        from.Fail("expected layers that reach at most 1000 out of the picture");
    const auto kind = std::string_view(node.name()) == "panel" ? Picture::Kind::Panel : Picture::Kind::Plain;
    return std::make_shared<const Picture>(name, kind, size[0], size[1], std::move(layers), isClipped);
}

}   // namespace engine
