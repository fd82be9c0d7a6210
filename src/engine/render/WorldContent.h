#pragma once

namespace engine {

// Makes known what scene data may hold: the engine's own components; and as assets templates, scenes, animations,
// sprites, atlases and images. Once at the start of a run.
void AddWorldContent();

}   // namespace engine
