/*
 * Keeps the quality level for the current run, starting at 0, and takes any number as it is.
 */
#include "engine/app/Graphics.h"

#include "engine/core/PerRun.h"

namespace engine {
namespace {

struct GraphicsState {
    int qualityLevel = 0;
};
PerRun<GraphicsState> graphics;

}   // namespace

int Graphics::QualityLevel() { return graphics->qualityLevel; }
void Graphics::SetQualityLevel(int level) { graphics->qualityLevel = level; }

}   // namespace engine
