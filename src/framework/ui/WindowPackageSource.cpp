#include "framework/ui/WindowPackageSource.h"

#include "engine/ui/UiPackage.h"
#include "framework/ui/PackageLoader.h"

namespace game {

void WindowPackageSource::Load(std::function<void()> onLoaded) {
    if (!PackageLoader::LoadPackage(_pkgName)) return;
    _isLoaded = true;
    _win.SetContent(engine::UiPackage::Make(_pkgName, _main));
    onLoaded();
}

void WindowPackageSource::Cancel() {
    if (_isLoaded) engine::UiPackage::Remove(_pkgName);
    _isLoaded = false;
}

}   // namespace game
