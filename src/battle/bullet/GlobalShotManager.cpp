/*
 * Keeps the two scene-wide objects that fire scripts and shots share, and draws a display of their
 * figures. GlobalShotManager hands out explosions with their sounds, owns the root under which
 * shots fly, and can slow the game's clock by the number of active bullets. GlobalShotBank lends
 * shots by template: RemoveFromPool takes one out, AddToPool brings it back, and a count for each
 * template tells the fire scripts what is waiting.
 */
#include "battle/bullet/GlobalShotManager.h"

#include "battle/bullet/Explosion.h"
#include "battle/core/AssetCacheManager.h"
#include "battle/core/BattleContext.h"
#include "battle/core/PathConfig.h"
#include "engine/app/App.h"
#include "engine/app/Screen.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/diagnostics/Gui.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Node;
using engine::Scene;

namespace {

// Instance fills an empty reference by making the object, whereas Existing only reads it. Use
// Existing where no new object may appear.
engine::Ref<GlobalShotManager> manager;
engine::Ref<GlobalShotBank> bank;

template <class T>
T& CreateSingle(const std::string& name) {
    AssetCacheManager* assets = AssetCacheManager::Ins();
    const std::string path = PathConfig::BattlePrefabPath("GlobalManager/" + name);
    const auto* asset = assets ? assets->GetAssets<engine::Template>(path) : nullptr;
    // Without the asset manager or the template, an empty node gets the component with its default
    // settings. For GlobalShotManager that means a PoolSize of 0, and so no explosions.
    return (asset ? Scene::Copy(*asset) : Scene::Create(name)).template GetOrAdd<T>();
}

}   // namespace

GlobalShotManager& GlobalShotManager::Instance() {
    if (!manager) manager = CreateSingle<GlobalShotManager>("GlobalShotManager");
    return *manager;
}

GlobalShotManager* GlobalShotManager::Existing() { return manager.Get(); }

GlobalShotManager::GlobalShotManager() = default;
GlobalShotManager::~GlobalShotManager() = default;

Node& GlobalShotManager::ShotRoot() {
    if (!_shotRoot) _shotRoot = Scene::Create("Shots", &Object());
    return *_shotRoot;
}

Node* GlobalShotManager::ExplosionRequest(std::string_view name, const Node& sender) {
    const auto found = std::ranges::find_if(
        ExplosionPrefabs, [&](const engine::TemplatePtr& prefab) { return prefab && prefab->Root().Name() == name; });
    if (found == ExplosionPrefabs.end()) {
        engine::Log(engine::LogLevel::Error, "ERROR: ", sender.Name(), " requested Explosion named \"", name,
                    "\" was not found. Make sure the Explosion prefab name or request string is correct.");
        return nullptr;
    }
    // This comes before the sound, so a PoolSize of 0 silences explosions as well as hiding them.
    if (PoolSize <= 0) return nullptr;

    if (const auto sound = _sfxPool.find(found->get()); sound != _sfxPool.end()) sound->second->Play();
    Node& explosion = _explosionPool.Get(**found, &Object());
    explosion.SetShown(true);
    return &explosion;
}

void GlobalShotManager::Clear() {
    _explosionPool.ReleaseAll();
    if (_shotRoot) _shotRoot->SetShown(false);
    // The reference is emptied before the root is destroyed, so the next call of ShotRoot makes a
    // new root instead of returning the dying one.
    Scene::Destroy(std::exchange(_shotRoot, nullptr).Get());
    ActiveBullets = 0;
}

void GlobalShotManager::OnCreated() {
    if (!StaticColl.empty() && FindStaticCollBy == StaticCollRef::Name) StaticCollTransform = Scene::Find(StaticColl);
    if (!StaticColl.empty() && FindStaticCollBy == StaticCollRef::Tag) {
        const std::vector<Node*> tagged = Scene::FindTag(StaticColl);
        if (!tagged.empty()) StaticCollTransform = tagged.front();
    }
    for (const engine::TemplatePtr& prefab : ExplosionPrefabs) {
        const Explosion* explosion = prefab ? prefab->Root().Get<Explosion>() : nullptr;
        // Templates skipped here get no entry in _sfxPool, and ExplosionRequest then shows them
        // without a sound. The others have one source each, shared by all copies of that template.
        if (!explosion || explosion->SoundFX.empty()) continue;
        auto& source = _sfxPool[prefab.get()] = std::make_unique<engine::AudioSource>();
        source->SetClip(explosion->SoundFX);
        source->SetVolume(explosion->Attenuation);
    }
}

