/*
 * Draws the world once for each shown camera. Projection turns places in the world into canvas
 * matrices. Painter first walks the nodes and collects units in _open, then sorts and draws them.
 * When the subtree of a group or of an owner's parts is done, its units are sorted, moved to
 * _closed and replaced by a single unit that holds their range. Groups can therefore nest, and
 * only the outermost units are left to sort at the end.
 */
#include "engine/render/WorldView.h"

#include "engine/core/Recycling.h"
#include "engine/core/collection/StableSort.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <vector>

namespace engine {
namespace {

// Maps world positions onto a canvas, whose y goes down.
class Projection {
public:
    Projection() = default;   // one unit of the world is one unit of the canvas
    Projection(const Camera& camera, float width, float height)
        : _isPerspective(!camera.IsOrthographic),
          _scale(camera.PixelsPerUnit(1, height)),
          _center{width / 2, height / 2} {
        const Affine& eye = camera.Object().WorldPlace();
        const Affine axes{eye.X, eye.Y, eye.Z, {}};
        _eye = eye.Origin;
        // The inverse of the camera's axes, built by mapping the unit vectors back. It has no
        // origin of its own, because the methods below subtract _eye before they turn.
        _toEye = {axes.MapBack({1, 0, 0}), axes.MapBack({0, 1, 0}), axes.MapBack({0, 0, 1}), {}};
    }

    // Depth is measured along the camera's z axis, not as the straight distance to the eye.
    float DepthOf(const Affine& place) const { return float(_toEye.Turn(place.Origin - _eye).z); }
    // Perspective divides by depth, so places at or behind the eye must be left out. Without
    // perspective they can still be drawn.
    bool IsInFront(float depth) const { return !_isPerspective || depth > 0; }

    // In perspective, call this only for places in front. A scale of 100 at distance 1 becomes 25
    // at distance 4. Both the object's y and the canvas's y go down here, so the mixed terms
    // change sign and y.y, negated twice, keeps its own.
    Matrix Map(const Affine& place) const {
        const Point origin = _toEye.Turn(place.Origin - _eye);
        const double scale = _isPerspective ? double(_scale) / origin.z : double(_scale);
        const Point x = _toEye.Turn(place.X) * scale, y = _toEye.Turn(place.Y) * scale;
        return {float(x.x),
                float(-y.x),
                float(-x.y),
                float(y.y),
                float(double(_center.x) + origin.x * scale),
                float(double(_center.y) - origin.y * scale)};
    }

private:
    bool _isPerspective = false;
    float _scale = 1;   // in perspective, at distance 1
    Vector2 _center;
    Point _eye;
    Affine _toEye;
};

// One entry of the drawing order: a renderer, or a group with its own order inside.
struct Unit {
    int layer = 0, order = 0;
    float depth = 0, y = 0;
    uint64_t age = 0;
    const Renderer* renderer = nullptr;   // draws the unit, or sets the look of its parts
    const SortingGroup* group = nullptr;
    uint32_t first = 0, end = 0;   // of its parts, among those that are sorted
    uint32_t arrival = 0;          // breaks the last ties

    // Units that come first are drawn first and end up behind: low layers and orders, then far
    // ones, then those with a higher y. The arrival number makes every two units differ, but it
    // means something only after SortFrom has set it.
    bool operator<(const Unit& other) const {
        if (layer != other.layer) return layer < other.layer;
        if (order != other.order) return order < other.order;
        if (depth != other.depth) return depth > other.depth;
        if (y != other.y) return y > other.y;
        if (age != other.age) return age < other.age;
        return arrival < other.arrival;
    }
};

// Keeps the memory of the last frame.
struct Lists {
    std::vector<Unit> open, closed;
};
// A painter takes these vectors and gives them back when it ends. Another painter made in the
// meantime finds them empty and allocates its own.
PerRun<Lists> idle;

class Painter {
public:
    explicit Painter(const Projection& projection, RecycledVector<const Node*> leftOut = {})
        : _projection(projection),
          _leftOut(std::move(leftOut)),
          _open(std::move(idle->open)),
          _closed(std::move(idle->closed)) {}
    ~Painter() {
        // Clearing keeps the capacity, which is what the next painter gains from.
        _open.clear();
        _closed.clear();
        *idle = {std::move(_open), std::move(_closed)};
    }
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    // `owner` is the nearest renderer above that draws on behalf of other objects.
    void Add(const Node& node, const Renderer* owner = nullptr) {
        // Returning here also skips the children, so hiding a node hides everything below it.
        if (!node.ShownInTree()) return;
        if (!_leftOut.empty() && std::ranges::find(_leftOut, &node) != _leftOut.end()) return;
        // The walk only appends, so the units from here to the end belong to this node and those
        // below it.
        const size_t start = _open.size();
        const SortingGroup* group = nullptr;
        node.ForEach<Component>([&](const Component& component) {
            // The casts below rely on the role alone: a kind with one of these roles must derive
            // from the matching class.
            const ComponentRole role = component.Kind().Role;
            if (role == ComponentRole::SortingGroup && component.IsActive())
                group = static_cast<const SortingGroup*>(&component);
            if (role != ComponentRole::Renderer) return;
            const auto& renderer = static_cast<const Renderer&>(component);
            // A renderer with parts is not added as a unit of its own, and becomes the owner even
            // while disabled, so that its parts can be dropped below. As `owner` is a parameter,
            // the nodes beside this one do not see the change.
            if (renderer.Parts())
                owner = &renderer;
            else if (renderer.IsActive())
                AddRenderer(renderer);
        });
        for (const Node& child : node.Children()) Add(child, owner);

        // Comes before the group, so a group on the same node encloses the owner's unit. For a
        // disabled owner the parts are removed, and Close then finds nothing to do.
        if (owner && owner->Parts() == &node) {
            if (!owner->IsActive()) _open.resize(start);
            Close(start, {.layer = owner->Layer.Rank(), .order = owner->SortingOrder, .renderer = owner}, node);
        }
        if (group) {
            const float y = group->SortsByY ? node.Position().y : 0;
            Close(start, {.layer = group->Layer.Rank(), .order = group->SortingOrder, .y = y, .group = group}, node);
        }
    }

