#pragma once

namespace engine {

// Makes known what scene data may hold: the engine's own components, and templates, scenes and animations as assets.
// Once at the start of a run.
void AddWorldContent();

}   // namespace engine
