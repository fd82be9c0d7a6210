#pragma once

#include "engine/draw/Picture.h"
#include "engine/ui/UiObject.h"

#include <array>
#include <memory>

namespace engine {

// Something from outside the UI that a Graph shows: an object of the scene, an effect. The graph owns it.
class UiHosted {
public:
    virtual ~UiHosted() = default;   // destroys what is hosted, unless it was given back

    virtual void SetShown(bool shown) = 0;             // showing restarts the effect
    virtual void SetPlace(const Matrix& toRoot) = 0;   // once a frame: y up, one unit is one unit of the UI
    virtual void Draw(Canvas& canvas) = 0;             // the canvas has its origin at the graph, y up
};

// A rectangle in a colour, or the place of something hosted.
class Graph final : public UiObject {
public:
    Graph() = default;

    void SetFill(Color fill);
    Color Fill() const { return _fill; }
    void SetLine(float width, Color color);
    void SetCorners(std::array<float, 4> radii);   // upper left, upper right, lower right, lower left

    // Gives back what was hosted before, undestroyed.
    std::unique_ptr<UiHosted> Host(std::unique_ptr<UiHosted> hosted);
    UiHosted* Hosted() const { return _hosted.get(); }

protected:
    void Draw(Canvas& canvas) override;
    void OnShownChanged() override;
    void OnGone() override;

private:
    PicturePtr MakeShape() const;

    std::unique_ptr<UiHosted> _hosted;
    PicturePtr _shape;
    Color _fill = kClear, _line = kClear;
    float _lineWidth = 0;
    std::array<float, 4> _corners{};
    bool _isHostShown = false;
};

}   // namespace engine
