#pragma once

#include "engine/ui/control/TextField.h"

namespace engine {

// A text with mark-up.
class RichTextField final : public TextField {
public:
    RichTextField() { SetMarkup(true); }
};

}   // namespace engine
