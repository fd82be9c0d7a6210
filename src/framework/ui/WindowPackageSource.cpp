#include "framework/ui/WindowPackageSource.h"

#include "engine/ui/UiPackage.h"

namespace game {

void WindowPackageSource::Load(std::function<void()> onLoaded) {
    if (!engine::UiPackage::Load(_pkgName)) return;
    _isLoaded = true;
    _win.SetContent(engine::UiPackage::Make(_pkgName, _main));
    onLoaded();
}

void WindowPackageSource::Cancel() {
    if (_isLoaded) engine::UiPackage::Remove(_pkgName);
    _isLoaded = false;
}

}   // namespace game
