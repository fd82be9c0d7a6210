/*
 * Builds small windows from XML and compares the faults that the window check finds with a fixed
 * list. The first test holds one example of each fault, the second holds layouts that look similar
 * but must pass.
 */
#include "tools/windows/WindowCheck.h"

#include "engine/ui/UiFixture.h"

#include <regex>

using namespace engine;

namespace {

using WindowCheck = UiFixture;

std::vector<std::string> FaultsOf(const std::string& parts) {
    // The parts are wrapped in a window of their own package, which is then made and added under
    // the UI root, so the check sees it laid out on a screen.
    UiPackage::Add("Checked", "<package><window name=\"Main\">" + parts + "</window></package>", "Checked.xml");
    const UiComponent& window = UiRoot::Get().Add(UiPackage::Make("Checked/Main"));
    std::vector<std::string> faults = tools::FindFaults(window);
    for (std::string& fault : faults)
        fault = std::regex_replace(fault, std::regex(R"(\d+ %)"), "N %");   // up to the font
    return faults;
}

}   // namespace

TEST_F(WindowCheck, FindsWhatAPlayerWouldCallBroken) {
    // Faults come in the order of the parts, and a nested part is named by its path. "low" ends at
    // 330 + 100 = 430 in a panel 400 high; "above" starts at 100 while "below" reaches to 200.
    const std::vector<std::string> expected{
        "long: the text only fits at N % of its size: \"A text that is much too long\"",
        "beside: the text is cut off: \"Cut\"",
        "gone: lies outside of the screen",
        "panel/low: hangs out of its panel",
        "above: lies on below",
    };
    EXPECT_EQ(FaultsOf(R"(
        <text name="long" left="0" top="0" size="120 40" font="40" text="A text that is much too long"/>
        <text name="beside" left="1050" top="100" font="40" text="Cut"/>
        <button name="gone" left="1060" top="200" size="200 100"/>
        <button name="below" left="0" top="400" size="200 100"/>
        <button name="above" left="100" top="400" size="200 100"/>
        <component name="panel" left="0" top="600" size="600 400"><image fill="yes"/><button name="low" left="0" top="330" size="200 100"/></component>)"),
              expected);
}

TEST_F(WindowCheck, LeavesWhatIsMeantToBeSo) {
    // A button may lie inside another that contains it, and one may be hidden by an opaque popup:
    // "covered" spans 500 to 600, the popup 400 to 800. The close button may stick out of its
    // popup by 50. The 30 rows of the list need 2700 units in a height of 200, which is no fault
    // in a list.
    EXPECT_EQ(FaultsOf(R"(
        <button name="btn_mask" fill="yes"/>
        <button name="row" left="0" top="0" size="600 100"><button name="btn_go" left="400" top="0" size="200 100"/></button>
        <button name="covered" left="0" top="500" size="200 100"/>
        <component name="popup" left="0" top="400" size="600 400" opaque="yes"><image fill="yes"/><button left="0" top="100" size="200 100"/><button name="btn_close" left="550" top="-50" size="100 100"/></component>
        <list name="list" left="0" top="1000" size="600 200" count="30"><button size="600 90"><text name="title" text="Row"/></button></list>)"),
              std::vector<std::string>());
}
