/*
 * Checks how a loaded scene replaces the current one. Loads are requested together and finish one
 * after the other while the test plays frames. Objects of the old scene go, kept ones stay, and a
 * load that finds nothing changes nothing. The second test destroys objects that pull others down
 * with them, first through a load and then through the end of the loop.
 */
#include "engine/scene/SceneLoad.h"

#include "engine/core/task/Loop.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class Partner : public Component {
public:
    Ref<Node> Other;
    // Must be set before the object goes, as OnDestroyed writes through it without a check.
    int* Gone = nullptr;
    void OnDestroyed() override {
        ++*Gone;
        Scene::DestroyNow(Other.Get());
    }
};

// The first one takes the second with it.
void AddThree(int& gone) {
    Partner* partners[3];
    for (Partner*& partner : partners) {
        partner = &Scene::Create("partner").Add<Partner>();
        partner->Gone = &gone;
    }
    partners[0]->Other = partners[1]->Object();
}

}   // namespace

TEST(SceneLoad, TakesTheOldScenesPlaceAtTheEndOfAFrame) {
    Loop loop(Loop::Time::Virtual);
    AddWorldContent();
    Assets::AddBuiltIn("City.scene.json", R"({"Name": "Main", "Objects": [{"Name": "harbour"}]})");
    Assets::AddBuiltIn("Battle.scene.json", R"({"Name": "XGame", "Objects": [{"Name": "board"}, {"Name": "sea"}]})");
    const Ref<Node> old = Scene::Create("old");
    Scene::Keep(&Scene::Create("kept"));

    const SceneLoad city = LoadScene("City");
    const SceneLoad battle = LoadScene("Battle");
    const SceneLoad missing = LoadScene("Nowhere");
    EXPECT_LT(city.Progress(), 1);
    EXPECT_TRUE(old);
    // Ten frames at most, so a load that hangs fails the test instead of blocking it.
    const auto playUntil = [&](const SceneLoad& load) {
        for (int i = 0; i < 10 && !load.IsDone(); ++i) loop.Frame(0.02);
        EXPECT_TRUE(load.IsDone());
    };
    playUntil(city);
    // The name comes from the data, not from the name that was loaded.
    EXPECT_EQ(ActiveScene(), "Main");
    EXPECT_FALSE(battle.IsDone());
    EXPECT_FALSE(old);
    EXPECT_TRUE(Scene::Find("harbour") && Scene::Find("kept"));
    playUntil(battle);
    EXPECT_EQ(battle.Progress(), 1);
    EXPECT_FALSE(Scene::Find("harbour"));
    EXPECT_TRUE(Scene::Find("board") && Scene::Find("kept"));
    playUntil(missing);
    EXPECT_EQ(ActiveScene(), "XGame");
    // The board, the sea and the kept object.
    EXPECT_EQ(Scene::ObjectCount(), 3);
}

TEST(SceneLoad, AllObjectsGoEvenIfOneTakesTheNextWithIt) {
    // Outlives the loop, whose end still counts into it.
    int gone = 0;
    {
        Loop loop(Loop::Time::Virtual);
        AddWorldContent();
        Assets::AddBuiltIn("City.scene.json", R"({"Name": "Main", "Objects": []})");
        AddThree(gone);
        const SceneLoad city = LoadScene("City");
        for (int i = 0; i < 10 && !city.IsDone(); ++i) loop.Frame(0.02);
        // Exactly three: the second one, already taken by the first, must not be counted twice.
        EXPECT_EQ(gone, 3);
        EXPECT_EQ(Scene::ObjectCount(), 0);
        gone = 0;
        AddThree(gone);
    }
    EXPECT_EQ(gone, 3);   // the end of a run, too
}
