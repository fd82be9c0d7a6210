#pragma once

#include "engine/core/Callback.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

// A short text that floats over everything else.
struct Tip {
    std::string Content = {};
    std::string LanguageId = {};   // the language key of the content, if it has one
    float Time = 0;                // seconds; 0 is 2
    engine::Callback<void()> Callback = {};
    bool IsReward = false;
};

namespace SimTools {

void ShowStringTipHud(Tip tip);
void ShowStringTipHud(std::string_view key);                                    // of the language table
void ShowStringTipHud(std::string_view textKey, std::string_view languageId);   // shows one key, counts as the other

// Nothing in the game calls these yet.
void ShowRewardTips(std::vector<std::string> tips);   // one after the other

}   // namespace SimTools

}   // namespace game