    void Draw(Canvas& canvas) {
        SortFrom(0);
        for (const Unit& unit : _open) Draw(canvas, unit);
    }

private:
    void AddRenderer(const Renderer& renderer) {
        const Node& node = renderer.Object();
        const float depth = _projection.DepthOf(node.WorldPlace());
        if (_projection.IsInFront(depth))
            _open.push_back({renderer.Layer.Rank(), renderer.SortingOrder, depth, 0, node.Age(), &renderer});
    }

    // Replaces the units from `start` on by one that holds them.
    void Close(size_t start, Unit unit, const Node& node) {
        // An empty group must not leave a unit, because Draw takes an empty range for a plain
        // renderer and would use its null pointer.
        if (start == _open.size()) return;
        // Sorting has to precede the move, as ranges in _closed are drawn in the order in which
        // they lie.
        SortFrom(start);
        unit.depth = _projection.DepthOf(node.WorldPlace());
        unit.age = node.Age();
        unit.first = uint32_t(_closed.size());
        // With 5 open units, start 2 and 4 closed ones, units 2 to 4 move to places 4 to 6, the
        // range is 4 to 7, and 3 units stay open. Ranges of inner groups remain valid, since
        // _closed only grows during the walk.
        _closed.insert(_closed.end(), _open.begin() + ptrdiff_t(start), _open.end());
        unit.end = uint32_t(_closed.size());
        _open.resize(start);
        _open.push_back(unit);
    }

    // A stable sort would allocate, so the units are numbered instead.
    void SortFrom(size_t start) {
        for (size_t i = start; i < _open.size(); ++i) _open[i].arrival = uint32_t(i);
        const auto first = _open.begin() + ptrdiff_t(start);
        // The check saves the sort when the units are already in order.
        if (!std::is_sorted(first, _open.end())) std::sort(first, _open.end());
    }

    void Draw(Canvas& canvas, const Unit& unit) {
        if (unit.first == unit.end) return DrawRenderer(canvas, *unit.renderer);
        const Canvas::Scope scope(canvas);
        // Called without moving the canvas to the owner's object, since its look applies to parts
        // that each bring their own place. The scope takes the look back after the last part.
        if (unit.renderer) unit.renderer->Draw(canvas);
        if (unit.group) {
            canvas.Fade(unit.group->Alpha);
            if (unit.group->Tint != White) canvas.Tint(unit.group->Tint);
        }
        for (uint32_t i = unit.first; i < unit.end; ++i) Draw(canvas, _closed[i]);
    }

    void DrawRenderer(Canvas& canvas, const Renderer& renderer) {
        const Matrix place = _projection.Map(renderer.Object().WorldPlace());
        if (IsOutside(canvas, renderer, place)) return;
        // Comparing kinds settles the common case without a dynamic_cast, which remains for
        // classes derived from SpriteRenderer.
        const bool isSprite = &renderer.Kind() == &KindOf<SpriteRenderer>;
        const auto* sprite =
            isSprite ? static_cast<const SpriteRenderer*>(&renderer) : dynamic_cast<const SpriteRenderer*>(&renderer);
        if (sprite && sprite->Masked != MaskUse::None) return DrawMasked(canvas, *sprite, place);
        DrawPlain(canvas, renderer, place);
    }

    static void DrawPlain(Canvas& canvas, const Renderer& renderer, const Matrix& place) {
        const Canvas::Scope scope(canvas);
        canvas.Apply(place);
        renderer.Draw(canvas);
    }

