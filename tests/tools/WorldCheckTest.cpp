/*
 * Reports each fault found in the world content as a separate failure.
 */
#include "tools/world/WorldCheck.h"

#include <gtest/gtest.h>

TEST(WorldContent, EveryTemplateAnimationAndTreeIsSound) {
    for (const std::string& fault : tools::CheckWorldContent()) ADD_FAILURE() << fault;
}
