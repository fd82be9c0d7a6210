#pragma once

namespace game {

// Shows the last exception on the screen, until the tester has read it.
struct ExceptionCatcher {
    static void Initialize();   // once; further calls do nothing
};

}   // namespace game
