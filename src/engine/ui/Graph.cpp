/*
 * Draws something hosted and, over it, a rectangle with an optional border and corners. The
 * setters drop the cached picture, and the next Draw that needs one makes it again from the
 * present values.
 */
#include "engine/ui/Graph.h"

#include "engine/draw/PictureLayer.h"

#include <array>

namespace engine {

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

std::unique_ptr<UiHosted> Graph::Host(std::unique_ptr<UiHosted> hosted) {
    // After the swap `hosted` holds the former one, which goes back to the caller without a call
    // to SetShown.
    std::swap(_hosted, hosted);
    _isHostShown = IsShown();
    if (_hosted) _hosted->SetShown(_isHostShown);
    return hosted;
}

void Graph::OnShownChanged() {
    // Showing restarts an effect, so the call is passed on just when the state really changes.
    if (!_hosted || _isHostShown == IsShown()) return;
    _isHostShown = IsShown();
    _hosted->SetShown(_isHostShown);
}

void Graph::OnGone() { _hosted.reset(); }

PicturePtr Graph::MakeShape() const {
    PictureLayer box;
    if (_fill.A) box.Fill.Colors = {_fill};
    if (_lineWidth > 0) box.Border = {_lineWidth, {Gradient::Way::Down, {_line}}};
    box.Radii = _corners;
    return std::make_shared<Picture>("a graph", Picture::Kind::Panel, 100.f, 100.f, std::vector{box}, true);
}

void Graph::Draw(Canvas& canvas) {
    if (_hosted) {
        // What is hosted expects y up. The scope ends before the rectangle is drawn, which must
        // not be flipped.
        const Canvas::Scope scope(canvas);
        canvas.Scale(1, -1);
        _hosted->Draw(canvas);
    }
    if (_fill.A == 0 && _lineWidth <= 0) return;
    const bool isPlain = _lineWidth <= 0 && _corners == std::array<float, 4>{};
    // A plain fill needs no picture.
    if (isPlain) return canvas.Fill({0, 0, Width(), Height()}, _fill);
    if (!_shape) _shape = MakeShape();
    _shape->Draw(canvas, {0, 0, Width(), Height()});
}

}   // namespace engine
