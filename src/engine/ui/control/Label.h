#pragma once

#include "engine/ui/UiComponent.h"

namespace engine {

// A component with a title and an icon, which are its children of these names.
class Label : public UiComponent {
public:
    Label() { SetOpaque(true); }
};

}   // namespace engine
