#pragma once

#include "engine/scene/Node.h"

namespace game::battle::GameObjUtils {

// Shows or hides an object that may be null.
inline void SetActiveSafe(engine::Node* object, bool isShow) {
    if (object && object->Shown() != isShow) object->SetShown(isShow);
}

}   // namespace game::battle::GameObjUtils
