#pragma once

#include <string>

namespace game {

// Loads UI packages that belong to no single window. Windows load their own.
class PackageLoader {
public:
    // False, and a log line, when there is no such package. It stays until the scene changes.
    static bool LoadPackage(const std::string& pkgName);
};

}   // namespace game
