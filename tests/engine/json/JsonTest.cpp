#include "engine/json/Json.h"

#include <gtest/gtest.h>

#include <limits>

using engine::FromJsonText;
using engine::Json;
using engine::JsonForm;
using engine::OrderedMap;
using engine::ParseJson;
using engine::ToJsonText;

namespace game {
ENUM(ERarity, Common, Rare = 3)

struct Skill {
    int Id = 0;
    float Rate = 0;
};
RECORD(Skill, Id, Rate)

struct Hero {
    int Id = 1;
    std::string Name = "nobody";
    ERarity Rarity = ERarity::Rare;
    std::int64_t Count = 0;
    std::vector<Skill> Skills;
    OrderedMap<int, bool> Flags;
    std::optional<std::string> Note;
    std::shared_ptr<Hero> Leader;
    int Power = 0;
    std::string Class;
};
RECORD(Hero, Id, Name, Rarity, Count, Skills, Flags, Note, Leader, WriteOnly(Power), Renamed(Class, "class"))

struct Captain : Hero {
    std::vector<bool> Doors;
};
RECORD(Captain, Doors, Id)

struct Node {
    std::shared_ptr<Node> Next;
    std::vector<std::shared_ptr<Node>> Children;
    OrderedMap<std::string, std::shared_ptr<Node>> ByName;
};
RECORD(Node, Next, Children, ByName)
}   // namespace game

using game::Hero;

TEST(Json, RecordsSurviveWritingAndReading) {
    Hero hero;
    hero.Id = 42;
    hero.Name = "Kraken \"K\" 🐙\n";
    hero.Rarity = static_cast<game::ERarity>(77);   // of a newer server
    hero.Count = std::numeric_limits<std::int64_t>::min();
    hero.Skills = {{7, 4.99f}, {8, 5}};
    hero.Flags = {{10, true}, {3, false}};
    hero.Leader = std::make_shared<Hero>();
    hero.Power = 9;
    hero.Class = "tank";

    const std::string text = ToJsonText(hero);
    EXPECT_EQ(text, R"({"Id":42,"Name":"Kraken \"K\" 🐙\n","Rarity":77,"Count":-9223372036854775808,)"
                    R"("Skills":[{"Id":7,"Rate":4.99},{"Id":8,"Rate":5.0}],"Flags":{"10":true,"3":false},"Note":null,)"
                    R"("Leader":{"Id":1,"Name":"nobody","Rarity":3,"Count":0,"Skills":[],"Flags":{},"Note":null,)"
                    R"("Leader":null,"Power":0,"class":""},"Power":9,"class":"tank"})");
    Hero read = *FromJsonText<Hero>(text);
    EXPECT_EQ(read.Power, 0);
    read.Power = 9;
    EXPECT_EQ(ToJsonText(read), text);
    EXPECT_EQ(ToJsonText(*ParseJson(text)), text);
    EXPECT_EQ(ToJsonText(*ParseJson(engine::ToIndentedJsonText(read))), text);
}

TEST(Json, FormsDifferInEnumerationsAndMissingValues) {
    struct Case {
        JsonForm Form;
        const char* Rarity;
        const char* Note;
    };
    for (const Case& expected : {Case{JsonForm::Plain, "3", "null"}, Case{JsonForm::Stored, R"({"value__":3})", "null"},
                                 Case{JsonForm::Kit, "3", "\"\""}}) {
        const std::string text = ToJsonText(Hero(), expected.Form);
        const Json json = *ParseJson(text);
        EXPECT_EQ(ToJsonText(json["Rarity"]), expected.Rarity);
        EXPECT_EQ(ToJsonText(json["Note"]), expected.Note);
        EXPECT_EQ(FromJsonText<Hero>(text)->Rarity, game::ERarity::Rare);
    }
}

TEST(Json, ReadingIsLenient) {
    const auto hero = FromJsonText<Hero>(R"({
        "Id": "17", "Name": 4.5, "Rarity": "Common", "Count": 3.9, "Extra": [1], "Skills": {"Id": 1},
        "Flags": {"5": 1, "x": true}, "Note": "n", "Leader": {"Id": 1e99, "Name": null}
    })");
    EXPECT_EQ(hero->Id, 17);
    EXPECT_EQ(hero->Name, "4.5");
    EXPECT_EQ(hero->Rarity, game::ERarity::Common);
    EXPECT_EQ(hero->Count, 3);
    EXPECT_TRUE(hero->Skills.empty());
    EXPECT_EQ(hero->Flags, (OrderedMap<int, bool>{{5, true}}));
    EXPECT_EQ(hero->Note, "n");
    EXPECT_EQ(hero->Leader->Id, std::numeric_limits<int>::max());
    EXPECT_EQ(hero->Leader->Name, "");
    EXPECT_EQ(FromJsonText<Hero>("[]")->Name, "nobody");
}

