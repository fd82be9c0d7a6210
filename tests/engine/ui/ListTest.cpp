#include "engine/ui/UiFixture.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/TextField.h"

using namespace engine;

namespace {

class Rows : public UiFixture {
protected:
    List& ShowList(std::string_view attributes) {
        const std::string xml = fmt::format(R"(<package>
            <button name="Row" size="500 100"><text name="title" left="10" top="10"/>
                <button name="go" right="0" top="0" size="100 100"/></button>
            <window name="Main"><list name="list" item="Row" size="500 1000" {}/></window></package>)",
                                            attributes);
        return Show(xml).Get<List>("list");
    }
};

TEST_F(Rows, AListThatLooksStillTakesTaps) {
    List& list = ShowList(R"(virtual="yes")");
    list.SetClickItem([&](int, UiObject&) { notes += "item "; });
    list.SetCount(100);
    list.ScrollTo(50, true, true);
    const auto topOfRow = [&] { return list.ItemAt(50) ? list.ItemAt(50)->ToRoot().y - list.ToRoot().y : 1000; };
    for (int i = 0; i < 300 && topOfRow() > 8; ++i) Frames();
    Frames(6);
    Tap({250, 500});
    EXPECT_EQ(notes, "item ");

    Drag({250, 600}, {250, 300});
    ASSERT_TRUE(list.Scroll()->IsMoving());
    Tap({250, 500});
    EXPECT_EQ(notes, "item ") << "a tap that stops the list opens nothing";
}

TEST_F(Rows, AVirtualListOnlyHasWhatIsInView) {
    List& list = ShowList(R"(virtual="yes" gap="10")");
    int filled = 0;
    list.SetRow([&](int index, UiObject& item) {
        ++filled;
        item.SetTitle(std::to_string(index));
        dynamic_cast<UiComponent&>(item).Get<Button>("go").SetClick(
            [this, index] { notes += fmt::format("go-{} ", index); });
    });
    list.SetClickItem([&](int index, UiObject&) { notes += fmt::format("item-{} ", index); });
    list.SetCount(10000);
    EXPECT_EQ(list.Count(), 10000);
    EXPECT_LE(list.ChildCount(), 11);
    EXPECT_EQ(filled, list.ChildCount());

    list.On(UiEvents::Scroll, [&] {
        if (!notes.ends_with("scroll ")) notes += "scroll ";
    });
    list.On(UiEvents::ScrollEnd, Note("rest"));
    Drag({250, 900}, {250, 100});
    EXPECT_EQ(notes, "scroll ");
    Tap({250, 500});   // stops it, and is no click
    EXPECT_EQ(notes, "scroll rest ");
    notes.clear();
    Drag({250, 900}, {250, 100});
    for (int i = 0; i < 300 && !notes.ends_with("rest "); ++i) Frames();
    EXPECT_EQ(notes, "scroll rest ");
    EXPECT_GT(list.FirstInView(), 7);

    list.ScrollTo(5000, false, true);
    EXPECT_EQ(list.FirstInView(), 5000);
    UiObject& row = *list.ItemAt(5003);
    EXPECT_EQ(row.Title(), "5003");
    EXPECT_EQ(list.IndexOfItem(row), 5003);
    notes.clear();
    Tap(dynamic_cast<UiComponent&>(row).Get<Button>("go"));
    EXPECT_EQ(notes, "go-5003 item-5003 ");

    list.ScrollTo(9999);
    EXPECT_TRUE(list.Scroll()->IsAtBottom());
    list.SetCount(3);
    EXPECT_EQ(list.ChildCount(), 3);
    EXPECT_EQ(list.Scroll()->Y(), 0);
}

TEST_F(Rows, AShorterListComesToRestOnItsRows) {
    for (const char* attributes : {R"(virtual="yes" count="100")", R"(count="100")"}) {
        List& list = ShowList(attributes);
        list.ScrollTo(99, true);
        Frames(5);
        list.SetCount(12);
        Frames(200);
        EXPECT_EQ(list.Scroll()->Y(), 200);
        EXPECT_FALSE(list.Scroll()->IsMoving());
        UiPackage::RemoveAll();
    }
}

TEST_F(Rows, AListMayGoInItsOwnHandler) {
    for (const EventName event : {UiEvents::Scroll, UiEvents::PageEnd, UiEvents::ScrollEnd}) {
        for (const bool isDragged : {true, false}) {
            List& list = ShowList(R"(count="100" paged="yes")");
            const Ref<List> alive = list;
            list.On(event, [&] {
                list.Dispose();
                list.DisposeChildren();
            });
            if (!isDragged) list.SetPage(1, true);
            Drag({250, isDragged ? 900.f : 1500.f}, {250, 100});
            Frames(200);
            EXPECT_FALSE(alive);
            UiPackage::RemoveAll();
        }
    }
}

