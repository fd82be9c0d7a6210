/*
 * Checks that a Graph hosts one effect at a time: asking for the same effect returns the node
 * already there, and another effect replaces it.
 */
#include "ui_common/tools/UiEffects.h"

#include "engine/assets/Assets.h"
#include "engine/core/Ref.h"
#include "engine/scene/Node.h"
#include "engine/ui/control/Graph.h"
#include "support/GameDriver.h"
#include "ui_common/city/CityWindow.h"

#include <gtest/gtest.h>

using namespace game;

TEST(UiEffects, AGraphShowsOneAtATime) {
    GameDriver game;
    game.EnterCity();
    for (const char* name : {"Glow", "Rain"})
        engine::Assets::AddBuiltIn(std::string("Main/Effects/") + name + ".template.json", R"({"Name": "root"})");
    auto& city = *game.Find<CityPresenter>()->View().Content();
    auto& holder = city.Add(engine::MakeUi<engine::Graph>());

    // A Ref turns false when its node is destroyed, which the last check relies on; a plain
    // pointer would dangle.
    const engine::Ref<engine::Node> glow = CommonTools::CreatEffect(holder, "Main/Effects/Glow", {100, 100, 100});
    ASSERT_TRUE(glow);
    EXPECT_EQ(CommonTools::CreatEffect(holder, "Main/Effects/Glow", {7, 7, 7}), glow.Get());
    // The repeated request did not apply its scale of 7.
    EXPECT_EQ(glow->LocalScale().x, 100);

    engine::Node* rain = CommonTools::CreatEffect(holder, "Main/Effects/Rain", {});
    // The old effect is checked only after a frame, by which time it must be gone.
    game.Frame();
    EXPECT_EQ(holder.Hosted(), rain);
    EXPECT_FALSE(glow);
}
