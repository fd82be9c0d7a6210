#pragma once

#include "engine/math/Vector.h"

// The battle's fixed numbers. Those that are balanced from time to time are in content/tables/Global.csv.
namespace game::battle::XGameConfig {

namespace Player {
inline constexpr engine::Vector3 BornPos = {0, 0, 0};
inline constexpr int ADAddReward[] = {100001, 100};   // the settlement's advert bonus: item id, percent
inline constexpr int NeedNumToSynthesis = 2;
inline constexpr int OriginationHeroId = 500002;   // never merges
}   // namespace Player

namespace Wave {
inline constexpr int MaxMonsterCount = 30;   // skills summon no monsters beyond it
}

// Sizes are in world units, speeds in units a second, times in seconds.
namespace DropItem {
inline constexpr float IconSize = 0.7f;
inline constexpr int IconBoxDropId = 1000, IconBoxDropEffectId = 71;
inline constexpr engine::Vector2 IconSizeBox = {1.2f, 0.84f};
inline constexpr float ItemMoveSpeed = 10, ItemBackSpeed = 4, ItemBackTime = 0.1f, WaveEndMoveSpeed = 40;
inline constexpr float DropItemR = 0.4f, FinalBossDropItemR = 4;
}   // namespace DropItem

namespace Monster {
inline constexpr int MonsterConcealBuffID = 3001720;
inline constexpr int QualityEffectIds[] = {134, 135, 136, 137, 143};   // the born effect by quality
inline constexpr int TopQuality = 4;                                   // of bosses and summoned captains
}   // namespace Monster

namespace CombatCamera {
inline constexpr float OrthographicSize = 12;
}

namespace Combat {
inline constexpr int NeedTicket = 5;
inline constexpr engine::Vector3 CaptainBornOffsetPos = {0, -0.6f, 0};   // from the side's treasure
}   // namespace Combat

// The first argument of BattleEmoji::EmojiEvent, with the ints that follow it.
namespace EmojiEvent {
inline constexpr int RoundSettlement = 1;   // player hurt, opponent hurt: -1 for yes, 0 for no
inline constexpr int FirstCombine = 2;      // camp, new star level
inline constexpr int HpValue = 3;           // the player's hit points, the opponent's
inline constexpr int HpDif = 4;             // the player's hit points less the opponent's
inline constexpr int RoundClear = 5;        // the camp that cleared the wave
inline constexpr int PlayerEmoji = 6;
inline constexpr int MonsterEnter = 7;   // the camp that is hit
inline constexpr int UpCaptainLevel = 8;
}   // namespace EmojiEvent

}   // namespace game::battle::XGameConfig
