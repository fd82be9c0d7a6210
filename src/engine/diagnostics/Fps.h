#pragma once

namespace engine {

// Frames per second of real time, renewed a few times a second.
int Fps();

// For the program: once a frame.
void CountFrame();

}   // namespace engine
