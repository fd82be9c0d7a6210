#pragma once

#include "engine/scene/Template.h"
#include "framework/pool/NodePool.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {
class AudioSource;
}

namespace game::battle {

ENUM(StaticCollRef, Name, Tag)

// The settings that all shots share, and the pool of explosions. It is made from its template on first use and ends
// with the scene.
class GlobalShotManager : public engine::Component {
public:
    static GlobalShotManager& Instance();
    static GlobalShotManager* Existing();

    GlobalShotManager();
    ~GlobalShotManager() override;

    // The parent of all bullet groups, and of the shots that have left their fire point.
    engine::Node& ShotRoot();
    // Returns a shown copy of the template of that name, or null. An unknown name is logged.
    engine::Node* ExplosionRequest(std::string_view name, const engine::Node& sender);
    // Removes all groups, flying shots and explosions. Nothing is reported to their skills.
    void Clear();

    void OnCreated() override;
    void OnFrame() override;

    StaticCollRef FindStaticCollBy = StaticCollRef::Name;
    std::string StaticColl;   // shots with ColliderFlux can hit only near this object
    float StaticCollRadius = 5;
    bool EnableTestFrameRate = false;   // forces the next two
    int TestFrameRate = 60;
    bool VSync = false;
    float SpeedScale = 1, RateScale = 1;
    bool LockRateToSpeed = false;
    std::vector<engine::TemplatePtr> ExplosionPrefabs;
    int PoolSize = 0;                  // 0 shows no explosions
    bool EmulateCPUThrottle = false;   // many bullets slow the game down
    float ThrottlePerBullet = 0, MaxThrottle = 0;
    int MaxBulletUntilThrottle = 0;
    float GlobalTimeScale = 1;
    engine::Vector2 OutBoundsRange{260, 260};   // pixels beyond the screen

    engine::Ref<engine::Node> StaticCollTransform;
    // Only pooling fire scripts raise it, but every shot's end lowers it, so it can fall below 0.
    int ActiveBullets = 0;

private:
    void Throttle() const;

    engine::Ref<engine::Node> _shotRoot;
    NodePool _explosionPool{"Explosions"};
    std::unordered_map<const engine::Template*, std::unique_ptr<engine::AudioSource>> _sfxPool;
};
AUTHORED(GlobalShotManager, FindStaticCollBy, StaticColl, StaticCollRadius, EnableTestFrameRate, TestFrameRate, VSync,
         SpeedScale, RateScale, LockRateToSpeed, ExplosionPrefabs, PoolSize, EmulateCPUThrottle, ThrottlePerBullet,
         MaxThrottle, MaxBulletUntilThrottle, GlobalTimeScale, OutBoundsRange)

// The pool of shots that all fire scripts share. It is made on first use and ends with the scene.
class GlobalShotBank : public engine::Component {
public:
    static GlobalShotBank& Instance();
    static GlobalShotBank* Existing();

    // Returns a hidden shot, a new one if none is waiting. It comes back through AddToPool.
    engine::Node& RemoveFromPool(const engine::TemplatePtr& shot);
    // A full bank destroys the object.
    void AddToPool(engine::Node& object, const engine::Template& shot);
    int ShotCount(const engine::Template& shot) const;
    bool ContainsShot(const engine::Template& shot) const { return ShotCount(shot) > 0; }
    int PoolCount() const { return _pool.ParkedCount(); }
    void ClearBank();

    void OnCreated() override;

    std::vector<engine::TemplatePtr> PreBankedShots;
    int PreBankSize = 0;
    int PoolMaxSize = 1000;

private:
    struct Shelf {
        engine::TemplatePtr Shot;   // held, so that its address stays its own
        int Count = 0;
    };

    NodePool _pool{"BankedShots", nullptr, std::numeric_limits<int>::max()};
    std::unordered_map<const engine::Template*, Shelf> _shelves;
};
AUTHORED(GlobalShotBank, PreBankedShots, PreBankSize, PoolMaxSize)

// Shows the figures of GlobalShotManager to developers.
class OnScreenDisplay : public engine::Component {
public:
    void OnGui() override;
};

}   // namespace game::battle
