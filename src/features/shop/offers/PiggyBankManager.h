#pragma once

#include "engine/core/task/Life.h"
#include "framework/manager/BaseManager.h"

namespace game {

enum class PiggyBankState { Never, Expired, Ing };

// A bank that fills with diamonds for some hours, and can be bought once it is full. Nothing in the game starts or
// fills one.
class PiggyBankManager final : public BaseManager<PiggyBankManager> {
public:
    static constexpr int Full = 100;

    struct Status {
        PiggyBankState State = PiggyBankState::Never;
        bool TodayExist = false;   // a bank ran or was bought since midnight UTC
        int RemainSeconds = 0;
    };

    void Init() override;

    Status CheckCurActivityState() const;
    bool CheckActivityCanStart() const;
    int CheckNextActivityCId() const;

    void StartActivity();
    void AddActivitySchedul(int percent);
    void BuyActivity();

private:
    void OnCheckActivity();

    engine::Life _life;
};

}   // namespace game
