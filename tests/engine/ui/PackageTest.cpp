#include "engine/assets/Assets.h"
#include "engine/ui/Relations.h"
#include "engine/ui/UiFixture.h"
#include "engine/ui/control/Group.h"
#include "engine/ui/control/Loader.h"
#include "engine/ui/control/TextField.h"
#include "engine/ui/package/UiKinds.h"
#include "support/ExpectLog.h"

#include <map>

using namespace engine;

namespace {

class Package : public UiFixture {};

TEST_F(Package, PartsFollowEveryScreen) {
    UiComponent& main = Show(R"(<package><window name="Main">
        <component name="corner" right="20" bottom="40" size="100 50"/>
        <component name="whole" fill="yes"/>
        <component name="between" left="10" right="10" top="200" bottom="300"/>
        <component name="middle" center="both" dy="50" size="800 600"/>
        <component name="high" center="both" size="900 1800"/>
        <component name="third" top="30%" height="10%" width="100"/>
        </window></package>)");
    const auto boxes = [&](float height) {
        main.SetSize(1080, height);
        std::map<std::string, Rect> found;
        for (int i = 0; i < main.ChildCount(); ++i) {
            UiObject& child = *main.ChildAt(i);
            found[child.Name()] = child.AreaToRoot({0, 0, child.Width(), child.Height()});
        }
        return found;
    };
    for (const float height : {1920.f, 2340.f, 1440.f, 1920.f}) {
        auto found = boxes(height);
        EXPECT_EQ(found["corner"], (Rect{960, height - 90, 100, 50}));
        EXPECT_EQ(found["whole"], (Rect{0, 0, 1080, height}));
        EXPECT_EQ(found["between"], (Rect{10, 200, 1060, height - 500}));
        EXPECT_EQ(found["middle"], (Rect{140, height / 2 - 250, 800, 600}));
        EXPECT_NEAR(found["third"].Y, height * 0.3f, 0.01f);
        EXPECT_NEAR(found["third"].H, height * 0.1f, 0.01f);
        // What fitted as designed is made smaller rather than cut, and keeps some room for a ribbon on its edge.
        EXPECT_NEAR(found["high"].H, std::min(1800.f, height - 120), 0.01f);
    }
}

TEST_F(Package, GroupsPlaceTheirMembersAndSkipHiddenOnes) {
    UiComponent& main = Show(R"(<package><component name="Main" size="1000 500">
        <controller name="only_confirm" pages="both one"/>
        <row name="buttons" center="x" bottom="20" gap="40">
            <button name="cancel" size="300 100" show="only_confirm=both"/>
            <button name="confirm" size="300 100"/>
        </row></component></package>)");
    const auto &cancel = *main.Child("cancel"), &confirm = *main.Child("confirm");
    EXPECT_EQ(cancel.Position(), (Vector2{180, 380}));
    EXPECT_EQ(confirm.Position(), (Vector2{520, 380}));
    main.GetController("only_confirm").SetIndex(1);
    EXPECT_FALSE(cancel.IsShown());
    EXPECT_EQ(confirm.X(), 350);
    main.GetController("only_confirm").SetIndex(0);
    main.Get("cancel").SetVisible(false);
    EXPECT_EQ(confirm.X(), 350);
    auto& buttons = main.Get<Group>("buttons");
    buttons.SetX(buttons.X() + 10);
    EXPECT_EQ(confirm.X(), 360);
    buttons.SetVisible(false);
    EXPECT_FALSE(confirm.IsShown());
}

TEST_F(Package, PagesChangeWhatIsBoundToThem) {
    UiComponent& main = Show(R"(<package><component name="Main" size="500 500">
        <controller name="status" pages="normal red lock"/>
        <graph name="dot" size="10 10" show="status=red"/>
        <text name="title" left="10" top="10" text="open" alpha="0.9">
            <when page="status=lock" text="locked" alpha="0.5" left="100"/>
        </text></component></package>)");
    Controller& status = main.GetController("status");
    auto& title = main.Get<TextField>("title");
    struct Case {
        int Page;
        bool Dot;
        std::string_view Text;
        float Alpha, X;
    };
    for (const Case& c : {Case{1, true, "open", 0.9f, 10},
                          {2, false, "locked", 0.5f, 100},
                          {0, false, "open", 0.9f, 10},
                          {2, false, "locked", 0.5f, 100},
                          {-1, false, "open", 0.9f, 10},
                          {9, false, "open", 0.9f, 10}}) {
        status.SetIndex(c.Page);
        EXPECT_EQ(status.Index(), c.Page);
        EXPECT_EQ(main.Child("dot")->IsShown(), c.Dot) << c.Page;
        EXPECT_EQ(title.Text(), c.Text);
        EXPECT_EQ(title.Alpha(), c.Alpha);
        EXPECT_EQ(title.X(), c.X);
    }
}

TEST_F(Package, TabsAndTheirPagesFollowEachOther) {
    UiComponent& main = Show(R"(<package>
        <button name="Tab" size="100 50"><controller name="button" pages="up selected"/></button>
        <window name="Main"><controller name="tab" pages="avatars frames"/>
        <Tab name="tab1" tab="tab=avatars"/><Tab name="tab2" left="200" tab="tab=frames"/></window></package>)");
    const auto selected = [&](const char* name) { return main.Get<UiComponent>(name).GetController("button").Page(); };
    EXPECT_EQ(selected("tab1"), "selected");
    Tap(*main.Child("tab2"));
    EXPECT_EQ(main.GetController("tab").Page(), "frames");
    EXPECT_EQ(selected("tab1") + selected("tab2"), "upselected");
    main.GetController("tab").SetIndex(0);
    EXPECT_EQ(selected("tab1") + selected("tab2"), "selectedup");
}

TEST_F(Package, AddsToWhatACommonComponentHas) {
    UiPackage::Add("Common", R"(<package><style name="Head" font="50"/>
        <button name="Green" size="300 100"><text name="title" center="both" style="Head"/></button></package>)",
                   "Common.xml");
    UiRoot::Get().SetTexts([](std::string_view key) -> std::optional<std::string> {
        return key == "Common_Confirm" ? std::optional("Confirm") : std::nullopt;
    });
    UiComponent& main = Show(R"(<package><window name="Main">
        <Green name="ok" title="@Common_Confirm" width="400"><text name="price" text="5"/></Green></window></package>)");
    auto& ok = main.Get<UiComponent>("ok");
    EXPECT_EQ(ok.Title(), "Confirm");
    EXPECT_EQ(ok.Get<TextField>("price").Text(), "5");
    const auto& title = ok.Get<TextField>("title");
    EXPECT_EQ(title.Style().Size, 50);
    EXPECT_NEAR(title.X() + title.Width() / 2, 200, 0.6f);
}