    // Most objects out of view are skipped here.
    static bool IsOutside(const Canvas& canvas, const Renderer& renderer, const Matrix& local) {
        const Rect area = ToCanvas(renderer.Bounds());
        const Matrix place = canvas.Place() * local;
        const float x = place.MapX(area.X + area.W / 2, area.Y + area.H / 2);
        const float y = place.MapY(area.X + area.W / 2, area.Y + area.H / 2);
        const float reachX = (std::abs(place.XX) * area.W + std::abs(place.XY) * area.H) / 2 + margin;
        const float reachY = (std::abs(place.YX) * area.W + std::abs(place.YY) * area.H) / 2 + margin;
        return x + reachX < 0 || y + reachY < 0 || x - reachX > float(canvas.Width()) ||
               y - reachY > float(canvas.Height());
    }

    // Without a matching mask, Outside shows the whole sprite and Inside shows nothing.
    void DrawMasked(Canvas& canvas, const SpriteRenderer& sprite, const Matrix& place) {
        RecycledVector<const SpriteMask*> masks;
        for (const SpriteMask* mask : SpriteMask::Active())
            if (mask->Shape && mask->Layer == sprite.Layer && sprite.SortingOrder >= mask->FirstOrder &&
                sprite.SortingOrder <= mask->LastOrder)
                masks.push_back(mask);
        if (sprite.Masked == MaskUse::Outside) {
            const Canvas::Scope scope(canvas);
            // The limits add up, so what remains lies outside all of the masks.
            for (const SpriteMask* mask : masks) Limit(canvas, *mask, true);
            return DrawPlain(canvas, sprite, place);
        }
        // Once for each mask, without what the earlier ones have shown.
        for (size_t i = 0; i < masks.size(); ++i) {
            const Canvas::Scope scope(canvas);
            // Overlapping masks would otherwise draw the sprite twice where they meet, which shows
            // when it is translucent. For two masks, the first pass fills the first shape and the
            // second pass only the rest of the second.
            for (size_t earlier = 0; earlier < i; ++earlier) Limit(canvas, *masks[earlier], true);
            Limit(canvas, *masks[i], false);
            DrawPlain(canvas, sprite, place);
        }
    }

    // The mask stays in force when the transform is restored.
    void Limit(Canvas& canvas, const SpriteMask& mask, bool outside) const {
        const Affine& world = mask.Object().WorldPlace();
        if (!_projection.IsInFront(_projection.DepthOf(world))) return;
        const Matrix place = _projection.Map(world);
        canvas.Apply(place);
        mask.Shape->Mask(canvas, ToCanvas(mask.Shape->Bounds()), outside);
        // Undone with the inverse rather than a scope, because the end of a scope would lift the
        // mask as well.
        canvas.Apply(place.Inverse());
    }

    static constexpr float margin = 64;   // in pixels, for shadows and outlines

    const Projection& _projection;
    RecycledVector<const Node*> _leftOut;
    std::vector<Unit> _open, _closed;
};

}   // namespace

void DrawWorld(Canvas& canvas) {
    const float width = float(canvas.Width()), height = float(canvas.Height());
    // A copy, so that sorting leaves the shared list of cameras alone. Cameras of equal depth keep
    // their order.
    RecycledVector<Camera*> cameras(Camera::Shown().begin(), Camera::Shown().end());
    StableSortBy(cameras, &Camera::Depth);
    // Loading a template finds its sprites, usually behind a loading screen and long before they are shown.
    if (const Camera* main = Camera::Main(); main && main->IsOrthographic && canvas.Threads())
        Sprite::PaintAhead(*canvas.Threads(), main->PixelsPerUnit(1, height));
    for (const Camera* camera : cameras) {
        // A fully transparent background keeps what the earlier cameras have drawn.
        if (camera->Background.A > 0) canvas.Fill({0, 0, width, height}, camera->Background);
        DrawWorld(canvas, *camera, width, height);
    }
}

void DrawWorld(Canvas& canvas, const Camera& camera, float width, float height) {
    RecycledVector<const Node*> ofOthers;
    // What another camera is set to see is left out of this one's view, unless both see the same
    // node.
    for (const Camera* other : Camera::Shown())
        if (other->Sees && other->Sees != camera.Sees) ofOthers.push_back(other->Sees.Get());
    const Canvas::Scope scope(canvas);
    if (camera.IsOrthographic) canvas.MarkUsualScale(camera.PixelsPerUnit(1, height) / Sprite::UsualPixelsPerUnit);
    // The painter keeps a reference to the projection, so the projection has to be declared first
    // and outlive it.
    const Projection projection(camera, width, height);
    Painter painter(projection, std::move(ofOthers));
    if (camera.Sees)
        painter.Add(*camera.Sees);
    else
        for (const Node& root : World::Get().Roots)
            if (!root.IsHosted()) painter.Add(root);
    painter.Draw(canvas);
}

void DrawHosted(Canvas& canvas, const Node& object) {
    // The plain projection puts the world's origin at the canvas's origin, so the caller has to
    // place and scale the canvas beforehand.
    const Projection flat;
    Painter painter(flat);
    painter.Add(object);
    painter.Draw(canvas);
}

}   // namespace engine
