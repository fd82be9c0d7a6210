#pragma once

namespace game {

// Windows of a higher layer cover those of a lower one; within a layer the newest is on top.
enum class UILayer {
    BaseWin = 0,   // whole screens of the city
    MainTagWin = 50,
    FuncPushMask = 51,
    ActiveSum = 100,
    Active = 150,
    ActiveTag = 200,
    PopWin = 300,   // most windows
    TagWin = 301,
    GuideWin = 400,
    TopWin = 500,
    RewardWin = 600,
    SeniorRewardWin = 650,
    GuideBg = 700,
    LoadingWin = 800,
    GMWin = 900
};

// How long a closed window is cached.
enum class CacheTime {
    Once,   // destroyed within a second
    Max     // kept for the next opening, until the scene changes
};

}   // namespace game
