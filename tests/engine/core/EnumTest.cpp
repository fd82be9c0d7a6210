#include "engine/core/value/Enum.h"

#include <gtest/gtest.h>

namespace game {
ENUM(EHeroType, None, Tank = 10, Healer /* of others */, Both = Tank | 4, Last = Both, Under = -1)
}

using game::EHeroType;

TEST(Enum, KnowsItsNamesBothWays) {
    EXPECT_EQ(engine::NameOf(EHeroType::Healer), "Healer");
    EXPECT_EQ(engine::NameOf(EHeroType::Last), "Both");   // the first of two names
    EXPECT_EQ(engine::ParseEnum<EHeroType>("Last"), EHeroType::Both);
    EXPECT_EQ(engine::ParseEnum<EHeroType>("Under"), EHeroType::Under);
    EXPECT_EQ(engine::ParseEnum<EHeroType>("healer"), std::nullopt);
    EXPECT_EQ(engine::NameOf(static_cast<EHeroType>(99)), "");
    EXPECT_EQ(fmt::format("{} {}", EHeroType::Tank, static_cast<EHeroType>(99)), "Tank 99");
    EXPECT_EQ(engine::ValuesOf<EHeroType>().size(), 6u);
}
