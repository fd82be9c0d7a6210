#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "framework/time/TimeManager.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/rewards/RewardTools.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

Args IdleFor(int seconds) {
    GetData<PlayerDB>().CupNum = 420;
    GetData<LevelData>().UpdateAFKTiming(TimeManager::GetCurSeconds() - seconds);
    return {};
}

Args PatrolWithCard() {
    GetData<PlayerDB>().DiamondMonthCardDeadline = TimeManager::GetCurSeconds() + 86'400;
    GetData<LevelData>().AFKAdTimes = 1;
    RewardTools::ReceiveCommonItem(100140, "", 2);
    return {};
}

Args Haul() {
    const RewardMap haul = {{100001, 1260}, {100004, 216}, {100127, 3}, {100003, 5}, {100129, 1}, {100310, 8}};
    return {RewardTools::CommonItemDict2RewardShowList(haul)};
}

}   // namespace

std::vector<WindowSample> IdleSamples() {
    return {
        {"AFK", "filling", [] { return IdleFor(27'750); }}, {"AFK", "empty", [] { return IdleFor(75); }},
        {"AFK", "full", [] { return IdleFor(100'000); }},   {"MainLevelPatrol", "tickets", [] { return IdleFor(0); }},
        {"MainLevelPatrol", "card", PatrolWithCard},        {"MainLevelReward", "haul", Haul}};
}

}   // namespace tools
