#include "data/DataManager.h"

#include "engine/core/task/Loop.h"
#include "support/ExpectLog.h"
#include "support/TestTables.h"

#include <gtest/gtest.h>

using game::DataManager;

TEST(DataManager, FindsGlobalNumbersByKey) {
    engine::Loop loop(engine::Loop::Time::Virtual);
    const TestTables tables{
        {"Global", "ID^Key^Num\nint^string^string[][]\n1^TicketPrice^5;2.5\n2^TicketPrice^9\n3^Empty^\n"}};
    EXPECT_EQ(DataManager::GlobalInt("TicketPrice"), 5) << "the first row counts";
    EXPECT_EQ(DataManager::GlobalFloat("TicketPrice", 1), 2.5f);
    EXPECT_EQ(DataManager::GlobalCfgs().size(), 2u);
    for (const char* key : {"Empty", "TicketPrise"}) {
        ExpectLog(std::string("the table Global has no number for ") + key);
        EXPECT_EQ(DataManager::GlobalInt(key), 0);
    }
}