TEST_F(Package, AComponentAddsToAnotherWhereverThatIsWritten) {
    UiComponent& main = Show(R"(<package>
        <window name="Main"><WideGold name="ok"><text name="rest" show="color=gold"/></WideGold></window>
        <Button name="WideGold" size="500 100" page="color=gold"><text name="price" right="10" top="0" width="90"/></Button>
        <button name="Button" size="300 100"><controller name="color" pages="green gold"/>
            <graph name="back" fill="yes"/><text name="title" text="green"><when page="color=gold" text="gold"/></text>
        </button></package>)");
    auto& ok = main.Get<UiComponent>("ok");
    EXPECT_EQ(ok.Title(), "gold");
    EXPECT_EQ(ok.Width(), 500);
    EXPECT_EQ(ok.Child("back")->Width(), 500);
    EXPECT_EQ(ok.Child("price")->X(), 400);
    EXPECT_TRUE(ok.Child("rest")->IsShown());
}

TEST_F(Package, CountsAndLeavesWhatItHasMadeWhole) {
    UiComponent& main = Show(R"(<package><window name="Main"><controller name="c" pages="a b"/>
        <text name="t" text="a"><when page="c=b" text="b"/></text></window><button name="Other"/></package>)");
    UiPackage::Add("Test", "", "again");
    EXPECT_EQ(UiPackage::Items("Test"), (std::vector<std::string>{"Main", "Other"}));
    UiPackage::Remove("Test");
    EXPECT_TRUE(UiPackage::IsLoaded("Test"));
    UiPackage::Remove("Test");
    EXPECT_FALSE(UiPackage::IsLoaded("Test"));
    main.GetController("c").SetIndex(1);
    EXPECT_EQ(main.Get<TextField>("t").Text(), "b");
    ExpectLog("there is no component \"Main\" in the package \"Test\", which isn't loaded");
    EXPECT_FALSE(UiPackage::Make("ui://Test/Main"));
}

