#pragma once

#include "data/player/PlayerAvatars.h"
#include "data/player/PlayerCounters.h"
#include "data/player/PlayerOffers.h"
#include "engine/core/Task.h"
#include "framework/manager/BaseManager.h"

#include <cstdint>
#include <string>

namespace game {

class IntradayData;
class PlayerDB;

// The rules on the player record that many features share. Those on counters, avatars and long offers stand in the
// classes that it is made of.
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

    // The moment of the first start, in seconds since 1970. It is fixed when it is first asked for.
    int64_t GetRegistTimestamp();

    int GetLv() const;
    int GetEXP() const;
    int GetHeroLvSum() const;   // of those in the line-up
    std::string GetPlayerName();
    bool CheckGuideComplete(int guideId) const;
    bool CheckCodeBtnClick() const;

    // Rewards for reading what is new in a version, once for each. Nothing is new in the one that a player began with.
    bool CanReceiveAnnouncementReward();
    bool CanReceiveVersionPreviewReward() const;

    // Another account plays from now on: ends the game. What is stored here of this one is deleted once the server has
    // all of it; without the server it stays, and is sent when this account plays here again.
    engine::Task<> ChangeAccount();
};

}   // namespace game
