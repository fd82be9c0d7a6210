#pragma once

#include "data/record/DataBlock.h"
#include "framework/language/Language.h"

#include <vector>

namespace game {

// The player's settings on this device. The switches are 1 for on.
class SettingData : public DataBlock {
public:
    SettingData();
    Property<int> IsFirst{this, "IsFirst", 1};                                // until the city was entered once
    Property<int> LangueType{this, "LangueType", int(GetSystemLanguage())};   // a LanguageEnum
    Property<int> Bgm{this, "Bgm", 1};
    Property<int> Eft{this, "Eft", 1};
    // When the player shared the game today, as in DateList.h; empty: not yet. And whether the reward was taken.
    Property<std::vector<int>> FirstShareFacebookData{this, "FirstShareFacebookData"};
    Property<std::vector<int>> FirstShareDiscardData{this, "FirstShareDiscardData"};
    Property<bool> IsGetShareFacebookReward{this, "IsGetShareFacebookReward"};
    Property<bool> IsGetShareDiscardReward{this, "IsGetShareDiscardReward"};
};

}   // namespace game
