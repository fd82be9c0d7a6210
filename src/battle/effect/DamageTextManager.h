#pragma once

#include "battle/core/BaseManager.h"
#include "battle/effect/DamageTxtType.h"
#include "engine/core/Ref.h"
#include "engine/math/Random.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Node;
}

namespace game::battle {

class DamageScript;
class EffectTarget;
class TipsDocker;

// Queues the battle's floating texts, such as damage numbers, and shows at most 12 of them a frame. The rest of a burst
// is dropped. A text that would cover one that has only just appeared is placed aside.
class DamageTextManager final : public SharedManager<DamageTextManager> {
public:
    static constexpr size_t ID_MAX_COUNT = 30;   // queued requests

    DamageTextManager();
    void EnterBattle() override;
    void ExitBattle() override;
    void Tick() override;

    // Over the entity's hit point. A number is shown in its short form, without its sign.
    void ShowDmgText(const EffectTarget& entity, std::string showText, DamageTxtType type);
    void ShowDmgText(const EffectTarget& entity, int64_t num, DamageTxtType type);
    void ShowText(engine::Vector3 worldPos, std::string text, DamageTxtType type);
    void ShowText(engine::Vector3 worldPos, int64_t num, DamageTxtType type);

private:
    struct DamageTxtInfo {
        engine::Vector2 WorldPos;
        std::string ShowText;
        bool IsPlayer = false;   // the text belongs to one of the player's heroes
        DamageTxtType Type = DamageTxtType::Normal;
        const EffectTarget* Target = nullptr;   // only to be compared
    };

    struct FreshText {
        engine::Vector2 Place, Room;
        float Scale;
        double Until;   // game time
    };
    struct FreshWord {
        const EffectTarget* Target;
        std::string Word;
        double Until;
    };

    void Show(const DamageTxtInfo& info);
    bool IsRepeated(const DamageTxtInfo& info);
    const FreshText& TakePlace(engine::Vector2 wish, engine::Vector2 room, float scale);

    std::vector<DamageTxtInfo> _damageTxts;
    std::vector<FreshText> _fresh;
    std::vector<FreshWord> _freshWords;
    engine::Ref<TipsDocker> _tipsDocker;
    engine::Ref<DamageScript> _damageNum;
    engine::Rng _random = engine::Rng::ForEffects();
};

}   // namespace game::battle