// Common and what others lend come and go with those who use them.
TEST_F(Package, BringsThePackagesThatItUses) {
    Assets::AddBuiltIn("UIPackages/Common/Common.xml", R"(<package>
        <button name="Green" size="300 100"><text name="title"/></button></package>)");
    Assets::AddBuiltIn("UIPackages/CityWin/CityWin.xml",
                       R"(<package><label name="Item"><image picture="🐙"/></label></package>)");
    Show(R"(<package><window name="Main"><Green title="a"/><CityWin.Item/></window></package>)");
    UiPackage::Load("CityWin");
    UiPackage::Remove("Test");
    EXPECT_TRUE(UiPackage::IsLoaded("CityWin"));
    UiPackage::Remove("CityWin");
    EXPECT_FALSE(UiPackage::IsLoaded("CityWin"));
    EXPECT_FALSE(UiPackage::IsLoaded("Common"));
    ExpectLog("there is no UI package \"TownWin\"");
    EXPECT_FALSE(UiPackage::Load("TownWin"));
}

// Each slip costs only the thing in which it stands.
TEST_F(Package, NamesLineAndCureOfEverySlip) {
    struct Case {
        std::string_view Line, Message;
    };
    const Case cases[] = {
        {R"(<text name="a" colour="red"/>)", R"(<text> has no attribute "colour"; did you mean "color"?)"},
        {R"(<text name="a" color="redd"/>)", R"(expected one or two colours such as #ffcc00 for "color", not "redd")"},
        {R"(<text name="a" font="32 blod"/>)",
         R"(expected a size, "bold" or the name of a font for "font", not "32 blod")"},
        {R"(<Button name="a"><transition name="swing"/></Button>)", R"(there are two transitions "swing")"},
        {R"(<txt name="a"/>)", R"(there is no element <txt>; did you mean "text"?)"},
        {R"(<Buton name="a"/>)", R"(there is no component "Buton"; did you mean "Button"?)"},
        {R"(<text name="here"/>)", R"(there are two parts "here" in this component)"},
        {R"(<text name="a" left="x"/>)", R"(expected a number or a share such as 50% for "left", not "x")"},
        {R"(<text name="a" left="1" right="1" width="1"/>)", "expected two of left, right and width, not all three"},
        {R"(<text name="a" show="state=on"/>)",
         R"(there is no controller "state" in this component; did you mean "status"?)"},
        {R"(<text name="a" show="status=offf"/>)",
         R"(the controller "status" has no page "offf"; did you mean "off"?)"},
        {R"(<text name="a" show="status=2"/>)", R"(the controller "status" has no page "2"; choose from on, off)"},
        {R"(<text name="a" show="status=got"/>)", R"(the controller "status" has no page "got"; choose from on, off)"},
        {R"(<Row name="a" page="state=on"/>)", R"(there is no controller "state" in this component)"},
        {R"(<button name="a" tab="status=offf"/>)",
         R"(the controller "status" has no page "offf"; did you mean "off"?)"},
        {R"(<text name="a" style="Big"/>)", R"(there is no style "Big"; choose from Title)"},
        {R"(<image name="a" picture="coim"/>)", R"(there is no picture or component "coim"; did you mean "coin"?)"},
        {R"(<row name="a"><text left="3"/></row>)", "expected only a size here: the <row> places its members"},
        {R"(<Row name="a" icon="coin"/>)", R"(<Row> has no part "icon" to show this)"},
        {R"(<list name="a"><Row/><Row/><Row/></list>)",
         "expected one item for all rows of the list: code fills each of them, and things that differ from the start "
         "stand in a <row> or <column>"},
        {R"(<list name="a"><list/></list>)", "expected a component, button or label as the list's item"},
        {R"(<list name="a" item="Rwo"/>)", R"(there is no component "Rwo"; did you mean "Row"?)"},
        {R"(<transition name="a"><tween of="hare" alpha="0 to 1"/></transition>)",
         R"(there is no part "hare"; did you mean "here"?)"},
        {R"(<transition name="a"><tween of="here" alpha="0-1"/></transition>)",
         R"(expected "number to number" for "alpha", not "0-1")"},
    };
    for (const Case& c : cases) {
        const std::string xml = fmt::format(R"(<package>
            <pictures><picture name="coin" size="10 10"><oval fill="white"/></picture></pictures>
            <style name="Title" font="40"/><component name="Row"/>
            <button name="Button"><transition name="swing"/></button>
            <window name="Main"><controller name="status" pages="on off"/>
            <text name="here"/>
            {}
            </window></package>)",
                                            c.Line);
        ExpectLog(fmt::format("Broken.xml:7: {}", c.Message));
        UiPackage::Add("Broken", xml, "Broken.xml");
        EXPECT_TRUE(UiPackage::Make("Broken/Main")->Child("here"));
        UiPackage::Remove("Broken");
    }
    ExpectLog("Broken.xml:2: expected well-formed XML");
    UiPackage::Add("Broken", "<package>\n<window name=\"Main\"", "Broken.xml");
    UiPackage::Remove("Broken");
    // Nothing is read behind a file that was cut short.
    constexpr std::string_view whole = "<package><window name=\"Main\"><text\ncolour=\"red\"/></window></package>";
    ExpectLog("Broken.xml:2: expected well-formed XML");
    ExpectLog("Broken.xml:1: <text> has no attribute \"colour\"");
    UiPackage::Add("Broken", whole.substr(0, whole.find("=\"red")), "Broken.xml");
}

