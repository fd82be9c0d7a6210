#include "engine/app/Graphics.h"

#include "engine/core/PerRun.h"

namespace engine {
namespace {

struct State {
    int qualityLevel = 0;
};
PerRun<State> state;

}   // namespace

int Graphics::QualityLevel() { return state->qualityLevel; }
void Graphics::SetQualityLevel(int level) { state->qualityLevel = level; }

}   // namespace engine
