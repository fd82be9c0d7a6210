// What content/ui/README.md promises to the authors of windows.
#include "engine/assets/Assets.h"
#include "engine/ui/UiFixture.h"
#include "engine/ui/package/UiKinds.h"
#include "framework/settings/BuildSettings.h"
#include "support/GameDriver.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

using namespace engine;

namespace {

class PackagePage : public UiFixture {
protected:
    PackagePage() { Assets::SetFolder(game::BuildSettings::OfThisBuild().ContentFolder()); }

    static std::string Read(const std::string& file) {
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
};

// An error line of any of them fails the test.
TEST_F(PackagePage, ExamplesWorkWhenPasted) {
    const std::string page = Read("content/ui/README.md");
    constexpr std::string_view begin = "```xml\n", end = "```";
    int examples = 0;
    for (size_t at = page.find(begin); at != std::string::npos; at = page.find(begin, at)) {
        at += begin.size();
        std::string example = page.substr(at, page.find(end, at) - at);
        if (!example.starts_with("<package>"))
            example = "<package><window name=\"Main\">" + example + "</window></package>";
        UiPackage::Add("Example", example, fmt::format("example {} of the README", ++examples));
        UiRoot::Get().Add(UiPackage::Make("Example/Main"));
        Frames(3);
        UiRoot::Get().DisposeChildren();
        UiPackage::Remove("Example");
    }
    EXPECT_GT(examples, 5);
}

TEST_F(PackagePage, ListsEveryAttribute) {
    const std::string page = Read("content/ui/README.md");
    for (const UiKind* kind : UiKind::All())
        for (const UiAttribute& attribute : kind->Attributes) {
            const std::string line =
                fmt::format("| `{}` | {} | {} |", attribute.Name, attribute.Usual, attribute.Meaning);
            EXPECT_TRUE(page.find(line) != std::string::npos) << "under " << kind->Element << ": " << line;
        }
}

// An error line of any of them fails the test.
TEST(UiPackages, AreFoundByTheGameAndHaveNoSlips) {
    GameDriver game;
    std::vector<std::string> names;
    for (const auto& folder : std::filesystem::directory_iterator(Assets::Folder() / "UIPackages"))
        names.push_back(folder.path().filename().string());
    EXPECT_GT(names.size(), 0u);
    std::sort(names.begin(), names.end());
    for (const std::string& name : names) {
        EXPECT_TRUE(UiPackage::Load(name));
        for (const std::string& item : UiPackage::Items(name))
            if (!UiPackage::FindPicture(name + "/" + item)) UiRoot::Get().Add(UiPackage::Make(name, item));
        game.Frame();
        UiRoot::Get().DisposeChildren();
        UiPackage::Remove(name);
    }
}

TEST_F(PackagePage, TheGalleryShowsItsTabs) {
    const std::string file = "content/ui/Gallery/Gallery.xml";
    UiPackage::Add("Gallery", Read(file), file);
    UiComponent& main = UiRoot::Get().Add(UiPackage::Make("Gallery/Main"));
    Tap(*main.Child("tab_lists"));
    Frames(10);
    EXPECT_TRUE(main.Child("lists")->IsShown());
    EXPECT_TRUE(UiRoot::Get().FindTapPlace("Gallery/list_column/2"));
    EXPECT_FALSE(UiRoot::Get().FindTapPlace("Gallery/tick_off"));
}

}   // namespace
