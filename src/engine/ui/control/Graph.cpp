#include "engine/ui/control/Graph.h"

#include "engine/draw/picture/PictureLayer.h"
#include "engine/render/WorldView.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiRoot.h"

#include <utility>

namespace engine {

Graph::~Graph() = default;

void Graph::SetFill(Color fill) {
    _fill = fill;
    _shape = nullptr;
}

void Graph::SetLine(float width, Color color) {
    _lineWidth = width, _line = color;
    _shape = nullptr;
}

void Graph::SetCorners(std::array<float, 4> radii) {
    _corners = radii;
    _shape = nullptr;
}

Node* Graph::Host(Node* object) {
    Node* before = _hosted.Get();
    if (object == before) return nullptr;
    if (before) {
        // At the scale of a window, it would fill the camera's view until it is destroyed.
        before->SetShown(false);
        before->SetHosted(false);
    }
    _hosted = object;
    if (!object) return before;
    object->SetParent(nullptr, false);
    object->SetHosted(true);
    UiRoot::Get().AddHost(*this);
    ShowHosted();
    return before;
}

void Graph::ShowHosted() {
    if (_hosted) _hosted->SetShown(IsShownOnRoot());
}

void Graph::OnShownChanged() { ShowHosted(); }
void Graph::OnGone() { Scene::Destroy(std::exchange(_hosted, nullptr).Get()); }

PicturePtr Graph::MakeShape() const {
    PictureLayer box;
    if (_fill.A) box.Fill.Colors = {_fill};
    if (_lineWidth > 0) box.Border = {_lineWidth, {Gradient::Way::Down, {_line}}};
    box.Radii = _corners;
    return std::make_shared<Picture>("a graph", Picture::Kind::Panel, 100.f, 100.f, std::vector{box}, true);
}

void Graph::Draw(Canvas& canvas) {
    if (_hosted) DrawHosted(canvas, *_hosted);
    if (_fill.A == 0 && _lineWidth <= 0) return;
    const bool isPlain = _lineWidth <= 0 && _corners == std::array<float, 4>{};
    if (isPlain) return canvas.Fill({0, 0, Width(), Height()}, _fill);
    if (!_shape) _shape = MakeShape();
    _shape->Draw(canvas, {0, 0, Width(), Height()});
}

}   // namespace engine
