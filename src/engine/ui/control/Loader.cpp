/*
 * Looks up an address and draws the picture or component found there, fitted into the loader's own
 * area. A component is held in `_content` and not as a child, so the loader itself resizes, paints
 * and releases it. With auto size the loader takes the size of what it found; otherwise `Area`
 * decides at drawing time where it goes.
 */
#include "engine/ui/control/Loader.h"

#include "engine/ui/UiComponent.h"
#include "engine/ui/package/UiPackage.h"

#include <algorithm>

namespace engine {

Loader::~Loader() = default;

// The former content is dropped before the lookup, so an empty or unknown address leaves nothing
// to draw.
void Loader::SetAddress(std::string_view address) {
    if (address == _address) return;
    _address = address;
    _content.reset();
    _picture = nullptr;
    if (_address.empty()) return;
    const UiPackage::Found found = UiPackage::FindItem(_address);
    _picture = found.Picture;
    if (found.Component) _content = found.Component();
    FitContent();
    if (_content && IsOnRoot()) _content->PlayAtOnce();
}

UiComponent* Loader::Content() const { return _content.get(); }

void Loader::SetAutoSize(bool on) {
    _isAutoSized = on;
    FitContent();
}

void Loader::FitContent() {
    if (!_isAutoSized) return;
    if (_picture) Resize(_picture->Width(), _picture->Height());
    if (_content) Resize(_content->Width(), _content->Height());
}

void Loader::OnSizeChanged(float, float) {
    if (_content && _fit == Fit::Stretch) _content->SetSize(Width(), Height());
}

void Loader::EndChildren() { _content.reset(); }

// A picture of 50 by 50 in a loader of 100 by 60 is scaled by 1.2 to 60 by 60 and placed at 20, 0.
// An empty size gets the whole area, which avoids dividing by zero.
Rect Loader::Area(float width, float height) const {
    if (_fit == Fit::Stretch || width <= 0 || height <= 0) return {0, 0, Width(), Height()};
    const float scale = _fit == Fit::None ? 1 : std::min(Width() / width, Height() / height);
    width *= scale, height *= scale;
    return {(Width() - width) / 2, (Height() - height) / 2, width, height};
}

void Loader::Draw(Canvas& canvas) {
    if (_amount <= 0 || (!_picture && !_content)) return;
    const Canvas::Scope scope(canvas);
    // Clipping comes before moving and scaling, so it is measured in the loader's own coordinates:
    // 0.25 from the bottom of a height of 80 leaves the strip from 60 to 80.
    if (_amount < 1) {
        const float width = Width() * _amount, height = Height() * _amount;
        switch (_fillWay) {
            case FillWay::LeftToRight:
                canvas.Clip({0, 0, width, Height()});
                break;
            case FillWay::RightToLeft:
                canvas.Clip({Width() - width, 0, width, Height()});
                break;
            case FillWay::TopToBottom:
                canvas.Clip({0, 0, Width(), height});
                break;
            case FillWay::BottomToTop:
                canvas.Clip({0, Height() - height, Width(), height});
                break;
            case FillWay::Clockwise:
                canvas.MaskSector(Width() / 2, Height() / 2, 0, 360 * _amount);
                break;
        }
    }
    if (_tint != White) canvas.Tint(_tint);
    if (_picture) return _picture->Draw(canvas, Area(_picture->Width(), _picture->Height()));
    const Rect area = Area(_content->Width(), _content->Height());
    canvas.Move(area.X, area.Y);
    // The component paints at its own size, so the canvas is scaled to make it fill the area.
    if (_content->Width() > 0 && _content->Height() > 0)
        canvas.Scale(area.W / _content->Width(), area.H / _content->Height());
    _content->Paint(canvas);
}

}   // namespace engine
