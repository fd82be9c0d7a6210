#include "engine/app/Run.h"

int main() {
    engine::RunOptions options;
    options.Headless = true;
    options.FrameLimit = 60;
    return engine::Run(options);
}
