/*
 * Grows a renderer's material list on demand; growing it invalidates the references handed out
 * earlier.
 */
#include "engine/render/Renderer.h"

#include <algorithm>

namespace engine {

Material& Renderer::MaterialAt(int index) {
    const auto wanted = size_t(std::max(index, 0));
    if (wanted >= _materials.size()) _materials.resize(wanted + 1);
    return _materials[wanted];
}

}   // namespace engine
