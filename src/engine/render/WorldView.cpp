#include "engine/render/WorldView.h"

#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <tuple>
#include <vector>

namespace engine {
namespace {

// Something that is drawn at one place of the order: a renderer, or a group with its own order inside.
struct Unit {
    int layer = 0, order = 0;
    float depth = 0;
    uint64_t age = 0;
    const Renderer* renderer = nullptr;
    Matrix place = {};
    size_t first = 0, end = 0;   // of a group, among those that are sorted

    bool operator<(const Unit& other) const {
        // Far ones first; the depth is turned round for that.
        return std::tuple(layer, order, other.depth, age) < std::tuple(other.layer, other.order, depth, other.age);
    }
};

// Keeps the memory of the last frame.
struct Lists {
    std::vector<Unit> open, closed;
};
PerRun<Lists> idle;

class Painter {
public:
    using Find = std::optional<Camera::Placed> (*)(const void* context, const Affine& place);
    Painter(const void* context, Find find)
        : _context(context), _find(find), _open(std::move(idle->open)), _closed(std::move(idle->closed)) {}
    ~Painter() {
        _open.clear();
        _closed.clear();
        *idle = {std::move(_open), std::move(_closed)};
    }
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    void Add(const Node& node) {
        if (!node.ShownInTree()) return;
        const SortingGroup* group = nullptr;
        const size_t start = _open.size();
        node.ForEach<Component>([&](const Component& component) {
            if (!component.IsActive()) return;
            if (const auto* renderer = dynamic_cast<const Renderer*>(&component))
                AddRenderer(node, *renderer);
            else if (const auto* found = dynamic_cast<const SortingGroup*>(&component))
                group = found;
        });
        for (const Node& child : node.Children()) Add(child);
        if (group) Close(node, *group, start);
    }

    void Draw(Canvas& canvas) {
        StableSortFrom(0);
        for (const Unit& unit : _open) Draw(canvas, unit);
    }

private:
    void AddRenderer(const Node& node, const Renderer& renderer) {
        const auto placed = _find(_context, node.WorldPlace());
        if (placed)
            _open.push_back(
                {renderer.Layer.Rank(), renderer.SortingOrder, placed->Depth, node.Age(), &renderer, placed->Place});
    }

    void Close(const Node& node, const SortingGroup& group, size_t start) {
        StableSortFrom(start);
        Unit unit{group.Layer.Rank(), group.SortingOrder, 0, node.Age()};
        if (const auto placed = _find(_context, node.WorldPlace())) unit.depth = placed->Depth;
        unit.first = _closed.size();
        _closed.insert(_closed.end(), _open.begin() + ptrdiff_t(start), _open.end());
        unit.end = _closed.size();
        _open.resize(start);
        _open.push_back(unit);
    }

    void StableSortFrom(size_t start) { std::stable_sort(_open.begin() + ptrdiff_t(start), _open.end()); }

    void Draw(Canvas& canvas, const Unit& unit) {
        for (size_t i = unit.first; i < unit.end; ++i) Draw(canvas, _closed[i]);
        if (!unit.renderer || IsOutside(canvas, unit)) return;
        const auto* sprite = dynamic_cast<const SpriteRenderer*>(unit.renderer);
        if (sprite && sprite->Masked != MaskUse::None) return DrawMasked(canvas, unit, *sprite);
        DrawPlain(canvas, unit);
    }

    static void DrawPlain(Canvas& canvas, const Unit& unit) {
        const Canvas::Scope scope(canvas);
        canvas.Apply(unit.place);
        unit.renderer->Draw(canvas);
    }

    // Parked and distant things cost no more than this.
    static bool IsOutside(const Canvas& canvas, const Unit& unit) {
        const Rect area = ToCanvas(unit.renderer->Bounds());
        const Matrix place = canvas.Place() * unit.place;
        const float x = place.MapX(area.X + area.W / 2, area.Y + area.H / 2);
        const float y = place.MapY(area.X + area.W / 2, area.Y + area.H / 2);
        const float reachX = (std::abs(place.XX) * area.W + std::abs(place.XY) * area.H) / 2 + Margin;
        const float reachY = (std::abs(place.YX) * area.W + std::abs(place.YY) * area.H) / 2 + Margin;
        return x + reachX < 0 || y + reachY < 0 || x - reachX > float(canvas.Width()) ||
               y - reachY > float(canvas.Height());
    }

    void DrawMasked(Canvas& canvas, const Unit& unit, const SpriteRenderer& sprite) {
        std::vector<const SpriteMask*> masks;
        for (const SpriteMask* mask : SpriteMask::Active())
            if (mask->Shape && mask->Layer == sprite.Layer && sprite.SortingOrder >= mask->FirstOrder &&
                sprite.SortingOrder <= mask->LastOrder)
                masks.push_back(mask);
        if (sprite.Masked == MaskUse::Outside) {
            const Canvas::Scope scope(canvas);
            for (const SpriteMask* mask : masks) Limit(canvas, *mask, true);
            return DrawPlain(canvas, unit);
        }
        // Once for each mask, without what the earlier ones have shown.
        for (size_t i = 0; i < masks.size(); ++i) {
            const Canvas::Scope scope(canvas);
            for (size_t earlier = 0; earlier < i; ++earlier) Limit(canvas, *masks[earlier], true);
            Limit(canvas, *masks[i], false);
            DrawPlain(canvas, unit);
        }
    }

    // The limit stays when the place is set back.
    void Limit(Canvas& canvas, const SpriteMask& mask, bool outside) const {
        const auto placed = _find(_context, mask.Object().WorldPlace());
        if (!placed) return;
        canvas.Apply(placed->Place);
        mask.Shape->Mask(canvas, ToCanvas(mask.Shape->Bounds()), outside);
        canvas.Apply(placed->Place.Inverse());
    }

    static constexpr float Margin = 64;   // in pixels, for shadows and outlines

    const void* _context;
    Find _find;
    std::vector<Unit> _open, _closed;
};

struct View {
    const Camera& camera;
    float width, height;
};

}   // namespace

void DrawWorld(Canvas& canvas) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const float width = float(canvas.Width()), height = float(canvas.Height());
    canvas.Fill({0, 0, width, height}, camera->Background);
    DrawWorld(canvas, *camera, width, height);
}

void DrawWorld(Canvas& canvas, const Camera& camera, float width, float height) {
    const View view{camera, width, height};
    Painter painter(&view, [](const void* context, const Affine& place) {
        const View& from = *static_cast<const View*>(context);
        return from.camera.Find(place, from.width, from.height);
    });
    for (const Node& root : World::Get().Roots)
        if (!root.IsHosted()) painter.Add(root);
    painter.Draw(canvas);
}

void DrawHosted(Canvas& canvas, const Node& object) {
    Painter painter(nullptr, [](const void*, const Affine& place) -> std::optional<Camera::Placed> {
        return Camera::Placed{{float(place.X.x), float(-place.Y.x), float(-place.X.y), float(place.Y.y),
                               float(place.Origin.x), float(-place.Origin.y)},
                              float(place.Origin.z)};
    });
    painter.Add(object);
    painter.Draw(canvas);
}

}   // namespace engine
