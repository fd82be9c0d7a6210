#pragma once

#include "engine/core/Callback.h"
#include "engine/ui/Window.h"

#include <string>

namespace game {

// Fills a window with a component of its UI package when it is opened for the first time.
class WindowPackageSource final : public engine::WindowSource {
public:
    WindowPackageSource(engine::Window& win, std::string package, std::string component)
        : _win(win), _pkgName(std::move(package)), _main(std::move(component)) {}

    const std::string& FileName() const override { return _pkgName; }
    bool IsLoaded() const override { return _isLoaded; }
    void Load(engine::Callback<void()> onLoaded) override;
    void Cancel() override;   // releases the package

    // Nothing in the game calls this yet. It is like Load, but doesn't wait for the file. Cancel drops the
    // load and its callback.
    void LoadAsync(engine::Callback<void()> onLoaded);

private:
    engine::Task<> LoadInBackground(engine::Callback<void()> onLoaded);
    void Fill();

    engine::Window& _win;
    const std::string _pkgName, _main;
    bool _isLoaded = false;
    engine::Life _loading;
};

}   // namespace game
