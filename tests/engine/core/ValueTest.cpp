#include "engine/core/Callback.h"
#include "engine/core/value/Value.h"

#include <gtest/gtest.h>

#include <limits>

using engine::Arg;
using engine::Args;
using engine::Value;

namespace {
enum class Color { Red, Blue };
struct Point {
    float X, Y, Z;
};
struct Named {
    virtual ~Named() = default;
    int Id = 0;
};
struct Drawn {
    virtual ~Drawn() = default;
    int Layer = 3;
};
struct Ship : Named, Drawn {};
struct Crew {
    std::vector<std::string> Names;
};
}   // namespace

TEST(Value, GivesBackWhatItWasMadeFrom) {
    int called = 0;
    const Args args{7,   Color::Blue, 2.5f, "text", Point{1, 2, 3}, std::vector{1, 2}, [&](int by) { called += by; },
                    true};
    EXPECT_EQ(Arg<int>(args, 0), 7);
    EXPECT_EQ(Arg<Color>(args, 1), Color::Blue);
    EXPECT_EQ(Arg<double>(args, 2), 2.5);
    EXPECT_EQ(Arg<std::string>(args, 3), "text");
    EXPECT_EQ(Arg<std::string_view>(args, 3), "text");
    EXPECT_EQ(Arg<Point>(args, 4)->Z, 3);
    EXPECT_EQ(Arg<std::vector<int>>(args, 5), (std::vector{1, 2}));
    EXPECT_EQ(Arg<const std::vector<int>*>(args, 5)->size(), 2u);
    Arg<engine::Callback<void(int)>>(args, 6)(4);
    EXPECT_EQ(called, 4);
    EXPECT_EQ(Arg<bool>(args, 7), true);
}

TEST(Value, OnlyWholeNumbersAndEnumerationsConvert) {
    const Args args{1, Color::Blue, std::numeric_limits<std::int64_t>::max(), 1.5f};
    EXPECT_EQ(Arg<Color>(args, 0), Color::Blue);
    EXPECT_EQ(Arg<std::uint8_t>(args, 1), 1);
    EXPECT_EQ(Arg<int>(args, 2), std::nullopt);   // would lose its upper half
    EXPECT_EQ(Arg<int>(args, 3), std::nullopt);
    EXPECT_EQ(Arg<float>(args, 0), std::nullopt);
    EXPECT_EQ(Arg<std::string>(args, 0), std::nullopt);
    EXPECT_EQ(Arg<int>(args, 9), std::nullopt);
    EXPECT_EQ(Arg<int>(args, 9, -1), -1);
    EXPECT_EQ(Arg<std::string>(args, 9, "none"), "none");
}

TEST(Value, FindsObjectsAsEveryClassTheyAre) {
    Ship ship;
    const auto shared = std::make_shared<Ship>();
    const Args args{static_cast<Named*>(&ship), shared, static_cast<const Ship*>(&ship), static_cast<Ship*>(nullptr)};
    EXPECT_EQ(Arg<Ship*>(args, 0), &ship);
    EXPECT_EQ(Arg<Drawn*>(args, 0), static_cast<Drawn*>(&ship));
    EXPECT_EQ(Arg<Crew*>(args, 0), nullptr);
    EXPECT_EQ(Arg<std::shared_ptr<Ship>>(args, 0), nullptr);   // nobody shares it
    EXPECT_EQ(Arg<std::shared_ptr<Drawn>>(args, 1), shared);
    EXPECT_EQ(Arg<Drawn*>(args, 1)->Layer, 3);
    EXPECT_EQ(Arg<Ship*>(args, 2), nullptr);
    EXPECT_EQ(Arg<const Ship*>(args, 2), &ship);
    EXPECT_TRUE(args[3].IsNone());
}

TEST(Value, HandlesTurnToNoneWithTheirObject) {
    struct Node : engine::Referable {};
    struct Sprite : Node {
        int Layer = 2;
    };
    auto sprite = std::make_unique<Sprite>();
    const Args args{sprite.get(), engine::Ref<Node>(sprite.get())};
    EXPECT_EQ(Arg<engine::Ref<Node>>(args, 0).Get(), sprite.get());
    EXPECT_EQ(Arg<Node*>(args, 1), sprite.get());
    sprite.reset();
    EXPECT_EQ(Arg<Sprite*>(args, 0), nullptr);
    EXPECT_FALSE(Arg<engine::Ref<Node>>(args, 1));
    EXPECT_TRUE(args[1].IsNone());
}

TEST(Value, ListsOfValuesNestOnlyWhenAsked) {
    const Args args{1, 2};
    const Args copy{args};
    EXPECT_EQ(copy.size(), 2u);
    const Args nested{Value(args)};
    EXPECT_EQ(Arg<int>(*Arg<const Args*>(nested, 0), 1), 2);
}

TEST(Value, TellsItsType) {
    EXPECT_EQ(Value(Crew{}).TypeName(), "Crew");
    EXPECT_EQ(Value(2.f).TypeName(), "float");
    EXPECT_EQ(Value(nullptr).TypeName(), "null");
    EXPECT_EQ(Value(std::optional(3)).TypeName(), "int");
    EXPECT_EQ(Value(std::optional<int>()).TypeName(), "null");
}
