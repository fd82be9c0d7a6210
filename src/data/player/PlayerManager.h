#pragma once

#include "data/player/PlayerAvatars.h"
#include "data/player/PlayerCounters.h"
#include "data/player/PlayerOffers.h"
#include "engine/core/task/Task.h"
#include "framework/manager/BaseManager.h"

#include <cstdint>
#include <string>

namespace game {

class IntradayData;
class PlayerDB;

// The rules on the player record that many features share. Those on counters, avatars and long offers are in its base
// classes.
class PlayerManager final : public BaseManager<PlayerManager>,
                            public PlayerCounters,
                            public PlayerAvatars,
                            public PlayerOffers {
public:
    PlayerManager();
    ~PlayerManager() override;

    void Init() override;
    void EnterScene(BaseScene* scene) override;

    PlayerDB& PlayerData() const;
    game::IntradayData& IntradayData() const;

    // The player's part of a new day, a step of the clock's daily change.
    void DailyChange();
    void ResetPlayerDataDaily();

    // The time of the first start, in seconds since 1970. It is set when first read.
    int64_t GetRegistTimestamp();

    int GetLv() const;
    int GetHeroLvSum() const;   // of those in the line-up
    std::string GetPlayerName();
    bool CheckGuideComplete(int guideId) const;
    bool CheckCodeBtnClick() const;

    // Rewards for reading what is new in a version, once for each. Nothing is new in the one that a player began with.
    bool CanReceiveAnnouncementReward();
    bool CanReceiveVersionPreviewReward() const;

    // Switches to another account and ends the game. This account's local data is deleted once the server has all of
    // it; if the server can't be reached, it is kept and sent when the account next plays here.
    engine::Task<> ChangeAccount();

    // Nothing in the game calls these yet.
    int GetEXP() const;
};

}   // namespace game