void GlobalShotManager::OnFrame() {
    if (EnableTestFrameRate) {
        engine::App::SetTargetFps(TestFrameRate);
        engine::App::SetVsync(VSync ? 1 : 0);
    }
    if (EmulateCPUThrottle) Throttle();
    // While the lock is on, a RateScale set elsewhere lasts only until the next frame.
    if (LockRateToSpeed) RateScale = SpeedScale;
}

void GlobalShotManager::Throttle() const {
    const BattleContext* context = BattleContext::Current();
    if (context && context->GetCurTimeSpeedState() == TimeSpeedState::Pause && GlobalTimeScale == 0) return;
    // With 0.01 per bullet, a limit of 100 and 130 active bullets the slowdown is 0.3. A
    // MaxThrottle of 0.2 caps it, and the clock runs at 0.8 of GlobalTimeScale. A count below the
    // limit, even a negative one, slows nothing.
    const float slowdown = ThrottlePerBullet * float(std::max(0, ActiveBullets - MaxBulletUntilThrottle));
    engine::Clock::SetTimeScale(GlobalTimeScale * (1 - std::min(slowdown, MaxThrottle)));
}

GlobalShotBank& GlobalShotBank::Instance() {
    if (!bank) bank = CreateSingle<GlobalShotBank>("GlobalShotBank");
    return *bank;
}

GlobalShotBank* GlobalShotBank::Existing() { return bank.Get(); }

Node& GlobalShotBank::RemoveFromPool(const engine::TemplatePtr& shot) {
    Shelf& shelf = _shelves[shot.get()];
    shelf.Shot = shot;
    // The count covers waiting shots only. If none was waiting, the pool makes a new one and the
    // count must stay at 0.
    shelf.Count = std::max(shelf.Count - 1, 0);
    return _pool.Get(*shot, &Object());
}

void GlobalShotBank::AddToPool(Node& object, const engine::Template& shot) {
    if (PoolCount() > PoolMaxSize) Scene::Destroy(&object);
    // Only an object that the pool accepted and that isn't about to be destroyed is counted, or
    // ContainsShot would promise shots that aren't there.
    if (NodePool::Release(object) && !object.IsDoomed()) ++_shelves[&shot].Count;
}

int GlobalShotBank::ShotCount(const engine::Template& shot) const {
    const auto shelf = _shelves.find(&shot);
    return shelf == _shelves.end() ? 0 : shelf->second.Count;
}

void GlobalShotBank::ClearBank() {
    _pool.DestroyParked();
    // Shots still in flight aren't touched. They can return later and are counted from 0.
    for (auto& [shot, shelf] : _shelves) shelf.Count = 0;
}

void GlobalShotBank::OnCreated() {
    for (const engine::TemplatePtr& shot : PreBankedShots) {
        std::vector<Node*> copies;
        // The copies are gathered first and returned afterwards. Returning each at once would let
        // the next call take the same one, leaving one shot instead of PreBankSize.
        for (int count = 0; shot && count < PreBankSize; ++count) copies.push_back(&RemoveFromPool(shot));
        for (Node* copy : copies) AddToPool(*copy, *shot);
    }
}

void OnScreenDisplay::OnGui() {
    using engine::Clock;
    const GlobalShotManager& shots = GlobalShotManager::Instance();
    const std::string lines[] = {
        fmt::format("Shot SpeedScale: {}", shots.SpeedScale),
        fmt::format("Shot RateScale: {}", shots.RateScale),
        fmt::format("Active Bullets: {}", shots.ActiveBullets),
        fmt::format("Target FPS: {}", engine::App::TargetFps()),
        fmt::format("Actual FPS: {:.0f}", 1 / Clock::UnscaledDt()),
        "GlobalSpeed(Throttle): " +
            (shots.EmulateCPUThrottle ? fmt::format("{}%", Clock::TimeScale() * 100) : "Disabled")};

    const int width = engine::Screen::Width(), height = engine::Screen::Height();
    // The sum is divided as an integer: 1920 by 1080 gives 3000 / 140 = 21. Lines are then 22.5
    // pixels high, and the first starts at 22.5, because y is raised before it is used.
    const engine::GuiStyle style{.FontSize = float((width + height) / 140)};
    const float lineHeight = float(height) / 48;
    float y = 0;
    for (const std::string& line : lines)
        engine::Gui::Label({float(width) / 85, y += lineHeight, float(width), lineHeight}, line, style);
}

}   // namespace game::battle
