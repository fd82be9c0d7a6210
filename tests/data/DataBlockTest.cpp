#include "data/record/DataBlock.h"

#include "engine/core/Callback.h"
#include "engine/core/task/Loop.h"
#include "engine/json/Json.h"

#include <gtest/gtest.h>

#include <stdexcept>

using engine::OrderedMap;
using engine::ParseJson;
using engine::Value;
using game::DataBlock;
using game::Property;

namespace {

struct Shelf {
    int Id = 0;
    std::vector<int> Goods;
};
RECORD(Shelf, Id, Goods)

ENUM(Mood, Calm, Angry = 7)

class ShopData : public DataBlock {
public:
    ShopData() : DataBlock("Shop_DB", 2) {}
    Property<int> Visits{this, "Visits"};
    Property<int64_t> Points{this, "Points", 5'000'000'000};
    Property<std::optional<std::string>> Day{this, "Day"};
    Property<std::string> Keeper{this, "Keeper"};
    Property<OrderedMap<int, Shelf>> Shelves{this, "Shelves"};
    Property<Mood> KeeperMood{this, "KeeperMood", Mood::Angry};
    Property<bool> IsOpen{this, "IsOpen"};
};

class DataBlockTest : public testing::Test {
protected:
    DataBlockTest() { shop.StartWatch(); }

    engine::Loop loop{engine::Loop::Time::Virtual};
    ShopData shop;
};

std::string MessageOf(const engine::Callback<void()>& mistake) {
    try {
        mistake();
    } catch (const std::invalid_argument& error) {
        return error.what();
    }
    return "none";
}

}   // namespace

TEST_F(DataBlockTest, IsStoredAsItsWholeStateInTheOrderOfDeclaration) {
    EXPECT_EQ(shop.ToJSON(),
              R"({"Name":"Shop_DB","CompatibleVer":2,"Visits":0,"Points":5000000000,"Keeper":"","Shelves":{},)"
              R"("KeeperMood":{"value__":7},"IsOpen":false,"Ver":0})");

    shop.Day = "2026-01-02";
    shop.Shelves.Edit()[10].Goods = {3, 1};
    shop.Shelves.Edit()[3].Id = 4;
    const std::string stored = shop.ToJSON();
    EXPECT_EQ(stored, R"({"Name":"Shop_DB","CompatibleVer":2,"Visits":0,"Points":5000000000,"Day":"2026-01-02",)"
                      R"("Keeper":"","Shelves":{"10":{"Id":0,"Goods":[3,1]},"3":{"Id":4,"Goods":[]}},)"
                      R"("KeeperMood":{"value__":7},"IsOpen":false,"Ver":0})");

    ShopData restored;
    restored.StartWatch();
    ASSERT_TRUE(restored.Read(*ParseJson(stored)));
    EXPECT_EQ(restored.ToJSON(), stored);
    EXPECT_FALSE(restored.CheckNeedSave());
}

TEST_F(DataBlockTest, KeepsTheValuesOfANewBlockForMissingKeysAndRefusesWhatItCannotRead) {
    ASSERT_TRUE(shop.Read(*ParseJson(R"({"Visits":"12","IsOpen":1,"Gone":[]})")));
    EXPECT_EQ(shop.Visits, 12);
    EXPECT_EQ(shop.Points, 5'000'000'000);
    EXPECT_TRUE(shop.IsOpen);

    for (const char* broken : {R"([])", R"({"Shelves":[1]})", R"({"Visits":{}})", R"({"Keeper":["x"]})"})
        EXPECT_FALSE(ShopData().Read(*ParseJson(broken))) << broken;
}

TEST_F(DataBlockTest, NoticesEveryWrite) {
    EXPECT_FALSE(shop.CheckNeedSave());
    const std::vector<engine::Callback<void()>> changes = {
        [&] { shop.Visits = shop.Visits; },         [&] { shop.Visits += 1; },
        [&] { shop.Shelves.Edit().Remove(1); },     [&] { shop.OnPropertyChanged(); },
        [&] { shop.SetValue(Value(3), "Visits"); },
    };
    for (const auto& change : changes) {
        shop.ResetNeedSave();
        change();
        EXPECT_TRUE(shop.CheckNeedSave());
    }
    shop.ResetNeedSave();
    shop.SetValue(Value(3), "Visits", false);
    EXPECT_FALSE(shop.CheckNeedSave());

    shop.Points = INT64_MAX;
    shop.Points += 5;
    EXPECT_EQ(shop.Points, INT64_MAX);
    shop.Visits -= INT64_MAX;
    EXPECT_EQ(shop.Visits, INT32_MIN);
}

TEST_F(DataBlockTest, TellsListenersOldAndNewValues) {
    std::vector<std::string> heard;
    auto callback = shop.RegisterPropertyChangedCallback("Visits", [&](game::PropertyChangedCallbackArgs& args) {
        heard.push_back(fmt::format("{} {}", *args.OldValue.Get<int>(), *args.NewValue.Get<int>()));
    });
    auto listener =
        shop.PropertyChanged([&](game::PropertyChangedCallbackArgs& args) { heard.emplace_back(args.PropertyName); });
    shop.Visits = 5;
    shop.Visits = 5;
    shop.Keeper = "Bo";
    callback.End();
    shop.Visits = 6;
    EXPECT_EQ(heard, (std::vector<std::string>{"0 5", "Visits", "5 5", "Visits", "Keeper", "Visits"}));

    shop.ResetNeedSave();
    shop.IsPropertyChangedCallbackInvokingEnabled = false;
    shop.Visits = 7;
    EXPECT_FALSE(shop.CheckNeedSave());
}

TEST_F(DataBlockTest, RefusesMistakesByName) {
    EXPECT_EQ(MessageOf([&] { Property<int>(&shop, "Ver"); }),
              "This instance already contains a registered property named 'Ver'.");
    EXPECT_EQ(MessageOf([&] { Property<int>(&shop, " "); }), "Value cannot be white space or null.");
    EXPECT_EQ(MessageOf([&] { shop.GetValue("Nothing"); }),
              "There is no registered property called 'Nothing' in this instance.");
    EXPECT_EQ(MessageOf([&] { shop.SetValue(Value("many"), "Visits"); }),
              "Cannot assign a new value to a property because their types are not compatible.\nValue type: string\n"
              "Property name: Visits\nProperty type: int");
    EXPECT_EQ(MessageOf([&] { shop.SetValue(Value(), "Visits"); }),
              "Cannot assign a null value to a property of a non nullable type.\nProperty name: Visits\n"
              "Property type: int");
    shop.Keeper = "Bo";
    for (const char* text : {"Day", "Keeper"}) EXPECT_EQ(MessageOf([&] { shop.SetValue(Value(), text); }), "none");
    EXPECT_EQ(shop.Keeper, "");
    EXPECT_EQ(shop.Visits, 0);
}
