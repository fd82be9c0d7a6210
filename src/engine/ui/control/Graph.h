#pragma once

#include "engine/draw/picture/Picture.h"
#include "engine/ui/UiObject.h"

#include <array>

namespace engine {

class Node;

// A coloured rectangle, or the host of a scene object such as an effect or a model. The object is drawn with its origin
// at the graph's x and y, where one unit is one unit of the UI and y goes up.
class Graph final : public UiObject {
public:
    Graph() = default;
    ~Graph() override;

    void SetFill(Color fill);
    Color Fill() const { return _fill; }
    void SetLine(float width, Color color);
    void SetCorners(std::array<float, 4> radii);   // upper left, upper right, lower right, lower left

    // The graph owns the object from now on: it is hidden while the graph is, and destroyed with the graph. Returns the
    // previously hosted object, not destroyed, or null.
    Node* Host(Node* object);
    Node* Hosted() const { return _hosted.Get(); }

protected:
    void Draw(Canvas& canvas) override;
    void OnShownChanged() override;
    void OnGone() override;

private:
    friend class UiRoot;

    PicturePtr MakeShape() const;
    void ShowHosted();   // or hides it

    Ref<Node> _hosted;
    PicturePtr _shape;
    Color _fill = Transparent, _line = Transparent;
    float _lineWidth = 0;
    std::array<float, 4> _corners{};
};

}   // namespace engine
