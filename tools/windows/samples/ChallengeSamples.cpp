#include "data/blocks/DailyChallengeData.h"
#include "data/blocks/PastWarsData.h"
#include "data/save/LocalDataManager.h"
#include "features/level/challenge/ChallengeTagWindow.h"
#include "features/level/challenge/DailyChallengeWindow.h"
#include "features/level/challenge/PastWarsWindow.h"
#include "framework/ui/UIManager.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

Args Day(int score, int attempts) {
    DailyChallengeData& today = GetData<DailyChallengeData>();
    today.Score = score;
    today.ChallengeTimes = attempts;
    today.BoxRewardList = std::vector<int>{score > 0, 0, 0};
    return {};
}

Args Wars() {
    PastWarsData& wars = GetData<PastWarsData>();
    wars.WarsData.Edit().Set(1, 2);
    wars.ReceiveReward(1, 0);
    return {true};
}

DailyChallengePresenter& Daily() { return *GetWindow<DailyChallengePresenter>(); }

// No player can unlock the two modes.
void ShowUnlocked() {
    GetWindow<ChallengeTagPresenter>()->View().SetStates(BtnState::ShowRedPonit, BtnState::HideRedPoint);
}

}   // namespace

std::vector<WindowSample> ChallengeSamples() {
    const auto fresh = [] { return Day(0, 2); };
    return {{"ChallengeTag", "open", {}, false, ShowUnlocked},
            {"ChallengeTag", "locked", {}},
            {"DailyChallenge", "scored", [] { return Day(8, 1); }},
            {"DailyChallenge", "preview", fresh, false, [] { Daily().BoxClick(2); }},
            {"DailyChallenge", "buy", [] { return Day(0, 0); }, false, [] { Daily().ChallengeClick(); }},
            {"DailyChallenge", "confirm", fresh, false, [] { Daily().View().ShowConfirm(); }},
            {"PastWars", "list", Wars},
            {"PastWars", "stage", Wars, false, [] { GetWindow<PastWarsPresenter>()->OnStageClick(1, 2); }},
            {"ChapterInterlude", "prologue", {}},
            {"XWaveSettlement", "won",
             [] {
                 return Args{true, 3, 2};
             },
             true},
            {"XWaveSettlement", "lost",
             [] {
                 return Args{false, 3, 1};
             },
             true}};
}

}   // namespace tools
