#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/task/Loop.h"
#include "engine/draw/text/RichText.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/TextField.h"
#include "net/MatchDataManager.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;

namespace {

void CollectTexts(const engine::UiObject& part, std::set<std::string>& shown) {
    if (const auto* field = dynamic_cast<const engine::TextField*>(&part))
        shown.insert(field->HasMarkup() ? engine::PlainText(field->Text()) : field->Text());
    if (const auto* parent = dynamic_cast<const engine::UiComponent*>(&part))
        for (int i = 0; i < parent->ChildCount(); ++i) CollectTexts(*parent->ChildAt(i), shown);
}

}   // namespace

// Wherever a window shows a name, mark-up in it must neither take effect nor be shown with its escapes.
TEST(TypedNames, AreShownAsTheyAreFromTheCityToTheSettlement) {
    const std::string anne = "[b]Annika<br>", ben = "[size=15000]Benjy";
    const auto enterAs = [](RoadDriver& game, const std::string& name) {
        game.EnterCity();
        GetData<PlayerDB>().NickName = name;
        GetData<PlayerDB>().CupNum = 50;   // the first opponents are made up
        MatchDataManager::Ins().RefreshSelfData();
    };
    const TempFolder machine;
    {
        RoadDriver game(machine.Path(), "anne");
        enterAs(game, anne);
    }
    RoadDriver game(machine.Path(), "ben");
    enterAs(game, ben);
    std::set<std::string> shown;
    const engine::Subscription watch = engine::Loop::At(engine::Step::End).Add([&] {
        if (engine::Clock::FrameNumber() % 15 == 0) CollectTexts(engine::UiRoot::Get(), shown);
    });
    game.SailOut();
    game.Surrender();
    game.ReadTheReport();
    game.GoHome();

    EXPECT_TRUE(shown.contains(anne) && shown.contains(ben));
    for (const std::string& text : shown) {
        EXPECT_EQ(text.find("Annika") != text.npos, text.find(anne) != text.npos) << text;
        EXPECT_EQ(text.find("Benjy") != text.npos, text.find(ben) != text.npos) << text;
    }
}
