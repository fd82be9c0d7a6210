#pragma once

#include "engine/draw/Color.h"
#include "engine/draw/Matrix.h"
#include "engine/draw/Rect.h"
#include "engine/draw/pixel/Pixels.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class DrawThreads;
struct DrawCommand;
struct DrawMask;

// Whether an image painted at one scale can be copied pixel by pixel at the other, and whether it can be resampled for
// it without looking blurred or jagged.
inline bool IsSameScale(float painted, float shown) { return painted > shown * 0.99995f && painted < shown * 1.00005f; }
inline bool IsNearScale(float painted, float shown) { return painted > shown * 0.79f && painted < shown * 2.01f; }

// Draws the screen, and pictures in memory. y goes down.
//
// Drawing calls are only recorded. `Finish` compares them with those of the last frame, tile by tile, and redraws where
// they differ. So draw the whole scene every frame: whatever is unchanged costs next to nothing.
//
//     canvas.Begin(Black);
//     {
//         const Canvas::Scope scope(canvas);   // what is set from here on ends with it
//         canvas.Move(100, 40);
//         canvas.Fade(0.5f);
//         canvas.Draw(image, {0, 0, 64, 64});
//     }
//     canvas.Finish();
class Canvas {
    // How the next things are drawn.
    struct State {
        Matrix Place;
        float UsualScale = 1;
        PixelRect Clip;
        int Mask = -1;   // the innermost one, each knows the next
        float Red = 1, Green = 1, Blue = 1, Alpha = 1, Glow = 0;
        Color FlashColor;
        float FlashAmount = 0;
        bool Grey = false;
        float Gone = 0;
    };

public:
    Canvas(int width, int height);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    int Width() const { return _pixels.Width(); }
    int Height() const { return _pixels.Height(); }
    void Resize(int width, int height);   // between two frames

    // For a canvas that is shown live: large changes are drawn on several threads, and pictures that would stall a
    // frame are painted in the background. Without threads, every frame is complete.
    void UseThreads();
    DrawThreads* Threads() const { return _threads.get(); }

    void Begin(Color background);
    bool Finish();   // whether anything changed

    const Pixels& Result() const { return _pixels; }
    std::span<const PixelRect> Changed() const { return _changed; }   // by the last Finish
    void RedrawAll();                                                 // in the next Finish

    // Restores the transform and the look when it ends.
    class Scope {
    public:
        explicit Scope(Canvas& canvas) : _canvas(canvas), _before(canvas._state) {}
        ~Scope() { _canvas._state = _before; }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        Canvas& _canvas;
        State _before;
    };

    // Transform. Each call applies within the transform that was set before.
    void Move(float x, float y) { Apply(Matrix::Move(x, y)); }
    void Scale(float x, float y) { Apply(Matrix::Scale(x, y)); }
    void Turn(float degrees) { Apply(Matrix::Turn(degrees)); }   // clockwise
    void Apply(const Matrix& matrix) { _state.Place = _state.Place * matrix; }
    const Matrix& Place() const { return _state.Place; }

    // Declares the present scale, times the factor, the usual one: that of the screen, or of a camera.
    void MarkUsualScale(float factor = 1);
    float UsualScale() const { return _state.UsualScale; }
    bool IsUpright() const;        // neither turned nor squashed, though it may be mirrored
    float PixelsPerUnit() const;   // under the current transform
    // The same in large steps around the usual scale, for what is kept while its scale is animated.
    float SteppedScale() const;
    // The number of the current frame, unique among all canvases, and of the previous one (0 if there was none).
    uint64_t Frame() const { return _frame; }
    uint64_t LastFrame() const { return _lastFrame; }

    // Look.
    void Clip(const Rect& area);   // under a rotation: clips to the area's bounds
    void Mask(ImagePtr shape, const Rect& area,
              bool outside = false);   // only where the shape is opaque, or only where not
    void MaskSector(float x, float y, float fromDegrees, float degrees);   // a slice of pie, clockwise from the top
    void Fade(float alpha) { _state.Alpha *= alpha; }
    void Tint(Color color);                  // multiplies
    void Flash(Color color, float amount);   // 1 gives a silhouette in that colour
    void Grey() { _state.Grey = true; }
    void Dissolve(float amount) { _state.Gone = amount; }   // in small flakes; 1: nothing is left
    void Glow(float amount) { _state.Glow = amount; }       // 1 adds light where 0 covers

    void Draw(const ImagePtr& image, float x, float y);
    void Draw(const ImagePtr& image, const Rect& area);
    void Draw(const ImagePtr& image, const Rect& area, const Rect& part);   // part in pixels of the image
    // The same with hard edges, so that neighbouring tiles meet without a seam.
    void DrawTile(const ImagePtr& image, const Rect& area, const Rect& part);
    void Fill(const Rect& area, Color color);
    void Line(float x1, float y1, float x2, float y2, float width, Color color);

private:
    void AddImage(const ImagePtr& image, const Rect& area, const Rect& part, bool isTile);
    void Add(DrawCommand&& command);
    void Sign(DrawCommand& command) const;
    void AddMask(DrawMask&& mask);
    void FindChanges();
    void Redraw(const PixelRect& area);

    Pixels _pixels;
    State _state;
    uint32_t _background = 0;
    uint64_t _frame = 0, _lastFrame = 0;
    std::vector<DrawCommand> _commands;
    std::vector<DrawMask> _masks;

    // For each tile of the canvas, a hash of what is drawn into it.
    std::vector<uint64_t> _squares, _lastSquares;
    int _columns = 0;
    std::vector<std::vector<uint32_t>> _commandsByRow;   // indices, for each row of squares
    std::vector<PixelRect> _stale;                       // runs of squares within one row
    std::vector<PixelRect> _changed;                     // the same, joined
    std::unique_ptr<DrawThreads> _threads;
};

}   // namespace engine
