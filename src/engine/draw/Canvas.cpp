#include "engine/draw/Canvas.h"

#include "engine/draw/DrawCommand.h"
#include "engine/draw/DrawThreads.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstring>
#include <utility>

namespace engine {
namespace {

constexpr int squareSize = 64;   // pixels; a row of squares of a whole screen fits into the processor's cache

class Signature {
public:
    void Add(uint64_t value) {
        _value = (_value ^ value) * 0x9e3779b97f4a7c15u;
        _value ^= _value >> 29;
    }
    void Add(int a, int b) { Add(uint64_t{static_cast<uint32_t>(a)} << 32 | static_cast<uint32_t>(b)); }
    void Add(float a, float b) {
        uint32_t bits[2];
        std::memcpy(&bits[0], &a, 4);
        std::memcpy(&bits[1], &b, 4);
        Add(uint64_t{bits[0]} << 32 | bits[1]);
    }
    void Add(const Matrix& m) {
        Add(m.XX, m.XY);
        Add(m.YX, m.YY);
        Add(m.X, m.Y);
    }
    void Add(const PixelRect& r) {
        Add(r.Left, r.Top);
        Add(r.Right, r.Bottom);
    }
    uint64_t Value() const { return _value; }

private:
    uint64_t _value = 0x2545f4914f6cdd1du;
};

int Whole(float value) { return static_cast<int>(std::min(1e6f, std::max(-1e6f, value)) + std::copysign(0.5f, value)); }

// Returns the bounds of an area after the transform.
Rect Bounds(const Matrix& place, const Rect& area) {
    const float x[] = {place.MapX(area.X, area.Y), place.MapX(area.Right(), area.Y), place.MapX(area.X, area.Bottom()),
                       place.MapX(area.Right(), area.Bottom())};
    const float y[] = {place.MapY(area.X, area.Y), place.MapY(area.Right(), area.Y), place.MapY(area.X, area.Bottom()),
                       place.MapY(area.Right(), area.Bottom())};
    const auto [left, right] = std::minmax_element(x, x + 4);
    const auto [top, bottom] = std::minmax_element(y, y + 4);
    return {*left, *top, *right - *left, *bottom - *top};
}

PixelRect Rounded(const Rect& area) {
    return {Whole(area.X), Whole(area.Y), Whole(area.Right()), Whole(area.Bottom())};
}

PixelRect Widened(const Rect& area, float by) {
    const auto down = [](float value) {
        const int whole = Whole(value);
        return whole - (static_cast<float>(whole) > value);
    };
    return {down(area.X - by), down(area.Y - by), down(area.Right() + by) + 1, down(area.Bottom() + by) + 1};
}

bool IsNear(float a, float b) { return std::abs(a - b) < 1e-4f; }
bool KeepsAxes(const Matrix& m) { return IsNear(m.XY, 0) && IsNear(m.YX, 0); }
float ScaleX(const Matrix& m) { return std::sqrt(m.XX * m.XX + m.YX * m.YX); }
float ScaleY(const Matrix& m) { return std::sqrt(m.XY * m.XY + m.YY * m.YY); }

uint8_t Byte(float share) { return static_cast<uint8_t>(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); }

}   // namespace

Canvas::Canvas(int width, int height) {
    Resize(width, height);
    _frame = 0;
}
Canvas::~Canvas() = default;

void Canvas::Resize(int width, int height) {
    _pixels = Pixels(width, height);
    _columns = (_pixels.Width() + squareSize - 1) / squareSize;
    const int rows = (_pixels.Height() + squareSize - 1) / squareSize;
    _squares.assign(static_cast<size_t>(_columns) * static_cast<size_t>(rows), 0);
    _commandsByRow.resize(static_cast<size_t>(rows));
    _lastSquares.clear();
    Begin(Transparent);
}

void Canvas::UseThreads() {
    _threads = std::make_unique<DrawThreads>();
    // Room for a busy frame, rather than growing in one.
    _commands.reserve(4096);
    for (std::vector<uint32_t>& row : _commandsByRow) row.reserve(1024);
}

void Canvas::RedrawAll() { _lastSquares.clear(); }

void Canvas::Begin(Color background) {
    static std::atomic<uint64_t> frames = 0;
    _lastFrame = std::exchange(_frame, ++frames);
    _commands.clear();
    _masks.clear();
    for (std::vector<uint32_t>& row : _commandsByRow) row.clear();
    if (_threads) _threads->PaintingMs = 0;
    _state = {};
    _state.Clip = {0, 0, Width(), Height()};
    _background = Premultiplied(background);
    std::fill(_squares.begin(), _squares.end(), _background);
}

bool Canvas::Finish() {
    FindChanges();
    constexpr int worthSharing = 24 * squareSize * squareSize;   // pixels; below that, waking the threads takes longer
    int pixels = 0;
    for (const PixelRect& area : _stale) pixels += area.Width() * area.Height();
    const auto redraw = [this](int index) { Redraw(_stale[static_cast<size_t>(index)]); };
    if (_threads && pixels >= worthSharing)
        _threads->Share(static_cast<int>(_stale.size()), redraw);
    else
        for (const PixelRect& area : _stale) Redraw(area);
    _lastSquares = _squares;
    _commands.clear();   // releases the images
    _masks.clear();
    for (std::vector<uint32_t>& row : _commandsByRow) row.clear();
    return !_changed.empty();
}

void Canvas::FindChanges() {
    _stale.clear();
    _changed.clear();
    const bool all = _lastSquares.size() != _squares.size();
    const auto differs = [&](size_t i) { return all || _squares[i] != _lastSquares[i]; };
    const size_t columns = static_cast<size_t>(_columns);
    for (size_t row = 0; row * columns < _squares.size(); ++row) {
        for (size_t column = 0; column < columns; ++column) {
            if (!differs(row * columns + column)) continue;
            const size_t first = column;
            while (column < columns && differs(row * columns + column)) ++column;
            const int top = static_cast<int>(row) * squareSize;
            const PixelRect area{static_cast<int>(first) * squareSize, top,
                                 std::min(static_cast<int>(column) * squareSize, Width()),
                                 std::min(top + squareSize, Height())};
            _stale.push_back(area);
            // Joined with the one above where it has the same sides.
            const auto same = std::find_if(_changed.begin(), _changed.end(), [&](const PixelRect& r) {
                return r.Bottom == area.Top && r.Left == area.Left && r.Right == area.Right;
            });
            if (same != _changed.end())
                same->Bottom = area.Bottom;
            else
                _changed.push_back(area);
        }
    }
}

void Canvas::Redraw(const PixelRect& area) {
    const std::vector<uint32_t>& row = _commandsByRow[static_cast<size_t>(area.Top / squareSize)];
    // Skips what later opaque pictures cover: a single one, or a row of tiles, visited here from right to left.
    int coveredFrom = area.Right;
    const auto covers = [&](uint32_t index) {
        const DrawCommand& command = _commands[index];
        const PixelRect& bounds = command.Bounds;
        if (bounds.Top > area.Top || bounds.Bottom < area.Bottom || bounds.Right < coveredFrom) return false;
        const bool isSolid = command.Way != DrawCommand::Kind::Placed || (command.Picture && !command.SoftEdges);
        if (isSolid && command.Mask < 0 && command.Gone == 0 && command.Tint >= 0xff000000u &&
            (!command.Picture || command.Picture->IsOpaque()))
            coveredFrom = std::min(coveredFrom, bounds.Left);
        return coveredFrom <= area.Left;
    };
    const auto last = std::find_if(row.rbegin(), row.rend(), covers);
    auto first = row.begin();
    if (last != row.rend()) {
        first = std::prev(last.base());
    } else {
        for (int y = area.Top; y < area.Bottom; ++y) std::fill_n(_pixels.Row(y) + area.Left, area.Width(), _background);
    }
    for (; first != row.end(); ++first) Execute(_commands[*first], _masks, _pixels, area);
}

void Canvas::MarkUsualScale(float factor) { _state.UsualScale = PixelsPerUnit() * factor; }

bool Canvas::IsUpright() const {
    const Matrix& place = _state.Place;
    return KeepsAxes(place) && IsSameScale(std::abs(place.XX), place.YY);
}

float Canvas::PixelsPerUnit() const { return std::max(ScaleX(_state.Place), ScaleY(_state.Place)); }

float Canvas::SteppedScale() const {
    const float scale = PixelsPerUnit(), usual = _state.UsualScale;
    if (!(scale > 0) || !(usual > 0)) return scale;
    // Up to a quarter larger than made, a picture still looks right while it moves.
    return usual * std::exp2(std::ceil(std::log2(scale / usual / 1.25f)));
}

void Canvas::Clip(const Rect& area) { _state.Clip = Common(_state.Clip, Rounded(Bounds(_state.Place, area))); }

void Canvas::AddMask(DrawMask&& mask) {
    Signature signature;
    signature.Add(mask.Shape ? mask.Shape->Number() : 0);
    signature.Add(mask.ToImage);
    signature.Add(mask.X, mask.Y);
    signature.Add(mask.FromDegrees, mask.Degrees);
    signature.Add(mask.Outside);
    mask.Next = _state.Mask;
    if (mask.Next >= 0) signature.Add(_masks[static_cast<size_t>(mask.Next)].Signature);
    mask.Signature = signature.Value();
    _state.Mask = static_cast<int>(_masks.size());
    _masks.push_back(std::move(mask));
}

void Canvas::Mask(ImagePtr shape, const Rect& area, bool outside) {
    if (!shape || shape->Width() == 0 || shape->Height() == 0) return;
    if (!outside) Clip({area.X - 1, area.Y - 1, area.W + 2, area.H + 2});
    DrawMask mask;
    mask.ToImage =
        (_state.Place * Matrix::Move(area.X, area.Y) *
         Matrix::Scale(area.W / static_cast<float>(shape->Width()), area.H / static_cast<float>(shape->Height())))
            .Inverse();
    mask.Shape = std::move(shape);
    mask.Outside = outside;
    AddMask(std::move(mask));
}

void Canvas::MaskSector(float x, float y, float fromDegrees, float degrees) {
    DrawMask mask;
    mask.X = _state.Place.MapX(x, y);
    mask.Y = _state.Place.MapY(x, y);
    mask.FromDegrees = fromDegrees;
    mask.Degrees = degrees;
    AddMask(std::move(mask));
}

void Canvas::Tint(Color color) {
    _state.Red *= static_cast<float>(color.R) / 255;
    _state.Green *= static_cast<float>(color.G) / 255;
    _state.Blue *= static_cast<float>(color.B) / 255;
    _state.Alpha *= static_cast<float>(color.A) / 255;
}

void Canvas::Flash(Color color, float amount) {
    _state.FlashColor = color;
    _state.FlashAmount = std::clamp(amount, 0.f, 1.f);
}

void Canvas::Sign(DrawCommand& command) const {
    Signature signature;
    signature.Add(command.Picture ? command.Picture->Number() : 0);
    signature.Add(command.Bounds);
    signature.Add(static_cast<int>(command.Way), command.SoftEdges | command.Grey << 1);
    signature.Add(command.ShiftX, command.ShiftY);
    signature.Add(command.Gone);
    signature.Add(uint64_t{command.Tint} << 32 | command.Flash);
    if (command.Way == DrawCommand::Kind::Placed) {
        signature.Add(command.ToImage);
        signature.Add(command.Part);
        signature.Add(command.Width, command.Height);
    }
    if (command.Mask >= 0) signature.Add(_masks[static_cast<size_t>(command.Mask)].Signature);
    command.Signature = signature.Value();
}

void Canvas::Add(DrawCommand&& command) {
    command.Bounds = Common(command.Bounds, _state.Clip);
    if (command.Bounds.IsEmpty() || !(_state.Alpha > 0)) return;
    command.Mask = _state.Mask;
    command.Gone = Byte(_state.Gone);

    const auto tint = [&](float part) { return uint32_t{Byte(part * _state.Alpha)}; };
    const uint32_t tints =
        tint(1 - _state.Glow) << 24 | tint(_state.Red) << 16 | tint(_state.Green) << 8 | tint(_state.Blue);
    if (command.Picture) {
        command.Tint = tints;
        command.Grey = _state.Grey;
        command.Flash = Premultiplied(_state.FlashColor.Faded(_state.FlashAmount));
    } else {
        const auto times = [&](int shift) {
            return ((command.Tint >> shift & 255) * (tints >> shift & 255) + 127) / 255 << shift;
        };
        command.Tint = times(24) | times(16) | times(8) | times(0);
    }
    Sign(command);

    for (int row = command.Bounds.Top / squareSize; row <= (command.Bounds.Bottom - 1) / squareSize; ++row) {
        _commandsByRow[static_cast<size_t>(row)].push_back(static_cast<uint32_t>(_commands.size()));
        for (int column = command.Bounds.Left / squareSize; column <= (command.Bounds.Right - 1) / squareSize;
             ++column) {
            uint64_t& square = _squares[static_cast<size_t>(row * _columns + column)];
            square = (square ^ command.Signature) * 0x9e3779b97f4a7c15u;
            square ^= square >> 32;
        }
    }
    _commands.push_back(std::move(command));
}

void Canvas::Draw(const ImagePtr& image, float x, float y) {
    if (image) Draw(image, {x, y, static_cast<float>(image->Width()), static_cast<float>(image->Height())});
}

void Canvas::Draw(const ImagePtr& image, const Rect& area) {
    if (image) Draw(image, area, {0, 0, static_cast<float>(image->Width()), static_cast<float>(image->Height())});
}

void Canvas::Draw(const ImagePtr& image, const Rect& area, const Rect& part) { AddImage(image, area, part, false); }
void Canvas::DrawTile(const ImagePtr& image, const Rect& area, const Rect& part) { AddImage(image, area, part, true); }

void Canvas::AddImage(const ImagePtr& image, const Rect& area, const Rect& part, bool isTile) {
    if (!image || !(part.W > 0) || !(part.H > 0)) return;
    DrawCommand command;
    command.Part = Common(Rounded(part), {0, 0, image->Width(), image->Height()});
    if (command.Part.IsEmpty()) return;
    const Matrix place = _state.Place * Matrix::Move(area.X, area.Y) * Matrix::Scale(area.W / part.W, area.H / part.H) *
                         Matrix::Move(-part.X, -part.Y);
    command.Picture = image;
    const PixelRect& used = command.Part;
    const Rect usedArea{static_cast<float>(used.Left), static_cast<float>(used.Top), static_cast<float>(used.Width()),
                        static_cast<float>(used.Height())};
    const bool upright = KeepsAxes(place);
    if (upright && IsNear(place.YY, 1) && IsNear(std::abs(place.XX), 1)) {
        const int x = Whole(place.X), y = Whole(place.Y);
        const bool mirrored = place.XX < 0;
        command.Way = mirrored ? DrawCommand::Kind::Mirrored : DrawCommand::Kind::Copy;
        command.ShiftX = mirrored ? x - 1 : -x;
        command.ShiftY = -y;
        command.Bounds = {mirrored ? x - used.Right : x + used.Left, y + used.Top,
                          mirrored ? x - used.Left : x + used.Right, y + used.Bottom};
    } else {
        command.Way = DrawCommand::Kind::Placed;
        command.ToImage = place.Inverse();
        if (command.ToImage == Matrix{0, 0, 0, 0, 0, 0}) return;
        const float larger = std::max(ScaleX(place), ScaleY(place));
        // A picture much enlarged keeps its edges: a strip of colours may be a single pixel wide.
        command.SoftEdges = !upright || (!isTile && !image->IsOpaque() && larger <= 2);
        const Rect bounds = isTile ? Bounds(_state.Place, area) : Bounds(place, usedArea);
        command.Bounds = command.SoftEdges ? Widened(bounds, larger / 2) : Rounded(bounds);
    }
    Add(std::move(command));
}

void Canvas::Fill(const Rect& area, Color color) {
    if (!(area.W > 0) || !(area.H > 0)) return;
    if (_state.Grey) {
        const auto light = static_cast<uint8_t>((color.R * 77 + color.G * 150 + color.B * 29) >> 8);
        color = {light, light, light, color.A};
    }
    if (_state.FlashAmount > 0) {
        const Color flash = _state.FlashColor;
        color = Mix(color, {flash.R, flash.G, flash.B, color.A}, _state.FlashAmount);
    }
    DrawCommand command;
    command.Tint = Premultiplied(color);
    const Rect bounds = Bounds(_state.Place, area);
    if (KeepsAxes(_state.Place) || KeepsAxes(_state.Place * Matrix::Turn(90))) {
        command.Bounds = Rounded(bounds);
        command.Bounds.Right = std::max(command.Bounds.Right, command.Bounds.Left + 1);
        command.Bounds.Bottom = std::max(command.Bounds.Bottom, command.Bounds.Top + 1);
    } else {
        const float scaleX = ScaleX(_state.Place), scaleY = ScaleY(_state.Place);
        command.Way = DrawCommand::Kind::Placed;
        command.ToImage =
            (_state.Place * Matrix::Move(area.X, area.Y) * Matrix::Scale(1 / scaleX, 1 / scaleY)).Inverse();
        command.Width = area.W * scaleX;
        command.Height = area.H * scaleY;
        command.Bounds = Widened(bounds, 1);
    }
    Add(std::move(command));
}

void Canvas::Line(float x1, float y1, float x2, float y2, float width, Color color) {
    const Scope scope(*this);
    const float length = std::hypot(x2 - x1, y2 - y1);
    if (!(length > 0)) return;
    const float alongX = (x2 - x1) / length, alongY = (y2 - y1) / length;
    Apply({alongX, -alongY, alongY, alongX, x1, y1});
    Fill({0, -width / 2, length, width}, color);
}

}   // namespace engine
