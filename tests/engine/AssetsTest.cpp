#include "engine/assets/Assets.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Task.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

using namespace engine;

namespace {

struct Recipe {
    std::string text;
    static inline int alive = 0;

    explicit Recipe(std::string t) : text(std::move(t)) { ++alive; }
    ~Recipe() { --alive; }
};

struct AssetsTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("r7-assets-" + std::to_string(getpid()));
    Loop loop{Loop::Time::Virtual};

    AssetsTest() {
        Write("Cook/Rum.recipe", "sugar cane");
        Write("Cook/Fish.recipe", "salt");
        Write("Cook/Fish.png", "not a recipe");
        Assets::SetFolder(folder);
        Assets::AddKind<Recipe>({".recipe"}, [](const AssetSource& source) {
            if (source.Bytes.empty()) throw std::runtime_error("an empty recipe");
            return std::make_shared<const Recipe>(source.Bytes);
        });
    }
    ~AssetsTest() override { std::filesystem::remove_all(folder); }

    void Write(const std::string& location, const std::string& text) {
        std::filesystem::create_directories((folder / location).parent_path());
        std::ofstream(folder / location) << text;
    }
};

TEST_F(AssetsTest, LocationsNameOneAssetOfOneKind) {
    const auto rum = Assets::Load<Recipe>("Cook/Rum"), again = Assets::Load<Recipe>("Cook/Rum.recipe");
    ASSERT_TRUE(rum && again);
    EXPECT_EQ(rum->text, "sugar cane");
    EXPECT_EQ(rum.Get(), again.Get());
    EXPECT_EQ(Assets::Load<Recipe>("Cook/Fish")->text, "salt");   // beside a picture of the same name
    EXPECT_EQ(Assets::Load<TextAsset>("Cook/Rum")->Bytes, "sugar cane");

    for (const char* wrong : {"Cook/Fish.png", "cook/Rum", "Cook", "Cook/Ru", "", "../Cook/Rum"}) {
        const auto none = Assets::Load<Recipe>(wrong);
        EXPECT_TRUE(!none.IsValid() && none.IsDone() && !none) << wrong;
    }

    const auto all = Assets::LoadAll<Recipe>("Cook");
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0]->text, "salt");

    Assets::AddBuiltIn("Cook/Grog.recipe", "water");
    EXPECT_EQ(Assets::Load<Recipe>("Cook/Grog")->text, "water");
}

TEST_F(AssetsTest, NamesWithoutFilesAreAssetsToo) {
    Assets::AddNames<int>([](std::string_view name) { return name == "seven" ? std::make_shared<int>(7) : nullptr; });
    EXPECT_EQ(*Assets::Load<int>("seven"), 7);
    EXPECT_FALSE(Assets::LoadAsync<int>("eight").IsValid());
    const auto later = Assets::LoadAsync<int>("seven");
    loop.Frame(0.02);
    EXPECT_EQ(*later, 7);
}

TEST_F(AssetsTest, AsyncLoadsEndInALaterFrame) {
    Life life;
    std::string seen;
    const auto load = [](std::string location, std::string& text) -> Task<> {
        const auto recipe = Assets::LoadAsync<Recipe>(location);
        EXPECT_TRUE(!recipe.IsDone() && recipe.IsValid() && !recipe);
        co_await recipe;
        text += recipe->text;
    };
    Spawn(life, load("Cook/Rum", seen));
    EXPECT_EQ(seen, "");
    loop.Frame(0.02);
    EXPECT_EQ(seen, "sugar cane");

    Spawn(life, load("Cook/Fish", seen));
    const auto early = Assets::Load<Recipe>("Cook/Fish");   // finishes it for everybody
    EXPECT_TRUE(early);
    loop.Frame(0.02);
    EXPECT_EQ(seen, "sugar canesalt");
}

TEST_F(AssetsTest, AssetsGoWhenNobodyClaimsThem) {
    auto rum = Assets::Load<Recipe>("Cook/Rum");
    auto copy = rum;
    auto fish = Assets::Load<Recipe>("Cook/Fish");
    loop.Frame(0.02);
    rum.Release();
    rum.Release();
    EXPECT_FALSE(copy.IsValid());   // the same claim
    EXPECT_EQ(Recipe::alive, 2);
    Assets::UnloadUnused();
    EXPECT_EQ(Recipe::alive, 1);
    EXPECT_EQ(fish->text, "salt");
    Assets::UnloadAll();
    EXPECT_EQ(Recipe::alive, 0);
    EXPECT_FALSE(fish.IsValid());
    EXPECT_TRUE(Assets::Load<Recipe>("Cook/Fish"));
}

}   // namespace
