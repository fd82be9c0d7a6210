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

constexpr size_t MaxShownPerFrame = 12;
constexpr float OpponentHalfScale = 0.7f;   // texts beyond the channel are smaller
constexpr float HealScale = 0.65f;          // a heal matters less than the hits around it
// The room that a fresh text keeps for itself. A word such as "Blocked" says nothing new a second time.
constexpr engine::Vector2 NumberRoom{0.7f, 0.4f}, WordRoom{1.5f, 1.5f};
constexpr double FreshSeconds = 0.4, FreshWordSeconds = 1;

}   // namespace

DamageTextManager::DamageTextManager() : SharedManager(XManagerPriority::DamageTextManager, "DamageTextManager") {}

void DamageTextManager::EnterBattle() {
    if (_tipsDocker) return;
    const auto* asset = AssetCacheManager::Ins()->GetAssets<engine::Template>("XGame/Prefabs/Damage/DamageRoot");
    engine::Node* root = Instantiate(asset, engine::Scene::Find("XRoot"));
    if (!root) return;
    _tipsDocker = root->GetOrAdd<TipsDocker>();
    _damageNum = root->GetOrAdd<DamageScript>();
    _damageNum->Preload();
}

void DamageTextManager::ExitBattle() { _damageTxts.clear(); }

void DamageTextManager::Tick() {
    if (_tipsDocker && _damageNum)
        for (size_t i = 0; i < std::min(_damageTxts.size(), MaxShownPerFrame); ++i) Show(_damageTxts[i]);
    _damageTxts.clear();
}

void DamageTextManager::ShowDmgText(const EffectTarget& entity, std::string showText, DamageTxtType type) {
    if (showText.empty() || _damageTxts.size() >= ID_MAX_COUNT) return;
    if (type == DamageTxtType::Hemophagia) showText.insert(0, 1, '+');
    if (type == DamageTxtType::CritRate || type == DamageTxtType::AtkSpeed) showText += '%';
    const bool isPlayer = entity.TargetRole() == EffectTarget::Role::Hero && entity.IsOnPlayerSide();
    _damageTxts.push_back({entity.TargetHitPoint().Plane(), std::move(showText), isPlayer, type});
}

void DamageTextManager::ShowDmgText(const EffectTarget& entity, int64_t num, DamageTxtType type) {
    ShowDmgText(entity, CommonTools::FormatNum(std::abs(num)), type);
}

void DamageTextManager::ShowText(engine::Vector3 worldPos, std::string text, DamageTxtType type) {
    _damageTxts.push_back({worldPos.Plane(), std::move(text), true, type});
}

void DamageTextManager::ShowText(engine::Vector3 worldPos, int64_t num, DamageTxtType type) {
    ShowText(worldPos, std::to_string(num), type);
}

void DamageTextManager::Show(const DamageTxtInfo& info) {
    const float scale = info.WorldPos.y > 0 ? OpponentHalfScale : 1;
    if (info.Type != DamageTxtType::Normal && info.Type != DamageTxtType::Hemophagia) {
        if (TakePlace(info.WorldPos, info.Type, scale))
            _damageNum->SpawnPopup(info.WorldPos.WithZ(), info.ShowText, info.IsPlayer, info.Type, scale);
        return;
    }
    const float dx = _random.Range(-0.5f, 0.5f);
    const float dy = _random.Range(0.5f, 1.f);
    const engine::Vector2 place = info.WorldPos + engine::Vector2{dx, dy};
    const float textScale = info.Type == DamageTxtType::Hemophagia ? scale * HealScale : scale;
    if (TakePlace(place, info.Type, scale))
        _tipsDocker->ShowTips(place.WithZ(), info.ShowText, info.IsPlayer, info.Type, textScale);
}

// Only texts of one type compete, so a plain number never hides a critical hit or a heal.
bool DamageTextManager::TakePlace(engine::Vector2 place, DamageTxtType type, float scale) {
    const double now = engine::Clock::Time();
    std::erase_if(_fresh, [&](const FreshText& text) { return text.Until <= now; });
    const bool isWord = type == DamageTxtType::Miss || type == DamageTxtType::ShieldHP;
    const engine::Vector2 room = (isWord ? WordRoom : NumberRoom) * scale;
    const auto isInTheWay = [&](const FreshText& text) {
        return text.Type == type && std::abs(text.Place.x - place.x) < room.x &&
               std::abs(text.Place.y - place.y) < room.y;
    };
    if (std::ranges::any_of(_fresh, isInTheWay)) return false;
    _fresh.push_back({place, type, now + (isWord ? FreshWordSeconds : FreshSeconds)});
    return true;
}

}   // namespace game::battle
