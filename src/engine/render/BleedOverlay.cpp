#include "engine/render/BleedOverlay.h"

#include "engine/core/Clock.h"
#include "engine/core/PerRun.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"

namespace engine {
namespace {

struct Blood {
    float amount = 0, minimum = 0;
};
PerRun<Blood> blood;

}   // namespace

float BleedOverlay::Amount() { return blood->amount; }
void BleedOverlay::SetAmount(float amount) { blood->amount = std::max(amount, 0.f); }
float BleedOverlay::Minimum() { return blood->minimum; }
void BleedOverlay::SetMinimum(float minimum) { blood->minimum = minimum; }
float BleedOverlay::Strength() { return blood->minimum + (1 - blood->minimum) * std::clamp(blood->amount, 0.f, 1.f); }

void BleedOverlay::OnAnimate() {
    const float seconds = Clock::Dt();
    Alpha = Lerp(Alpha, Lerp(LeastAlpha, MostAlpha, Strength()), UpdateSpeed * seconds);
    Alpha = Alpha < 0.004f && Amount() == 0 ? LeastAlpha : std::min(Alpha, 1.f);   // an invisible rest is not drawn
    SetAmount(Amount() - (FadePerSecond + FadePartPerSecond * Amount()) * seconds);
    if (Amount() == 0) SetMinimum(0);

    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vector3 eye = camera->Object().Position();
    Object().SetPosition({eye.x, eye.y, Object().Position().z});
    SetSize(camera->ViewSize());
}

}   // namespace engine