TEST(Json, FieldsAreFoundByName) {
    Hero hero;
    const auto& fields = engine::FieldsOf<Hero>();
    ASSERT_EQ(fields.Find("id"), nullptr);
    *fields.FindIgnoringCase("iD")->As<int>(hero) = 8;
    EXPECT_EQ(hero.Id, 8);
    EXPECT_EQ(fields.Find("Name")->As<int>(hero), nullptr);

    const auto captain = FromJsonText<game::Captain>(R"({"Doors":[true,false],"Id":5})");
    EXPECT_EQ(captain->Id, 5);
    EXPECT_EQ(ToJsonText(*captain), R"({"Doors":[true,false],"Id":5})");
}

TEST(Json, ARecordThatHoldsItselfIsRefused) {
    const auto node = std::make_shared<game::Node>();
    const auto expectError = [&](const std::string& start) {
        try {
            ToJsonText(*node);
            ADD_FAILURE() << "no error: " << start;
        } catch (const std::logic_error& error) {
            EXPECT_EQ(error.what(), start + " is referring to earlier object. This would cause circular JSON.");
        }
    };
    node->Next = std::make_shared<game::Node>();
    node->Children = {node->Next, node->Next};   // twice is no cycle
    EXPECT_NO_THROW(ToJsonText(*node));
    node->Next->Next = node;
    expectError("Class field");
    node->Next.reset();
    node->Children = {node};
    expectError("List item");
    node->Children.clear();
    node->ByName = {{"me", node}};
    expectError("Dictionary value");
    node->ByName.clear();
}

TEST(Json, MalformedTextsTellTheirLine) {
    const std::string deep(101, '[');
    struct Case {
        std::string Text;
        int Line;
        const char* Message;
    };
    for (const Case& bad :
         {Case{"{\n\"a\": 1,\n}", 3, "expected string literal"}, Case{"", 1, "input"},
          Case{"{\"a\":\n [1 2]}", 2, "expected ']'"}, Case{"\n\n" + deep, 3, "nested deeper"},
          Case{"[\"\xff\"]", 1, "UTF-8"}, Case{"1\n2", 2, "expected end"}, Case{std::string("123\0", 4), 1, "NUL"}}) {
        engine::JsonError error;
        EXPECT_FALSE(ParseJson(bad.Text, &error)) << bad.Text;
        EXPECT_EQ(error.Line, bad.Line) << bad.Text;
        EXPECT_NE(error.Message.find(bad.Message), std::string::npos) << error.Message;
    }
    EXPECT_TRUE(ParseJson(std::string(100, '[') + std::string(100, ']')));
}

TEST(Json, TreesKeepOrderKindsAndTheLastOfDoubleKeys) {
    const Json json = *ParseJson(R"({"z":1,"a":1.0,"z":{"k":[18446744073709551615,4.99,0.1234567890123]}})");
    EXPECT_EQ(ToJsonText(json), R"({"z":{"k":[18446744073709551615,4.99,0.1234567890123]},"a":1.0})");
    EXPECT_EQ(engine::Get<int>(json, "a"), 1);
    EXPECT_EQ(engine::Get<int>(json, "b", 5), 5);
    EXPECT_EQ(engine::Child(engine::Child(engine::Child(json, "z"), "k"), 1), 4.99);
    EXPECT_TRUE(engine::Child(engine::Child(json, 0), "k").is_null());
    EXPECT_EQ(ToJsonText(Json(4.99f)), "4.99");
    EXPECT_EQ(ToJsonText(engine::Vector2{1.5f, 2}), R"({"x":1.5,"y":2.0})");
}

TEST(Json, ObjectsTakeNoMoreMemoryThanTheirMembersNeed) {
    const Json json = *ParseJson(R"([{},{"a":{"b":1,"c":{}}}])");
    EXPECT_EQ(json[0].get_ref<const Json::object_t&>().capacity(), 0u);
    EXPECT_EQ(json[1].get_ref<const Json::object_t&>().capacity(), 1u);
}

TEST(Json, BrokenTextsStayReadable) {
    const std::string text = ToJsonText(std::string("a\xff\xe2\x82 b\x01"));
    EXPECT_EQ(text, "\"a\uFFFD\uFFFD\uFFFD b\\u0001\"");
    EXPECT_TRUE(ParseJson(text));
}
