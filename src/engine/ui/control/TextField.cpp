/*
 * Keeps a text with its style and box, and turns them into a layout only when one is needed.
 * Setters that alter the look end in `Change`, which drops the stored layout and, with auto size,
 * measures a new one at once to resize the field. Variables are only collected by `SetVar`;
 * `ApplyVars` puts them into the text.
 */
#include "engine/ui/control/TextField.h"

#include "engine/draw/text/LayoutShelf.h"
#include "engine/draw/text/RichText.h"
#include "engine/ui/package/UiPackage.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// A missing measure follows from the other by the picture's shape: 40 by 20 with a height of 10
// becomes 20 wide. With neither given, it keeps its own size. The function holds the picture, so
// it lives as long as the inline object.
InlineObject FindInlinePicture(std::string_view source, float width, float height) {
    const PicturePtr picture = UiPackage::FindPicture(source);
    if (!picture) return {};
    if (width <= 0) width = height > 0 ? height * picture->Width() / picture->Height() : picture->Width();
    if (height <= 0) height = width * picture->Height() / picture->Width();
    return {width, height, [picture](Canvas& canvas, const Rect& area) { picture->Draw(canvas, area); }};
}

}   // namespace

void TextField::SetText(std::string_view text) {
    // An equal text still matters while there is a template, because setting it ends the template.
    if (text == _text && _template.empty()) return;
    _text = text;
    _template.clear();
    Change();
}

void TextField::SetMarkup(bool on) {
    if (on == _hasMarkup) return;
    _hasMarkup = on;
    Change();
}

void TextField::SetVar(std::string_view name, std::string value) {
    if (!_vars) _vars = std::make_unique<std::map<std::string, std::string, std::less<>>>();
    _vars->insert_or_assign(std::string(name), std::move(value));
}

// The first call keeps the text as the template, so later calls find the placeholders again. If
// only `n` is set, to 3, "{n} of {max}" becomes "3 of {max}": unknown names stay as they are, and
// so does everything after an unclosed brace.
void TextField::ApplyVars() {
    if (!_vars) return;
    if (_template.empty()) _template = _text;
    std::string filled;
    for (size_t at = 0; at < _template.size();) {
        const size_t open = std::min(_template.find('{', at), _template.size());
        filled.append(_template, at, open - at);
        const size_t close = _template.find('}', open);
        if (close == std::string::npos) {
            filled.append(_template, open);
            break;
        }
        const auto var = _vars->find(std::string_view(_template).substr(open + 1, close - open - 1));
        if (var != _vars->end())
            filled += var->second;
        else
            filled.append(_template, open, close + 1 - open);
        at = close + 1;
    }
    if (filled == _text) return;
    _text = std::move(filled);
    Change();
}

void TextField::SetStyle(const TextStyle& style) {
    if (style == _style) return;
    _style = style;
    Change();
}

void TextField::SetColor(Color color) {
    TextStyle style = _style;
    style.SetColor(color);
    SetStyle(style);
}

void TextField::SetAlign(Align horizontal, Align vertical) {
    _box.Horizontal = horizontal, _box.Vertical = vertical;
    Change();
}

void TextField::SetLineGap(float gap) {
    _box.LineGap = gap;
    Change();
}

void TextField::SetShrinking(bool shrinks) {
    _box.Shrink = shrinks, _box.Ellipsis = !shrinks;
    Change();
}

void TextField::SetAutoSize(bool width, bool height) {
    _growsWide = width, _growsHigh = height;
    _box.Shrink = !height && !_box.Ellipsis;
    Change();
}

std::string TextField::Shown() const { return _text; }

const TextLayout& TextField::Layout() const {
    if (!_layout) {
        TextBox box = _box;
        // A growing side is passed as 0, so the present size doesn't influence the one to be
        // measured.
        box.Width = _growsWide ? 0 : Width();
        box.Height = _growsHigh ? 0 : Height();
        _layout = LayoutShelf::Get(Shown(), _style, box, _hasMarkup ? FindInlinePicture : FindInlineObject());
    }
    return *_layout;
}

void TextField::Change() {
    _layout.reset();
    // Between changes the resizing waits for `EndChanges`.
    if (_isChanging || (!_growsWide && !_growsHigh)) return;
    // Keeps `OnSizeChanged` from dropping the layout that is just being used. Sizes are rounded
    // up, 41.2 to 42, so the field isn't smaller than its text.
    _isGrowing = true;
    const TextLayout& layout = Layout();
    Resize(_growsWide ? std::ceil(layout.Width()) : Width(), _growsHigh ? std::ceil(layout.Height()) : Height());
    _isGrowing = false;
}

void TextField::EndChanges() {
    _isChanging = false;
    Change();
}

void TextField::OnSizeChanged(float addedWidth, float) {
    if (_isGrowing) return;
    _layout.reset();
    // Another width can break the lines differently, and so change the height.
    if (_growsHigh && addedWidth != 0) Change();
}

void TextField::Draw(Canvas& canvas) {
    if (!_text.empty()) Layout().Draw(canvas, 0, 0);
}

}   // namespace engine
