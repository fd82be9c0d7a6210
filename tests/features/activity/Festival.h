#pragma once

#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <optional>

// A player with enough trophies for the activities, on a day of the test's choice.
class Festival : public testing::Test {
protected:
    static constexpr int64_t day = 86'400;
    // The first days of the three festivals in one turn of the calendar: 2026-11-12, 00:00 UTC+8, and on.
    static constexpr int64_t spring = 1'767'196'800 + 5 * 63 * day, pirate = spring + 21 * day,
                             ghost = spring + 42 * day;
    enum Item { Gold = 100001, Diamond = 100002, Shovel = 104001, Stamp = 104002 };

    void Start(int64_t moment);   // also a restart
    void SetNow(int64_t moment);
    void ComeBackAt(int64_t moment);   // enters the city anew, as after a battle
    void UseTables(std::initializer_list<std::pair<const std::string, std::string>> texts);

    static int Count(int item);
    static void Give(int item, int count);
    static bool IsOpen(std::string_view window);
    static bool HasDot(const std::string& path, const char* controller);   // "City/Btn_Active", "status"
    void TapSettled(const std::string& path);                              // once the window has stopped moving
    void CloseRewards();

    TempFolder device;
    std::optional<TestTables> tables;
    std::optional<RoadDriver> game;
};
