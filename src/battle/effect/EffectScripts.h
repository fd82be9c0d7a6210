#pragma once

#include "engine/anim/Skeleton.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Authored.h"

#include <vector>

// Small components with which the objects of an effect animate themselves.
namespace game::battle {

// Scrolls the texture of its object's renderer.
class UVscroll : public engine::Component {
public:
    int MaterialId = 0;
    float ScrollSpeedX = 0.5f, ScrollSpeedY = 0.5f;

    void OnCreated() override { _renderer = Object().Get<engine::Renderer>(); }
    void OnFrame() override;

private:
    engine::Renderer* _renderer = nullptr;
};
AUTHORED(UVscroll, MaterialId, ScrollSpeedX, ScrollSpeedY)

// Spins its object in the plane.
class Rotate : public engine::Component {
public:
    float RotationSpeed = 90;   // degrees a second

    void OnFrame() override;
};
AUTHORED(Rotate, RotationSpeed)

// Pops its object up to its full height.
class FlagEffect : public engine::Component {
public:
    void OnFirst() override;
};

// A light that code moves about in the plane.
class LightFollow : public engine::Component {
public:
    void SetPosition(engine::Vector3 pos);

    // Nothing in the game calls this yet.
    static engine::Vector2 GetMousePosition();   // in the world
};

// A light that pulses and stays on the bone "eff" of a skeleton.
class LightScale : public engine::Component {
public:
    float MinScale = 1, MaxScale = 1.25f;
    float CycleDuration = 0.5f;               // seconds
    engine::Ref<engine::Skeleton> Skeleton;   // defaults to the nearest one above

    void OnFirst() override;
    void OnFrame() override;

private:
    float _currentTime = 0;
    engine::Vector3 _startScale;
};
AUTHORED(LightScale, MinScale, MaxScale, CycleDuration, Skeleton)

// A laser whose three parts each cycle through their sprites.
class StaticLaser : public engine::Component {
public:
    std::vector<engine::SpritePtr> OriginImg, MainImg, TipImg;
    engine::Ref<engine::SpriteRenderer> Origin, Main, Tip;
    float FrameTime = 0.06f;   // seconds

    void OnFrame() override;

private:
    float _tempTime = 0;
    size_t _frame = 0;
};
AUTHORED(StaticLaser, OriginImg, MainImg, TipImg, Origin, Main, Tip, FrameTime)

}   // namespace game::battle
