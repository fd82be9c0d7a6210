#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/compose/ComposeWindows.h"
#include "features/hero/detail/CaptainWindow.h"
#include "features/hero/screen/HeroV2Window.h"
#include "framework/ui/WindowKit.h"
#include "tables/HeroCfg.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/unlock/SystemUnlockManager.h"

namespace tools {

using namespace game;
using engine::Args;

namespace {

enum { Polly = 501001, Hoot = 504001, Monkey = 506001, Stripes = 508001, Puff = 521001, Pincer = 522001 };
enum { Kraken = 527001, Redbeard = 601001, Anne = 602001, Barnaby = 603001, Gold = 100001 };

HeroData& Own(int heroId, int level, int chips) {
    HeroData* hero = HeroSystemManager::Ins().FindHeroDataByCid(heroId);
    if (!hero) hero = &HeroSystemManager::Ins().CreateHero(heroId, true);
    hero->Lv = level;
    SimDataManager::Ins().ChangeResItemNum(hero->Config()->ChipToHero[0], chips, "");
    return *hero;
}

// A player of some days, with a leader, a free position, a hero to summon and one at his highest level.
Args Veteran() {
    GetData<PlayerDB>().CupNum = 400;
    GetData<PlayerDB>().MaxCupNum = 400;
    SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState();
    SimDataManager::Ins().ChangeResItemNum(Gold, 4200, "");
    SimDataManager::Ins().ChangeResItemNum(GetRow<HeroCfg>(Monkey).ChipToHero[0], 12, "");
    Own(Polly, 11, 60);
    Own(Hoot, 4, 3);
    Own(Puff, 30, 12);
    Own(Anne, 2, 1);
    Own(Redbeard, 8, 40).SetCaptainSkill(std::vector{2, 1, 0});
    HeroRoleManager::Ins().EquipHero(Own(Stripes, 12, 5).Uid, 0);
    HeroRoleManager::Ins().UnloadHero(Own(Pincer, 5, 20).Uid);
    return {};
}

auto Owned(int heroId) {
    return [heroId] {
        Veteran();
        return Args{EHeroInfoType::Uid, heroId, nullptr, HeroSystemManager::Ins().FindHeroDataByCid(heroId)->Uid};
    };
}

auto Preview(int heroId) {
    return [heroId] { return Args{EHeroInfoType::Cid, heroId}; };
}

auto Reset(int resetsBefore) {
    return [resetsBefore] {
        Veteran();
        const auto captain = HeroSystemManager::Ins().GetHero(Own(Redbeard, 8, 0).Uid);
        captain->SkillResetCount = resetsBefore;
        return Args{captain};
    };
}

Args PirateBonds() { return {EFilterType::Pirate}; }

Args ComposeResult() {
    return {HeroSystemManager::Ins().GetHero(Own(Polly, 1, 0).Uid), ComposeChange{52, 68}, ComposeChange{20, 30},
            ComposeChange{2, 3}, std::vector{Text("LEVEL_BONUS_ATTACK")}};
}

Args MixedHeroes() {
    Veteran();
    std::vector<std::string> uids;
    for (const auto& hero : HeroSystemManager::Ins().GetAllUnlockedHeros(EFilterType::Pirate))
        uids.push_back(hero->Uid);
    return {uids, "Hero"};
}

HeroV2Presenter& Screen() { return *GetWindow<HeroV2Presenter>(); }

void ShowCollection() { Screen().View().Part("tag2").FireClick(); }

void DeployHoot() {
    Screen().RefreshDeployMode(HeroTool::HeroData2HeroItemShow(*HeroSystemManager::Ins().FindHeroDataByCid(Hoot)));
}

void ShowSkills() { GetWindow<CaptainPresenter>()->View().Part("act_main/tab2").FireClick(); }

}   // namespace

std::vector<WindowSample> HeroSamples() {
    return {{"HeroV2", "crew", Veteran},
            {"HeroV2", "collection", Veteran, false, ShowCollection},
            {"HeroV2", "select", Veteran, false, [] { Screen().RefreshSelectMode(EFilterType::SeaMonster, -1); }},
            {"HeroV2", "card", Veteran, false, [] { Screen().RefreshSelectMode(EFilterType::Captain, 0); }},
            {"HeroV2", "deploy", Veteran, false, DeployHoot},
            {"HeroInfo", "pirate", Owned(Polly)},
            {"HeroInfo", "leader", Owned(Stripes)},
            {"HeroInfo", "preview", Preview(Kraken)},
            {"Captain", "owned", Owned(Redbeard)},
            {"Captain", "skills", Owned(Redbeard), false, ShowSkills},
            {"Captain", "preview", Preview(Barnaby)},
            {"HeroSkillReset", "free", Reset(0)},
            {"HeroSkillReset", "paid", Reset(3)},
            {"HeroRacialBond", "pirates", PirateBonds},
            {"HeroLeaderShow", "rules", [] { return Args{}; }},
            {"HeroAutoComposeAnim", "gather", [] { return Args{}; }},
            {"HeroComposeResult", "buff", ComposeResult},
            {"MixTip", "pirates", MixedHeroes}};
}

}   // namespace tools