TEST_F(Rows, TheWheelScrollsWhatIsUnderThePointer) {
    UiComponent& main = Show(R"(<package><button name="Row" size="500 100"/>
        <window name="Main">
            <list name="list" item="Row" size="500 1000" count="20"/>
            <component name="page" left="500" size="500 1000" scroll="down"><graph size="500 3000"/>
                <list name="cards" item="Row" size="500 100" rows="1" count="9"/></component>
            <list name="cards" item="Row" top="1000" size="500 100" rows="1" count="9"/>
            <list name="pages" item="Row" left="500" top="1000" size="500 100" rows="1" count="9" paged="yes"/>
        </window></package>)");
    const auto turn = [&](Vector2 at, float notches, int frames = 100) {
        Input::Feed({.Pointer = Input::MouseId, .Position = {at.x, 1920 - at.y}});
        Input::Feed({.What = InputEvent::Kind::Wheel, .Notches = notches});
        Frames(frames);
    };
    const auto scroll = [&](const char* name) -> ScrollPane& { return *main.Get<UiComponent>(name).Scroll(); };
    main.Get<List>("list").SetClickItem([&](int index, UiObject&) { notes += fmt::format("item-{} ", index); });
    main.Get<List>("list").On(UiEvents::ScrollEnd, Note("rest"));

    turn({250, 500}, -1);
    EXPECT_GT(scroll("list").Y(), 50);
    EXPECT_EQ(notes, "rest ");
    turn({250, 500}, -100);
    EXPECT_EQ(scroll("list").Y(), 1000);
    turn({250, 500}, 0.5f);
    EXPECT_LT(scroll("list").Y(), 1000);
    turn({250, 500}, 100);
    EXPECT_EQ(scroll("list").Y(), 0);
    notes.clear();
    turn({250, 950}, -1, 3);
    Tap({250, 950});   // a mouse that has just scrolled can click at once
    EXPECT_TRUE(notes.starts_with("rest item-") || notes.starts_with("item-")) << notes;

    // A row of cards leaves an upright wheel to the page around it, if there is one.
    turn({750, 50}, -1);
    EXPECT_GT(scroll("page").Y(), 50);
    EXPECT_EQ(scroll("page/cards").X(), 0);
    turn({250, 1050}, -1);
    EXPECT_GT(scroll("cards").X(), 50);
    turn({750, 1050}, -1);
    EXPECT_EQ(scroll("pages").X(), 500);
    scroll("cards").SetTouchable(false);
    turn({250, 1050}, 1);
    EXPECT_GT(scroll("cards").X(), 50);
}

TEST_F(Rows, PooledItemsKeepWhatTheyWereGiven) {
    List& list = ShowList("gap=\"10\"");
    EXPECT_EQ(list.ItemSize(), (Vector2{500, 100}));
    list.TakeItem<Button>().SetClick(Note("old"));
    list.ReturnAll();
    EXPECT_EQ(list.ChildCount(), 0);
    Button& first = list.TakeItem<Button>();
    first.SetClick(Note("new"));
    list.TakeItem().SetTitle("second");
    list.Settle();
    EXPECT_EQ(list.ChildAt(1)->Y(), 110);
    Tap(first);
    EXPECT_EQ(notes, "new ");
    list.FitToRows();
    EXPECT_EQ(list.Height(), 210);
    first.SetVisible(false);
    list.FitToRows();
    EXPECT_EQ(list.Height(), 100);
}

TEST_F(Rows, PagesComeToRestOneByOne) {
    List& list = ShowList(R"(rows="1" paged="yes" count="5")");
    list.On(UiEvents::PageEnd,
            [&](UiEvent& event) { notes += fmt::format("page-{} ", event.Data.Get<int>().value_or(-1)); });
    Drag({400, 50}, {300, 50}, 60);   // slowly, and not far
    Frames(200);
    Drag({400, 50}, {300, 50});
    Frames(200);
    EXPECT_EQ(notes, "page-0 page-1 ");
    EXPECT_EQ(list.Scroll()->X(), 500);
    list.SetPage(4, true);
    Frames(200);
    EXPECT_EQ(list.Page(), 4);
}

TEST_F(Rows, ItemsHaveTheSizeThatIsWrittenInTheList) {
    UiComponent& main = Show(R"(<package><component name="Row" size="100 50"><graph name="end" right="0" size="10 10"/>
        </component><window name="Main"><list name="list" left="40" right="40" top="0" height="200" count="2">
            <Row width="100%"/></list></window></package>)");
    auto& list = main.Get<List>("list");
    EXPECT_EQ(list.ItemAt(1)->Width(), 1000);
    EXPECT_EQ(list.ItemAt(1)->Y(), 50);
    main.SetWidth(900);
    list.SetCount(3);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(list.ItemAt(i)->Width(), 820);
        EXPECT_EQ(dynamic_cast<UiComponent*>(list.ItemAt(i))->Child("end")->X(), 810);
    }
}

TEST_F(Rows, ShortLinesStandWhereTheyAreTold) {
    for (const bool isVirtual : {false, true}) {
        UiComponent& main = Show(fmt::format(R"(<package><component name="Row" size="100 50"/><window name="Main">
            <list name="list" item="Row" size="500 1000" columns="auto" gap="10" side="middle" count="6" virtual="{}"/>
            </window></package>)",
                                             isVirtual ? "yes" : "no"));
        auto& list = main.Get<List>("list");
        EXPECT_EQ(list.ItemAt(0)->Position(), (Vector2{35, 0}));
        EXPECT_EQ(list.ItemAt(5)->Position(), (Vector2{145, 60}));   // below the second one
        list.SetCount(1);
        EXPECT_EQ(list.ItemAt(0)->X(), 200);
        list.FitToRows();
        EXPECT_EQ(list.Height(), 50);
        UiPackage::RemoveAll();
    }
}

}   // namespace
