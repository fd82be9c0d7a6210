#include "tools/windows/Sheets.h"

#include "engine/draw/text/TextLayout.h"

#include <algorithm>

namespace tools {

using namespace engine;

namespace {

constexpr int windowWidth = 270, gap = 12, titleHeight = 32;

void Write(Canvas& canvas, std::string_view text, const Rect& area, Align align) {
    const TextBox box{
        .Width = area.W, .Height = area.H, .Shrink = true, .Horizontal = align, .Vertical = Align::Middle};
    TextLayout(text, {.Size = 20}, box).Draw(canvas, area.X, area.Y);
}

// Pictures in lines, as large as they are but for the largest.
class PictureSheet {
public:
    PictureSheet(const PictureBook& book, const std::vector<std::string>& parts) {
        for (const PicturePtr& picture : book.All()) {
            const auto has = [&](const std::string& part) { return picture->Name().find(part) != std::string::npos; };
            if (parts.empty() || std::ranges::any_of(parts, has)) Place(picture);
        }
    }

    int Height() const { return int(_y + _lineHeight) + titleHeight + gap; }

    void Draw(Canvas& canvas) const {
        for (const auto& [picture, area] : _places) {
            const float width = std::max(area.W, narrowest);
            picture->Draw(canvas, area);
            Write(canvas, picture->Name(), {area.X + (area.W - width) / 2, area.Bottom() + 2, width, titleHeight},
                  Align::Middle);
        }
    }

    static constexpr int sheetWidth = 1500;

private:
    static constexpr float largest = 340, narrowest = 150;

    void Place(const PicturePtr& picture) {
        const float fit = std::min(1.f, largest / std::max(picture->Width(), picture->Height()));
        const float w = picture->Width() * fit, h = picture->Height() * fit, place = std::max(w, narrowest);
        if (_x + place + gap > sheetWidth) {
            _x = gap;
            _y += _lineHeight + titleHeight + gap;
            _lineHeight = 0;
        }
        _places.push_back({picture, {_x + (place - w) / 2, _y, w, h}});
        _x += place + gap;
        _lineHeight = std::max(_lineHeight, h);
    }

    std::vector<std::pair<PicturePtr, Rect>> _places;
    float _x = gap, _y = gap, _lineHeight = 0;
};

}   // namespace

void WindowSheet::Add(const std::string& name, const Pixels& picture) {
    const int height = picture.Height() * windowWidth / picture.Width();
    _cells.push_back({name, MakeImage(picture.Resized(windowWidth, height))});
    _height = std::max(_height, height);
}

void WindowSheet::Save(const std::string& file) const {
    const int count = int(_cells.size()), columns = std::clamp(count, 1, 8), rows = (count + columns - 1) / columns;
    const int cellWidth = windowWidth + gap, cellHeight = _height + titleHeight + gap;
    Canvas canvas(columns * cellWidth + gap, rows * cellHeight + gap);
    canvas.Begin({24, 34, 50, 255});
    for (int i = 0; i < count; ++i) {
        const Cell& cell = _cells[size_t(i)];
        const auto x = float(gap + i % columns * cellWidth), y = float(gap + i / columns * cellHeight);
        Write(canvas, cell.Name, {x, y, windowWidth, titleHeight}, Align::Start);
        canvas.Draw(cell.Picture, x, y + titleHeight);
    }
    canvas.Finish();
    SavePng(canvas.Result(), file);
}

Pixels DrawPictureSheet(const PictureBook& book, const std::vector<std::string>& parts) {
    const PictureSheet sheet(book, parts);
    Canvas canvas(PictureSheet::sheetWidth, sheet.Height());
    for (int frame = 0; frame < 2; ++frame) {   // the second time everything has come to rest
        canvas.Begin({70, 110, 150, 255});
        sheet.Draw(canvas);
        canvas.Finish();
    }
    return canvas.Result();
}

}   // namespace tools
