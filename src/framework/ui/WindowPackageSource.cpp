/*
 * Loads the window's UI package, either at once or in a background task, and hands the component
 * made from it to the window. Both ways meet in Fill, and _isLoaded records that this source holds
 * one reference to the package, which Cancel gives back.
 */
#include "framework/ui/WindowPackageSource.h"

#include "engine/core/Callback.h"
#include "engine/ui/package/UiPackage.h"

#include <utility>

namespace game {

void WindowPackageSource::Load(engine::Callback<void()> onLoaded) {
    if (!engine::UiPackage::Load(_pkgName)) return;
    Fill();
    onLoaded();
}

// Pending loads end first, so that none can fill the window after its package is released.
void WindowPackageSource::Cancel() {
    _loading.EndTasks();
    if (_isLoaded) engine::UiPackage::Remove(_pkgName);
    _isLoaded = false;
}

void WindowPackageSource::LoadAsync(engine::Callback<void()> onLoaded) {
    Spawn(_loading, LoadInBackground(std::move(onLoaded)));
}

engine::Task<> WindowPackageSource::LoadInBackground(engine::Callback<void()> onLoaded) {
    const bool isFound = co_await engine::UiPackage::LoadAsync(_pkgName);
    if (!isFound) co_return;
    Fill();
    if (onLoaded) onLoaded();
}

void WindowPackageSource::Fill() {
    // Another load has finished first. Its content is kept, and the second reference to the package is released.
    if (std::exchange(_isLoaded, true)) return engine::UiPackage::Remove(_pkgName);
    _win.SetContent(engine::UiPackage::Make(_pkgName, _main));
}

}   // namespace game
