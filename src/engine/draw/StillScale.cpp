#include "engine/draw/StillScale.h"

#include <algorithm>

namespace engine {

float StillScale::Choose(const Canvas& canvas) {
    const float exact = canvas.PixelsPerUnit(), stepped = canvas.SteppedScale();
    const bool isSinglePicture = canvas.LastFrame() == 0;
    if (exact == stepped || isSinglePicture) return exact;
    const uint64_t frame = canvas.Frame();
    const auto known = std::ranges::find(_seen, exact, &Seen::Scale);
    if (known == _seen.end() || known->Last < canvas.LastFrame()) {
        Seen& place = known == _seen.end() ? *std::ranges::min_element(_seen, {}, &Seen::Last) : *known;
        place = {exact, frame, frame};
        return stepped;
    }
    known->Last = frame;
    return known->First < frame ? exact : stepped;
}

}   // namespace engine
