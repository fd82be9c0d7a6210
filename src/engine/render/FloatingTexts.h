#pragma once

#include "engine/math/Curve.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/Template.h"

#include <string>
#include <vector>

namespace engine {

// A text that moves and fades by itself, such as a damage number. It is the root of its template and styles all texts
// below it.
class FloatingText : public Component {
public:
    static constexpr int Order = 30;

    float Duration = 0.8f;
    Vector3 Way{0, 1, 0};                                   // where it has gone at the end
    Curve Progress = Curve({{0, 0, 0, 2}, {1, 1, 0, 0}});   // of the way
    Curve Scale = Curve({{0, 0.4f, 0, 8}, {0.15f, 1.2f, 0, 0}, {0.3f, 1, 0, 0}});
    Curve Alpha = Curve({{0, 1, 0, 0}, {0.6f, 1, 0, -2.5f}, {1, 0, -2.5f, 0}});
    bool IsUnscaled = false;

    void SetText(std::string_view text);
    void SetTint(Color tint);

    void OnCreated() override;
    void OnAnimate() override;

private:
    friend class FloatingTexts;
    void Start(Vector3 position, float scale);
    void Show();

    std::vector<TextMesh*> _texts;
    std::vector<Color> _tints;   // as in the template
    Vector3 _position;
    float _scale = 1, _time = 0;
};
AUTHORED(FloatingText, Duration, Way, Progress, Scale, Alpha, IsUnscaled)

// Keeps the floating texts of each template for their next use.
class FloatingTexts {
public:
    static void Prewarm(const TemplatePtr& original, int count);

    // Returns the text, or null when the template holds no FloatingText. A text belongs to its pool again once it has
    // faded.
    static FloatingText* Spawn(const TemplatePtr& original, Vector3 position, std::string_view text,
                               std::optional<Color> tint = {}, float scale = 1);
};

}   // namespace engine
