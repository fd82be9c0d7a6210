#pragma once

#include "engine/ui/TextField.h"

namespace engine {

// A text with mark-up.
class RichTextField final : public TextField {
public:
    RichTextField() { SetMarkup(true); }
};

}   // namespace engine
