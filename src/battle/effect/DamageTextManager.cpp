/*
 * Collects text requests in a queue and shows them once a frame. The ShowDmgText and ShowText
 * overloads only add to the queue; Tick passes its first entries to Show and then empties it. Show
 * drops repeated words, has TakePlace find a spot clear of recent texts, and hands the result to
 * TipsDocker or DamageScript. Both of these sit on a root object made by EnterBattle, and until it
 * exists requests are discarded at each Tick.
 */
#include "battle/effect/DamageTextManager.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/effect/DamageScript.h"
#include "battle/effect/EffectTarget.h"
#include "battle/effect/TipsDocker.h"
#include "engine/core/Clock.h"
#include "engine/scene/Scene.h"
#include "framework/extension/SceneObject_Extension.h"
#include "ui_common/tools/CommonTools.h"

namespace game::battle {
namespace {

constexpr size_t maxShownPerFrame = 12;
constexpr float opponentHalfScale = 0.7f;   // texts beyond the channel are smaller
constexpr float healScale = 0.65f;          // a heal matters less than the hits around it
// The room that a fresh text keeps for itself, and where the next one goes if that is taken, in rooms.
constexpr engine::Vector2 numberRoom{0.7f, 0.4f}, wordRoom{1.1f, 0.35f};
// The order is the order of preference, starting with the wished place itself. The first three
// entries keep the full size, so moving an entry across that border also changes its scale.
constexpr engine::Vector2 aside[] = {{0, 0},  {0, 1},  {1, 0},   {-1, 0}, {1, 1},   {-1, 1}, {0, 2},  {1, 2}, {-1, 2},
                                     {0, -1}, {1, -1}, {-1, -1}, {2, 0},  {-2, 0},  {2, 1},  {-2, 1}, {0, 3}, {1, 3},
                                     {-1, 3}, {2, 2},  {-2, 2},  {2, -1}, {-2, -1}, {2, 3},  {-2, 3}};
constexpr size_t fullSizePlaces = 3;   // beyond them a text is smaller, so that a crowd stays readable
constexpr float crowdScale = 0.6f;
constexpr double freshSeconds = 0.4;
constexpr double freshWordSeconds = 1;   // a word such as "Blocked" says nothing new a second time

bool IsWord(DamageTxtType type) {
    return type == DamageTxtType::Miss || type == DamageTxtType::ShieldHP || type == DamageTxtType::Seckill;
}

}   // namespace

DamageTextManager::DamageTextManager() : SharedManager(XManagerPriority::DamageTextManager, "DamageTextManager") {}

void DamageTextManager::EnterBattle() {
    // The root and its loaded styles are kept between battles, so a later battle does not make
    // them again.
    if (_tipsDocker) return;
    const auto* asset = AssetCacheManager::Ins()->GetAssets<engine::Template>("XGame/Prefabs/Damage/DamageRoot");
    engine::Node* root = Instantiate(asset, engine::Scene::Find("XRoot"));
    if (!root) return;
    _tipsDocker = root->GetOrAdd<TipsDocker>();
    _damageNum = root->GetOrAdd<DamageScript>();
    _damageNum->Preload();
    // At 60 frames a second 0.4 seconds are 24 frames, so 12 texts a frame stay within the 300
    // reserved here. More would still fit, at the cost of a reallocation.
    _fresh.reserve(maxShownPerFrame * 25);   // as many as stay fresh together
    _freshWords.reserve(100);
}

void DamageTextManager::ExitBattle() { _damageTxts.clear(); }

void DamageTextManager::Tick() {
    if (_tipsDocker && _damageNum)
        for (size_t i = 0; i < std::min(_damageTxts.size(), maxShownPerFrame); ++i) Show(_damageTxts[i]);
    // Emptied even if nothing could be shown. Texts past the limit are not carried over, so a
    // number does not turn up frames after its hit.
    _damageTxts.clear();
}

void DamageTextManager::ShowDmgText(const EffectTarget& entity, std::string showText, DamageTxtType type) {
    if (showText.empty() || _damageTxts.size() >= ID_MAX_COUNT) return;
    // Added here so that the number overload, which ends in this one, gets the signs as well: a
    // heal of 50 reads "+50", a critical rate of 5 reads "5%".
    if (type == DamageTxtType::Hemophagia) showText.insert(0, 1, '+');
    if (type == DamageTxtType::CritRate || type == DamageTxtType::AtkSpeed) showText += '%';
    const bool isPlayer = entity.TargetRole() == EffectTarget::Role::Hero && entity.IsOnPlayerSide();
    // The position is taken now, so the text appears where the entity was when it was hit, even if
    // it moves before Tick.
    _damageTxts.push_back({entity.TargetHitPoint().Plane(), std::move(showText), isPlayer, type, &entity});
}

void DamageTextManager::ShowDmgText(const EffectTarget& entity, int64_t num, DamageTxtType type) {
    ShowDmgText(entity, CommonTools::FormatNum(std::abs(num)), type);
}

void DamageTextManager::ShowText(engine::Vector3 worldPos, std::string text, DamageTxtType type) {
    // No entity is known here, so the target is null. The same word asked for twice within a
    // second therefore counts as repeated, even at two different positions. The text also gets no
    // '+' or '%'.
    _damageTxts.push_back({worldPos.Plane(), std::move(text), true, type, nullptr});
}

void DamageTextManager::ShowText(engine::Vector3 worldPos, int64_t num, DamageTxtType type) {
    ShowText(worldPos, std::to_string(num), type);
}

void DamageTextManager::Show(const DamageTxtInfo& info) {
    // Checked before TakePlace, so that a dropped word does not reserve room.
    if (IsWord(info.Type) && IsRepeated(info)) return;
    const float scale = info.WorldPos.y > 0 ? opponentHalfScale : 1;
    // Every type but plain numbers and heals stays as near to its position as it can, and
    // DamageScript draws it. The other two are scattered first and go through TipsDocker.
    if (info.Type != DamageTxtType::Normal && info.Type != DamageTxtType::Hemophagia) {
        const FreshText& text = TakePlace(info.WorldPos, IsWord(info.Type) ? wordRoom : numberRoom, scale);
        _damageNum->SpawnPopup(text.Place.WithZ(), info.ShowText, info.IsPlayer, info.Type, text.Scale);
        return;
    }
    const float dx = _random.Range(-0.5f, 0.5f);
    const float dy = _random.Range(0.5f, 1.f);
    // A heal beyond the channel gets both reductions: 0.7 * 0.65 = 0.455.
    const float ownScale = info.Type == DamageTxtType::Hemophagia ? scale * healScale : scale;
    const FreshText& text = TakePlace(info.WorldPos + engine::Vector2{dx, dy}, numberRoom, ownScale);
    _tipsDocker->ShowTips(text.Place.WithZ(), info.ShowText, info.IsPlayer, info.Type, text.Scale);
}

// Whether the same word has only just appeared at the same monster.
bool DamageTextManager::IsRepeated(const DamageTxtInfo& info) {
    const double now = engine::Clock::Time();
    std::erase_if(_freshWords, [&](const FreshWord& word) { return word.Until <= now; });
    const auto isSame = [&](const FreshWord& word) { return word.Target == info.Target && word.Word == info.ShowText; };
    // A repeat does not extend the time of the first one, so a word that keeps coming is shown
    // again after a second.
    if (std::ranges::any_of(_freshWords, isSame)) return true;
    _freshWords.push_back({info.Target, info.ShowText, now + freshWordSeconds});
    return false;
}

// Takes the first place that is free, or the wish itself if there is none.
const DamageTextManager::FreshText& DamageTextManager::TakePlace(engine::Vector2 wish, engine::Vector2 room,
                                                                 float scale) {
    const double now = engine::Clock::Time();
    std::erase_if(_fresh, [&](const FreshText& text) { return text.Until <= now; });
    const auto isFree = [&](engine::Vector2 place, engine::Vector2 size) {
        return std::ranges::none_of(_fresh, [&](const FreshText& text) {
            // Places are centres, so two rooms overlap when they are closer than half their summed
            // sizes on both axes. Two full-size numbers collide if they are less than 0.7 apart in
            // x and less than 0.4 in y.
            const engine::Vector2 apart = text.Place - place, least = (text.Room + size) / 2;
            return std::abs(apart.x) < least.x && std::abs(apart.y) < least.y;
        });
    };
    // The fallback for when every place is taken: the wish itself at crowd size, overlapping
    // whatever is there.
    FreshText text{wish, room * (scale * crowdScale), scale * crowdScale, now + freshSeconds};
    for (size_t i = 0; i < std::size(aside); ++i) {
        // The size shrinks the step as well as the text. For a number at scale 1 the second place
        // is 0.4 away in y, while the fourth is 0.7 * 0.6 = 0.42 away in x.
        const float size = i < fullSizePlaces ? scale : scale * crowdScale;
        const engine::Vector2 place = wish + engine::Vector2{aside[i].x * room.x, aside[i].y * room.y} * size;
        if (!isFree(place, room * size)) continue;
        text = {place, room * size, size, text.Until};
        break;
    }
    // The reference points into the vector and holds until the next call, which may erase or move
    // entries. Show uses it up at once.
    return _fresh.emplace_back(text);
}

}   // namespace game::battle
