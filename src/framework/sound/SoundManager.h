#pragma once

#include "engine/core/Callback.h"
#include "engine/core/collection/OrderedMap.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "engine/core/value/Enum.h"
#include "framework/manager/BaseManager.h"

#include <string>
#include <string_view>

namespace game {

struct SoundTableCfg;

// The sounds that features play; each has a row in content/tables/SoundTable.csv.
ENUM(SoundNameDefine, Loading = 1, BackgroundMusic, BattleBackgroundMusic, ResourcesForSale, OrderCompleted,
     ClickTheButton, BattleVictory, BattleLost, ClickOnOpenSpace, LevelUp, HeroHit, HeroCure, BossWarning, Bosswave,
     BossBrith, ExpAdd, CityLevelUp, EquipUpgrade, ShopBuy, StorySound, RewardItem, BattleBagGroundMusic,
     BattleStartDrag, BattleEndDrag, BattleMix, GetCoins, TurnAnim, TurnSelect, BattleSummon, BattleSynthesis, OpenBox,
     WaveStart, MatchingMusic)

// Plays music and effects by name. There is one music and one effect at a time: a new one cuts the last. An effect that
// is repeated sooner than the sound table allows is skipped. Skill sounds play independently.
class SoundManager final : public BaseManager<SoundManager> {
public:
    SoundManager();
    ~SoundManager() override;

    void PlayBgm(SoundNameDefine name, bool loop);
    void StopBgm();

    void PlayEft(SoundNameDefine id) { Play(engine::NameOf(id)); }
    void Play(std::string_view soundName);
    void StopEft();

    void PlaySkill(std::string_view soundName);
    void PreLoadCombatSound();   // the sounds of all skills

    // The player's setting. Music that is switched off continues muted.
    void SetActive(bool isMusicOn, bool areEffectsOn);

    void Init() override;

    // Nothing in the game calls these yet.
    void PlayBgm(SoundNameDefine name, engine::Callback<void()> callback);   // plays it once, then calls back
    void PauseBgm();
    void UnPauseBgm();
    void PlayEftDely(SoundNameDefine name, int delyMs);   // in game time

private:
    static const SoundTableCfg* FindRow(std::string_view soundName);   // a missing one is logged
    engine::Task<> CallAfter(double seconds, engine::Callback<void()> callback);
    engine::Task<> PlayLater(SoundNameDefine name, int delayMs);

    engine::OrderedMap<std::string, double> _soundCDDic;   // when each effect last began, in unscaled time
    bool _areEffectsOn = true;
    engine::Life _life;
};

}   // namespace game
