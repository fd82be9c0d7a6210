#pragma once

#include <string_view>

// The keys of engine::DevicePreferences(), the small values that all users of the device share. Numbers are 0 and
// strings are empty until they are set, unless noted otherwise.
namespace game::PlayerPrefsDefine {

// The user on a developer's device: "abc" and "lcs956" by default.
inline constexpr std::string_view GAME_SETTING_USERID = "GAME_SETTING_USERID";
inline constexpr std::string_view GAME_SETTING_DEVID = "GAME_SETTING_DEVID";

// Replaces the account and device ids on the test server.
inline constexpr std::string_view GM_TEST_USERID = "GM_TEST_USERID";
inline constexpr std::string_view GM_TEST_DEVID = "GM_TEST_DEVID";

// "true": the next start loads the player's data from the server.
inline constexpr std::string_view GAME_SETTING_LOAD_SERVER = "GAME_SETTING_LOAD_SERVER";

// The table pack that was applied, and the version of the game that it belongs to.
inline constexpr std::string_view HOTFIX_VERSION_CODE = "HOTFIX_VERSION_CODE";
inline constexpr std::string_view HOTFIX_VERSION_FLAG = "HOTFIX_VERSION_FLAG";

inline constexpr std::string_view IsLocalTime = "IsLocalTime";     // 1: the device's clock counts, not the server's
inline constexpr std::string_view OffLineTime = "OffLineTime";     // when the game last lost the focus
inline constexpr std::string_view TotalOffTime = "TotalOffTime";   // seconds that battles were left alone

// For analytics: seconds in the game, whether the first login was reported, seconds in the city, battles.
inline constexpr std::string_view OnlineTime = "online_time";
inline constexpr std::string_view Register = "register";
inline constexpr std::string_view SimSceneTime = "sim_scene_time";
inline constexpr std::string_view FightNum = "fight_num";

// 1: skips the pop-ups when the game opens, and the animation of the treasure hunt.
inline constexpr std::string_view SkipFuncPush = "SkipFuncPush";
inline constexpr std::string_view SKIP_FINDTREASURE_ANIM = "SKIP_FINDTREASURE_ANIM";

// 1 once this device has reported it to the social network.
inline constexpr std::string_view LevelAchieved = "fb_mobile_level_achieved";
inline constexpr std::string_view CompleteRegistration = "fb_mobile_complete_registration";
inline constexpr std::string_view TutorialCompletion = "fb_mobile_tutorial_completion";
inline constexpr std::string_view SpentCredits = "fb_mobile_spent_credits";
inline constexpr std::string_view AdImpression = "AdImpression";

}   // namespace game::PlayerPrefsDefine
