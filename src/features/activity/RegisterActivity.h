#pragma once

namespace game {

// The timed activities: treasure hunt, festival pass and endless gift, and their hubs.
void RegisterActivity();

}   // namespace game
