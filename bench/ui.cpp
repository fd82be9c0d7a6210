// Opening a window, a screen that stands still, scrolling.
#include "Allocations.h"
#include "Ratio.h"

#include "engine/core/task/Loop.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/List.h"
#include "engine/ui/package/UiPackage.h"

#include <fmt/format.h>

using namespace engine;

namespace {

// 80 cells of 5 parts each, as a shop or a hero list has them.
std::string Package() {
    std::string xml = R"(<package><label name="Cell" size="170 200"><controller name="quality" pages="a b c"/>
        <image picture="frame_blue" fill="yes"><when page="quality=b" picture="frame_gold"/></image>
        <loader name="icon" center="both" size="100 100" picture="🐙"/>
        <text name="title" left="5" right="5" bottom="4" height="30" font="24 bold" align="center middle" outline="3 black"/>
        <image picture="red_dot" right="0" top="0" show="quality=b,c"/></label>
        <component name="Row" size="900 100"><text name="title"/></component>
        <component name="Rows"><list name="list" item="Row" size="900 1000" virtual="yes"/></component>
        <window name="Main">)";
    for (int i = 0; i < 80; ++i)
        xml +=
            fmt::format(R"(<Cell name="cell{}" left="{}" top="{}" title="Item {}"/>)", i, i % 8 * 130, i / 8 * 190, i);
    return xml + "</window></package>";
}

int CountBelow(const UiComponent& component) {
    int count = component.ChildCount();
    for (int i = 0; i < component.ChildCount(); ++i)
        if (const auto* inner = dynamic_cast<const UiComponent*>(component.ChildAt(i))) count += CountBelow(*inner);
    return count;
}

bool Window(Loop& loop) {
    const auto open = [&] {
        UiRoot::Get().Add(UiPackage::Make("Test/Main"));
        loop.Frame(1 / 60.);
    };
    const std::string xml = Package();
    const double first = bench::Milliseconds([&] {
        UiPackage::Add("Test", xml, "Test.xml");
        open();
    });
    UiRoot::Get().DisposeChildren();
    loop.Frame(1 / 60.);
    const double second = bench::Milliseconds(open);
    std::printf("%d objects\n", CountBelow(UiRoot::Get()));
    bool isMet = bench::Report("open a window of 400 objects", first, 8, "ms");
    isMet &= bench::Report("open it again", second, 1, "ms");

    const double still = bench::Median(20, 100, [&] { loop.Frame(1 / 60.); }) / 1e6;
    isMet &= bench::Report("a frame of it, standing still", still, 0.2, "ms");

    Canvas canvas(1080, 1920);
    const auto draw = [&] {
        canvas.Begin(Black);
        UiRoot::Get().DrawAll(canvas);
        return canvas.Finish();
    };
    draw();
    isMet &= bench::Report("drawn again though nothing changed", draw(), 0, "times");
    bench::Report("what noting it costs", bench::Median(20, 20, [&] { draw(); }) / 1e6, 1, "ms");
    UiRoot::Get().DisposeChildren();
    return isMet;
}

bool Scrolling(Loop& loop) {
    auto& list = UiRoot::Get().Add(UiPackage::Make("Test/Rows")).Get<List>("list");
    int filled = 0;
    list.SetRow([&](int, UiObject&) { ++filled; });
    list.SetCount(10000);
    list.ScrollTo(50);
    list.Scroll()->SetY(900000, true);
    loop.Frame(1 / 60.);
    const size_t before = bench::allocations;
    for (int i = 0; i < 60; ++i) loop.Frame(1 / 60.);
    return bench::Report("memory asked for by a second of scrolling", double(bench::allocations - before), 0,
                         "times") &&
           filled > 100;
}

}   // namespace

int main() {
    Loop loop(Loop::Time::Virtual);
    PictureBook pictures;
    pictures.ReadFolder("content/pictures");
    UiPackage::SetPictures(pictures);
    bool isMet = Window(loop);
    isMet &= Scrolling(loop);
    return isMet ? 0 : 1;
}
