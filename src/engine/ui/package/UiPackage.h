#pragma once

#include "engine/core/task/Task.h"
#include "engine/draw/picture/PictureBook.h"
#include "engine/ui/UiComponent.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct PackageContent;

// Components and pictures, written as one XML text: see content/ui/README.md. An item's address is "Package/Item" or
// "ui://Package/Item".
//
// Packages are reference-counted: adding a known one only increments its count. Objects made from a package stay valid
// after it is removed. Its dependencies, such as Common, are loaded and removed with it.
class UiPackage {
public:
    static constexpr std::string_view Suffix = ".xml";

    // Loads "UIPackages/Name/Name.xml" from the packaged content. Logs and returns false if there is no such file.
    static bool Load(const std::string& name);
    static Task<bool> LoadAsync(std::string name);   // reads the file in a later frame, unless it is in memory

    // Malformed parts are logged as "file:line: expected …" and skipped.
    static void Add(const std::string& name, std::string_view text, const std::string& file);
    static void Remove(std::string_view name);   // lowers the count
    static void RemoveAll();
    static bool IsLoaded(std::string_view name);
    static bool Exists(std::string_view name);   // loaded or not

    // In the order of the text.
    static std::vector<std::string> Items(std::string_view package);

    // Logs and returns null if there is no such component.
    static UiPtr<UiComponent> Make(std::string_view address);
    static UiPtr<UiComponent> Make(std::string_view package, std::string_view item);

    // The picture or component that a loader shows. Unknown addresses are logged once.
    struct Found {
        PicturePtr Picture;
        std::function<UiPtr<UiComponent>()> Component;   // either this or the picture, or null
    };
    static Found FindItem(std::string_view address);
    static PicturePtr FindPicture(std::string_view address) { return FindItem(address).Picture; }

    // Pictures and colours that belong to no package, found by their plain names. At first those of the packaged
    // content, "Pictures".
    static void SetPictures(PictureBook pictures);
    static const PictureBook& Pictures();

    // The package whose items can be used without naming it.
    static constexpr std::string_view Common = "Common";

    static const PackageContent* FindContent(std::string_view package);   // null unless it is loaded
};

}   // namespace engine