TEST_F(Package, MissingThingsAreReportedAndDoNoHarm) {
    UiComponent& main = Show(R"(<package><window name="Main"><text name="title" text="@Nowhere"/></window></package>)");
    ExpectLog("Test/Main has no Loader \"icon\"");
    main.Get<Loader>("icon").SetVisible(true);
    ExpectLog("Test/Main has no Loader \"title\": it is a TextField");
    main.Get<Loader>("title").SetVisible(false);
    EXPECT_TRUE(main.Child("title")->IsVisible());
    EXPECT_FALSE(main.Child<Loader>("title"));
    ExpectLog("there is nothing to show at \"Common/nothing\"");
    auto loader = MakeUi<Loader>();
    loader->SetAddress("ui://Common/nothing");
    loader->SetAddress("");
    loader->SetAddress("ui://Common/nothing");   // reported once
}

TEST_F(Package, RelationsFollowAtOnce) {
    auto parent = MakeUi<UiComponent>();
    parent->SetSize(100, 100);
    auto &target = parent->Add(MakeUi<UiComponent>()), &follower = parent->Add(MakeUi<UiComponent>());
    Relate(follower, target, RelationKind::LeftToRight);
    Relate(follower, target, RelationKind::Height);
    Relate(follower, *parent, RelationKind::BottomToBottom);
    target.SetSize(30, 20);
    target.SetPosition(5, 0);
    EXPECT_EQ(follower.Position(), (Vector2{35, 0}));
    EXPECT_EQ(follower.Height(), 20);
    parent->SetPosition(500, 500);
    parent->SetHeight(150);
    EXPECT_EQ(follower.Position(), (Vector2{35, 50}));
    ClearRelations(follower);
    target.SetX(0);
    EXPECT_EQ(follower.X(), 35);
}

}   // namespace
