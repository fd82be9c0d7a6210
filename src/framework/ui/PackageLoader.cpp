#include "framework/ui/PackageLoader.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/ui/UiPackage.h"

namespace game {

bool PackageLoader::LoadPackage(const std::string& pkgName) {
    const std::string location = "UIPackages/" + pkgName + "/" + pkgName + ".xml";
    const auto text = engine::Assets::Load<engine::TextAsset>(location);
    if (!text) {
        engine::Log(engine::LogLevel::Error, "there is no UI package ", pkgName);
        return false;
    }
    engine::UiPackage::Add(pkgName, text->Bytes, location);
    return true;
}

}   // namespace game
