#include "engine/storage/Database.h"

#include "engine/core/Loop.h"
#include "engine/core/Post.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <thread>

using engine::Database;
using engine::Result;
using engine::Transaction;

namespace {

using Numbers = std::vector<int32_t>;
using Text = std::optional<std::string>;

class DatabaseTest : public testing::Test {
protected:
    std::unique_ptr<Database> Open(std::string_view name = "player") {
        auto database = Database::Open(folder.Path(), name);
        if (!database) throw std::runtime_error(database.Error());
        return std::move(*database);
    }

    TempFolder folder;
};

}   // namespace

TEST_F(DatabaseTest, KeepsRowsByTableAndNumber) {
    {
        const auto database = Open();
        Transaction save(*database);
        for (const int32_t key : {7, -3, 0, INT32_MAX, INT32_MIN})
            ASSERT_TRUE(save.Put("Items_DB", key, std::to_string(key)));
        ASSERT_TRUE(save.Put("Items", 7, "another table"));
        ASSERT_TRUE(save.Put("Items", 8, ""));
        ASSERT_TRUE(save.Reserve("Empty"));
        ASSERT_TRUE(save.CommitNow());
    }
    const auto database = Open();
    EXPECT_EQ(*database->Keys("Items_DB"), (Numbers{INT32_MIN, -3, 0, 7, INT32_MAX}));
    EXPECT_EQ(*database->Get("Items_DB", -3), "-3");
    EXPECT_EQ(*database->Get("Items", 7), "another table");
    EXPECT_EQ(*database->Get("Items", 8), "");
    EXPECT_EQ(*database->Get("Items", 9), std::nullopt);
    EXPECT_TRUE(database->HasTable("Empty"));
    EXPECT_FALSE(database->HasTable("Ite"));
    EXPECT_EQ(*database->Keys("Ite"), Numbers{});
}
