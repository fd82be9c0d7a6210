#pragma once

#include "engine/ui/control/Loader.h"

namespace engine {

// A picture that stretches to its size and lets touches through.
class UiImage final : public Loader {
public:
    UiImage() { SetFit(Fit::Stretch); }
};

}   // namespace engine
