// Draws a component of a UI package as the game would show it, and reports what is wrong with the package:
//     preview_ui BackpackWin/Main picture.png [height] [controller=page …]
// The height is that of the screen in units, 1920 at first; 1440 is a tablet, 2340 a long phone.
#include "tools/Files.h"

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/ui/UiPackage.h"
#include "engine/ui/UiRoot.h"

#include <charconv>
#include <filesystem>
#include <string_view>

using namespace engine;

namespace {

// As written, not as packaged.
void OfferPackages() {
    // Registers the source of each package under the address UIPackages/Name/Name.xml. The paths
    // are relative, so the tool has to be started in the folder that holds content.
    for (const auto& folder : std::filesystem::directory_iterator("content/ui")) {
        const std::string name = folder.path().filename();
        const std::string file = fmt::format("content/ui/{0}/{0}.xml", name);
        if (folder.is_directory())
            Assets::AddBuiltIn(fmt::format("UIPackages/{0}/{0}.xml", name), tools::ReadFile(file));
    }
}

// Asking first keeps a package from being added a second time.
void AddPackage(const std::string& name) {
    const std::string file = fmt::format("content/ui/{0}/{0}.xml", name);
    if (!UiPackage::IsLoaded(name)) UiPackage::Add(name, tools::ReadFile(file), file);
}

// Reads the leading digits and ignores what follows: "1440px" gives 1440. Text that does not start
// with a number leaves 0.
int Number(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// The pictures are set and all packages offered before the component is made, so that both are at
// hand while it is built. It returns 1 if the component cannot be made, and then no picture is
// saved.
int Preview(const std::vector<std::string>& arguments) {
    const Loop loop(Loop::Time::Virtual);
    PictureBook pictures;
    pictures.ReadFolder("content/pictures");
    UiPackage::SetPictures(pictures);
    OfferPackages();

    const std::string& address = arguments[0];
    // For BackpackWin/Main this adds the package BackpackWin. Without a slash the whole address is
    // taken as the name.
    AddPackage(address.substr(0, address.find('/')));
    UiPtr<UiComponent> made = UiPackage::Make(address);
    if (!made) return 1;

    UiRoot& root = UiRoot::Get();
    const int height = arguments.size() > 2 ? Number(arguments[2]) : 1920;
    root.FitTo(1080, height);
    UiComponent& shown = root.Add(std::move(made));
    // A height of 1920 marks a component laid out for the full screen, which is stretched to the
    // chosen one: with 2340 it becomes 2340 high. Others, such as a button or a row, keep their
    // own size.
    if (shown.Height() == 1920) shown.SetSize(root.Width(), root.Height());
    for (size_t i = 3; i < arguments.size(); ++i) {
        // An argument tab=2 is split at index 3 into the controller tab and its page 2.
        const size_t equals = std::min(arguments[i].find('='), arguments[i].size() - 1);
        shown.GetController(arguments[i].substr(0, equals)).SetPage(arguments[i].substr(equals + 1));
    }
    Canvas canvas(1080, height);
    canvas.Begin({40, 60, 90, 255});
    root.DrawAll(canvas);
    canvas.Finish();
    SavePng(canvas.Result(), arguments[1]);
    return 0;
}

}   // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (arguments.size() < 2) {
        Log(LogLevel::Error, "expected preview_ui Package/Component picture.png [height] [controller=page …]");
        return 1;
    }
    // The listener has to exist before Preview runs, to catch what is logged while the package
    // loads and draws.
    bool hasErrors = false;
    const LogListener listener([&](LogLevel level, std::string_view) { hasErrors |= level >= LogLevel::Error; });
    try {
        // The left side of || is evaluated first, so hasErrors is read after the preview has
        // finished. A logged error thus gives exit code 1 even though the picture was saved.
        return Preview(arguments) || hasErrors;
    } catch (const std::exception& error) {
        Log(LogLevel::Error, error.what());
        return 1;
    }
}
