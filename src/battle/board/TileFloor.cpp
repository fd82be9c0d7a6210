/*
 * Lets monsters change a path tile and gives the tile's buffs to monsters of the opposing camp
 * that enter it. On entry, a monster's ChangeFloor skills first lay their buffs on the tile, and
 * then the tile's list is offered to that monster. A buff leaves a monster on exit, or when the
 * tile drops it through RoundReset or a removal call. The list holds at most one buff for each
 * EffectGroup. Laying a buff also turns on the arrows that OnFrame animates, and InitShow must
 * have supplied the display for them to be seen.
 */
#include "battle/board/TileFloor.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MonoComponent.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "data/hero/HeroTool.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Recycling.h"
#include "engine/math/Numbers.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillCfg.h"
#include "tables/XMonsterCfg.h"

#include <algorithm>
#include <cmath>

namespace game::battle {

namespace {

constexpr int ARROW_BLINK_PERIOD = 3;       // every third tile blinks at the same time
constexpr float ARROW_BLINK_DURATION = 2;   // seconds for each of these phases
constexpr float ARROW_BLINK_TIME = 1.5f;    // the length of one arrow's fade

// How the arrows and the piece of path are turned, in degrees, and whether the arrows are mirrored.
struct Pose {
    float Arrows = 0, Path = 0;
    bool IsMirrored = false;
};

// Angles are relative to the pictures as drawn, where Down needs no turn. Left and Right share the
// path angle 90 and differ by half a turn of the arrows.
Pose PoseOf(TileFloorDirectionType direction) {
    using enum TileFloorDirectionType;
    switch (direction) {
        case Up:
            return {180, 0};
        case Down:
            return {0, 0};
        case Left:
            return {270, 90};
        case Right:
            return {90, 90};
        case UpLeft:
            return {270, 0, true};
        case UpRight:
            return {90, 90};
        case DownLeft:
            return {270, 270};
        case DownRight:
            return {90, 180, true};
        case RightUp:
            return {180, 270, true};
        case RightDown:
            return {0, 0};
        case LeftUp:
            return {180, 180};
        case LeftDown:
            return {0, 90, true};
    }
    return {};
}

MonsterEntity* MonsterOf(const engine::Collider& collider) {
    return AsMonster(MonoComponent::EntityOf(collider.Object()));
}

// Without a battle the turn counts as 0.
int CurrentTurn() { return CurrentBattle() ? CurrentBattle()->GetCurrTurnNum() : 0; }

bool CheckTileFloorBuff(const TileFloorBuff& buff, const MonsterEntity& monster) {
    // A TargetRace of 0 accepts monsters of any race. Otherwise the race comes from the hero row
    // behind the monster, and a monster without such a row is refused.
    if (buff.TargetRace != 0) {
        const HeroCfg* hero = HeroTool::GetHeroCfgByMonsterCfg(*monster.Config);
        if (!hero || hero->HeroRace != buff.TargetRace) return false;
    }
    const TileFloorBuffEntry* held = monster.TileFloorBuffs.Find(buff.EffectGroup);
    return !held || held->Level >= buff.EffectLevel;
}

}   // namespace

void TileFloor::OnCreated() {
    Object().SetLayer(engine::Scene::LayerIndex("EnvBullet"));
    Object().SetTag("Trip");
    Object().SetPosition(Object().Position() - engine::Vector3{0, 0.25f, 0});
}

// Consecutive tiles light up in turn, and each arrow of a tile a little after the one before.
void TileFloor::OnFrame() {
    if (!_isSpeedUp) return;
    // The full cycle lasts 3 * 2 = 6 seconds. A tile with PathOrder 4 has phase 4 % 3 = 1 and is
    // lit from second 2 to second 4.
    const float time = float(std::fmod(engine::Clock::Time(), ARROW_BLINK_PERIOD * ARROW_BLINK_DURATION));
    const float phaseStart = ARROW_BLINK_DURATION * float(PathOrder % ARROW_BLINK_PERIOD);
    const bool isInPhase = time > phaseStart && time <= phaseStart + ARROW_BLINK_DURATION;
    // The delays of a tile's arrows spread over 0.5 in total: five arrows are 0.125 apart. The
    // lower bound of 1 prevents a division by zero for a single arrow.
    const float stagger = 0.5f / std::max(float(_arrows.size()) - 1, 1.f), fadeIn = ARROW_BLINK_TIME / 2;
    for (size_t index = 0; index < _arrows.size(); ++index) {
        // The age runs at half speed, so the rise to fadeIn, 0.75, takes 1.5 seconds. With five
        // arrows, one second into the phase, the arrow at index 2 has age 0.5 - 0.25 = 0.25 and
        // alpha 0.33. An arrow is invisible before its turn and again once its rise is over.
        const float age = std::fmod(time, ARROW_BLINK_DURATION) * 0.5f - stagger * float(index);
        _arrows[index]->Object().SetShown(isInPhase);
        _arrows[index]->Alpha = age >= 0 && age < fadeIn ? age / fadeIn : 0;
    }
}

void TileFloor::OnTriggerEnter(engine::Collider& other) {
    MonsterEntity* monster = MonsterOf(other);
    // Monsters of the tile's own camp neither change it nor get its buffs.
    if (!monster || monster->Camp == Camp) return;
    // This comes before the copy below, so a monster is also offered the buff that it has just
    // laid.
    for (const auto& skill : SkillComponent::Of(*monster).PassiveSkills())
        if (skill->Kind() == ESkillType::ChangeFloor) AddTileFloorBuff(skill->Config(), *monster);
    // The loop runs over a copy, so it stays valid even if applying a buff changes the tile's
    // list.
    const engine::RecycledVector<TileFloorBuff> buffs(_tileFloorBuffs.begin(), _tileFloorBuffs.end());
    for (const TileFloorBuff& buff : buffs) CastTileFloorBuff(buff, *monster);
}

void TileFloor::OnTriggerExit(engine::Collider& other) {
    if (_tileFloorBuffs.empty()) return;
    MonsterEntity* monster = MonsterOf(other);
    if (!monster) return;
    // No camp check is needed, because RemoveMonsterBuff touches only entries that carry this
    // tile's name.
    for (size_t index = 0; index < _tileFloorBuffs.size(); ++index)
        RemoveMonsterBuff(*monster, _tileFloorBuffs[index].EffectGroup);
}

void TileFloor::InitShow(engine::Node& display) {
    _tileFloorShow = &display;
    // SpeedUpShow makes the same choice by IsCorner, so the direction must be set before this call
    // and not switch between straight and corner afterwards.
    _arrows = display.Child(IsCorner() ? "arrow_corner" : "arrow_straight")->AllBelow<engine::SpriteRenderer>(true);
    // OnFrame lights index 0 first, so the last arrow found in the display leads.
    std::ranges::reverse(_arrows);
}

void TileFloor::RoundReset() {
    // RemoveTileFloorBuff erases from the member list, so the loop needs its own copy.
    const std::vector<TileFloorBuff> buffs = _tileFloorBuffs;
    // The turn of laying counts as the first. A buff laid in turn 3 for 2 rounds goes at the reset
    // in turn 4, as 4 - 3 >= 2 - 1. A duration of 1 ends at the next reset, even within the same
    // turn.
    for (auto buff = buffs.rbegin(); buff != buffs.rend(); ++buff)
        if (CurrentTurn() - buff->StartRound >= buff->DurationRound - 1) RemoveTileFloorBuff(buff->EffectGroup);
}

void TileFloor::AddTileFloorBuff(const SkillCfg& skill, MonsterEntity& monster) {
    const HeroFightCfg* fight = HeroTool::GetHeroFightCfgByMonsterCfg(*monster.Config);
    if (!fight)
        return engine::Log(engine::LogLevel::Error,
                           "找不到heroFight配置，无法获取品质计算优先级 monsterID:", monster.ID);
    const auto star = std::ranges::find(fight->SummonMonsterId, monster.Config->ID);
    // The level is the monster's place in SummonMonsterId, counted from 1: the third entry gives
    // 3. A monster that isn't listed gets 0.
    const int level = star == fight->SummonMonsterId.end() ? 0 : 1 + int(star - fight->SummonMonsterId.begin());

    const auto laid = std::ranges::find(_tileFloorBuffs, fight->ID, &TileFloorBuff::EffectGroup);
    // An equal or higher level of the same group stays as it is, and its StartRound is not
    // renewed.
    if (laid != _tileFloorBuffs.end() && laid->EffectLevel >= level) return;
    // The weaker buff is also taken from monsters that hold it from this tile, before the new one
    // is added.
    RemoveTileFloorBuff(fight->ID);
    // TypeParams holds the duration, the buff id and the race, in this order.
    _tileFloorBuffs.push_back({.BuffID = engine::ToInt(skill.TypeParams[1]),
                               .TargetRace = engine::ToInt(skill.TypeParams[2]),
                               .StartRound = CurrentTurn(),
                               .DurationRound = engine::ToInt(skill.TypeParams[0]),
                               .EffectGroup = fight->ID,
                               .EffectLevel = level});
    SpeedUpShow();
}

void TileFloor::RemoveTileFloorBuff(int effectGroup) {
    // If the tile has no such buff, the display and the monsters are left alone.
    if (!std::erase_if(_tileFloorBuffs, [&](const TileFloorBuff& buff) { return buff.EffectGroup == effectGroup; }))
        return;
    SpeedUpHide();
    if (!BattleContext::Current()) return;
    // These are the monsters that OnTriggerEnter accepts. Those that hold the group from another
    // tile keep it.
    for (MonsterEntity* monster : BattleContext::Current()->Entities().GetMonstersByCamp(OtherCamp(Camp)))
        RemoveMonsterBuff(*monster, effectGroup);
}

void TileFloor::SpeedUpShow() {
    // This hides the parts of an earlier pose and clears the flag, so it must come before the flag
    // is set.
    SpeedUpHide();
    _isSpeedUp = true;
    if (!_tileFloorShow) return;
    const Pose pose = PoseOf(DirectionType);
    engine::Node& arrows = *_tileFloorShow->Child(IsCorner() ? "arrow_corner" : "arrow_straight");
    arrows.SetShown(true);
    arrows.SetLocalAngles({0, 0, pose.Arrows});
    // A negative x scale mirrors the arrows for turns that rotation alone doesn't cover.
    arrows.SetLocalScale({pose.IsMirrored ? -1.f : 1.f, 1, 1});
    engine::Node& path = *_tileFloorShow->Child(IsCorner() ? "path_corner" : "path_straight");
    path.SetShown(true);
    path.SetLocalAngles({0, 0, pose.Path});
}

void TileFloor::SpeedUpHide() {
    _isSpeedUp = false;
    if (!_tileFloorShow) return;
    for (engine::Node& part : _tileFloorShow->Children()) part.SetShown(false);
}

void TileFloor::RemoveAllTileFloorBuff() {
    while (!_tileFloorBuffs.empty()) RemoveTileFloorBuff(_tileFloorBuffs.back().EffectGroup);
}

// The tile's name is stored with the buff and is how RemoveMonsterBuff later knows its origin, so
// tiles on one path need different names.
void TileFloor::CastTileFloorBuff(const TileFloorBuff& buff, MonsterEntity& monster) const {
    if (CheckTileFloorBuff(buff, monster))
        monster.UpdateTileFloorBuff(buff.EffectGroup, {buff.EffectLevel, Object().Name(), buff.BuffID});
}

// A monster that has got the buff again from the next tile keeps it.
void TileFloor::RemoveMonsterBuff(MonsterEntity& monster, int effectGroup) const {
    const TileFloorBuffEntry* held = monster.TileFloorBuffs.Find(effectGroup);
    if (held && held->FloorName == Object().Name()) monster.RemoveTileFloorBuff(effectGroup);
}

}   // namespace game::battle
