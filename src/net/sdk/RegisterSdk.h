#pragma once

namespace game {

// The windows of the kits that stand in for the maker's.
void RegisterSdk();

}   // namespace game
