/*
 * Grows beams out of an emitter until they meet something, then hurts it or reports the contact.
 * UpdateLook shows the parts and advances their animations, while OnLate runs the subclass's
 * movement, which changes the length, places the tip and then deals with the contact. Lengths and
 * maxDistance count pixels but positions and casts use units, so ppu has to convert between them.
 * When the firing stops, a packet laser leaves its object to a ShotLaserPacket, and the other
 * lasers discard themselves.
 */
#include "battle/bullet/laser/LineLasers.h"

#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/laser/ShotCollision.h"
#include "battle/entity/CombatEntity.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::CastHit;
using engine::Clock;
using engine::Node;
using engine::Scene;
using engine::SpritePtr;
using engine::SpriteRenderer;

namespace {

constexpr float followOvershootPixels = 100;
constexpr int lingerAfterDeathMs = 100;

SpritePtr First(const std::vector<SpritePtr>& frames) { return frames.empty() ? nullptr : frames[0]; }

// An empty list or a null first frame counts as size zero, so a laser without blast images has no
// tip zone.
engine::Vector2 SizeOf(const std::vector<SpritePtr>& frames) {
    return First(frames) ? frames[0]->Size() : engine::Vector2();
}

}   // namespace

// The parts lie along the laser's own x axis, so a mirrored emitter mirrors them and the cast alike.
void ShotLaserBase::InitialSet() {
    ResetLaunch();
    Object().SetParent(Emitter.Get(), false);
    Object().SetLocalPosition({ExitPoint, 0, 0});
    Object().SetLocalRotation({});
    _stoppedFiring = FiringScript->OnStoppedFiring.Add([this] { OnFiringStopped(); });

    // A relaunch finds the parts still there and keeps them, so ppu, the sprites and the
    // animations stay as the first launch set them.
    if (!mainGo) {
        ppu = First(MainImg) ? MainImg[0]->PixelsPerUnit() : engine::Sprite::UsualPixelsPerUnit;
        MakeParts();
        originAnim = {originGo.Get(), OriginImg};
        blastAnim = {tipGo.Get(), BlastImg};
        tipAnim = {tipGo.Get(), TipImg};
    }
    // Stretched() needs a part to scale, so this has to follow MakeParts.
    SetLength(1);
    _collTiming = 0;
}

void ShotLaserBase::UpdateLook() {
    if (mainGo) animate();
}

// While the clock stands still the beam neither grows nor touches anything, so a pause deals no
// hits.
void ShotLaserBase::OnLate() {
    if (mainGo && Clock::Dt() > 0) movement();
}

void ShotLaserBase::OnDisabled() {
    ShotBase::OnDisabled();
    // The callback holds a bare this, so the subscription must not outlast the launch.
    _stoppedFiring.End();
}

void ShotLaserBase::animate() {
    for (const auto& part : {originGo, mainGo, tipGo}) part->Object().SetShown(true);
    originAnim.Animate(FrameSkip);
}

void ShotLaserBase::UnAnimate() {
    for (const auto& part : {originGo, mainGo, tipGo}) part->Object().SetShown(false);
}

SpriteRenderer& ShotLaserBase::MakePart(std::string_view name, Node& parent, const SpritePtr& sprite, int order) const {
    auto& part = Scene::Create(name, &parent).Add<SpriteRenderer>();
    part.Object().ResetLocal();
    part.Sprite = sprite;
    part.Layer = sortLayer;
    part.SortingOrder = order;
    part.Tint = FiringScript->SpriteColor;
    return part;
}

// ExtendTo passes a negative length when something lies nearer than the tip zone; the clamp keeps
// the beam from flipping over.
void ShotLaserBase::SetLength(float pixels) {
    Stretched().SetLocalScale({std::max(pixels, 0.f), Stretched().LocalScale().y, 1});
}

float ShotLaserBase::ScreenReach() const { return CalcObject::getMaxScreenDistance() + float(AddedMaxDistance); }

float ShotLaserBase::TipZone() const { return SizeOf(BlastImg).x * ppu * CollisionTipZone; }

engine::LayerBits ShotLaserBase::CollidesWith() const { return engine::Physics::LayerMask(Object().Layer()); }

// Looks along the whole maxDistance, not just the present length, so a hit means that something
// lies ahead. Whether the beam has got there is for ExtendTo to tell.
std::optional<CastHit> ShotLaserBase::Cast() const {
    const float side = SizeOf(MainImg).y * CollisionThickness;
    return engine::Physics::BoxCast(Start(), {side, side}, TurnOf(Object()), BeamDirection(Object()), maxDistance / ppu,
                                    CollidesWith());
}

void ShotLaserBase::Extend() { SetLength(engine::MoveToward(Length(), maxDistance, scaledSpeed * ppu * Clock::Dt())); }

// Growth is gradual but shortening is immediate, so an object that steps into the beam cuts it at
// once. With 300 pixels to go and a tip zone of 20 the limit is 280: a length of 270 and a step of
// 16 would give 286, so it becomes 280 and counts as touching.
bool ShotLaserBase::ExtendTo(float pixels) {
    const float limit = pixels - TipZone();
    const float length = std::min(Length() + scaledSpeed * ppu * Clock::Dt(), limit);
    SetLength(length);
    return length >= limit - 0.002f;
}

// The frame in which the counter starts over reports nothing.
void ShotLaserBase::sendLaserCollData(const CastHit& hit) {
    // The division drops its remainder: 7 hits per second give a gap of 8, and zero is treated as
    // 1. Only a counter at exactly zero reports, so the first contact does so at once. The counter
    // stands still without contact, and a new contact carries on from the old value.
    if (_collTiming > float(60 / std::max(HitsPerSecond, 1))) {
        _collTiming = 0;
        return;
    }
    if (_collTiming == 0) SendCollision(hit);
    _collTiming += Timer::deltaCounter();
}

void ShotLaserBase::SendCollision(const CastHit& hit) const {
    Node& object = hit.Other->Object();
    const CollisionArgs args{object, hit.Point, BulletGroup()};
    object.ForEach<ShotCollision>([&](ShotCollision& receiver) { receiver.OnLaserCollision(args); });
}

// The base has to run first, because it sets ppu. The fresh clock lets the first contact of each
// launch hurt without a wait.
void ShotLaser::InitialSet() {
    ShotLaserBase::InitialSet();
    maxDistance = ScreenReach() * ppu;
    _hurtClock = {};
}

void ShotLaser::MakeParts() {
    mainGo = MakePart("Main", Object(), First(MainImg), sortOrder);
    originGo = MakePart("Origin", Object(), First(OriginImg), sortOrder);
    tipGo = MakePart("Tip", Object(), First(TipImg), sortOrder);
    _mainAnim = {mainGo.Get(), MainImg};
}

void ShotLaser::OnFiringStopped() {
    if (expressionType == LaserExpression::packet)
        UnParent();
    else
        Discard();
}

// Launch reads this laser's sprites and speed, so it comes before the destruction. Only this
// component goes; the object and its parts fly on under the new one.
void ShotLaser::UnParent() {
    Object().SetParent(&GlobalShotManager::Instance().ShotRoot());
    Object().Add<ShotLaserPacket>().Launch(*this);
    SetEnabled(false);
    Scene::Destroy(this);
}

void ShotLaser::movement() {
    const std::optional<CastHit> hit = Cast();
    if (!hit) Extend();
    const bool isTouching = hit && ExtendTo(Distance(Start(), hit->Point) * ppu);
    PlaceTip(isTouching);
    if (!isTouching) return;

    // A packet ends at this contact, so it reports directly and needs no limit on its rate.
    // Discard waits until the report and the hurt are done.
    const bool isPacket = expressionType == LaserExpression::packet;
    if (isPacket)
        SendCollision(*hit);
    else
        sendLaserCollData(*hit);
    if (_hurtClock.Tick(hurtDuration) && hit->Other) OnTriggerEnter(*hit->Other);
    if (isPacket) Discard();
}

void ShotLaser::animate() {
    ShotLaserBase::animate();
    _mainAnim.SyncAnimate(originAnim.FrameNum());
}

// Both animations drive the same tip sprite, in step with the origin's frame. A length of 200
// pixels at 100 per unit, behind an origin 0.3 wide, puts the tip at 2.3.
void ShotLaser::PlaceTip(bool isTouching) {
    (isTouching ? blastAnim : tipAnim).SyncAnimate(originAnim.FrameNum());
    tipGo->Object().SetLocalPosition({Length() / ppu + SizeOf(OriginImg).x, 0, 0});
}

void ShotLaserFollow::SetTarget(CombatEntity* entity, Node* target) {
    _combatEntity = entity;
    _target = target;
    // Tells a laser that was given no entity from one whose entity has since gone; only the second
    // may count as a death.
    _isFollowing = entity != nullptr;
    _deathMs.reset();
}

void ShotLaserFollow::UpdateLook() {
    if (_isFollowing && !_deathMs && (!_combatEntity || _combatEntity->IsDead())) {
        _deathMs = Clock::FixedMs();
        _target = nullptr;
        // With no distance left, the next movement pulls the beam back to length zero. The parts
        // stay visible until more than 100 ms have passed.
        maxDistance = 0;
    }
    if (_target) maxDistance = Distance(Object().Position(), _target->Position()) * ppu + followOvershootPixels;

    if (_deathMs && Clock::FixedMs() - *_deathMs > lingerAfterDeathMs)
        UnAnimate();
    else
        ShotLaser::UpdateLook();
}

// Reach is judged before this frame's growth, so the blast and the first hurt come a frame after
// the beam arrives. A target that comes closer shortens the beam at once through ExtendTo.
void ShotLaserFollow::movement() {
    const bool hasReached = Length() >= maxDistance - TipZone();
    if (hasReached)
        ExtendTo(maxDistance);
    else
        Extend();
    PlaceTip(hasReached);
    if (!hasReached || !_hurtClock.Tick(hurtDuration)) return;
    for (const CastHit& hit :
         engine::Physics::RayCastAll(Start(), BeamDirection(Object()), maxDistance / ppu, CollidesWith()))
        if (hit.Other && !HasEnded()) OnTriggerEnter(*hit.Other);
}

void ShotLaserMask::MakeParts() {
    // Each id gets its own block of 100 orders. With sortOrder 5 and id 2 the chunks lie at 205,
    // the origin at 206 and the tip at 207; the main mask is given 205 alone and the tip mask 206
    // to 208, which takes in the origin.
    const int order = sortOrder + UniqueMaskId * 100;
    originGo = MakePart("Origin", Object(), First(OriginImg), order + 1);
    originGo->Masked = engine::MaskUse::Outside;

    mainGo = MakePart("Main", Object(), nullptr, order);
    mainGo->Object().SetLocalPosition({MainAdjust, 0, 0});
    MakeChunks(order);
    _mainMask = MakeMask("MainMask", mainGo->Object(), order, order);
    _mainMask->SetLocalScale({1, MainMaskYScale, 1});

    tipGo = MakePart("Tip", Object(), First(TipImg), order + 2);
    tipGo->Object().SetLocalPosition({MainAdjust + TipAdjust, 0, 0});
    Node& tipMask = MakeMask("TipMask", tipGo->Object(), order + 1, order + 3);
    tipMask.SetLocalPosition({std::abs(TipAdjust), 0, 0});
    tipMask.SetLocalScale({SizeOf(BlastImg).x * ppu, TipMaskYScale, 1});
}

void ShotLaserMask::movement() {
    const std::optional<CastHit> hit = Cast();
    if (!hit) Extend();
    const bool isTouching = hit && ExtendTo(Distance(Start(), hit->Point) * ppu);
    (isTouching ? blastAnim : tipAnim).Animate(FrameSkip);
    tipGo->Object().SetLocalPosition({Length() / ppu + MainAdjust + TipAdjust, 0, 0});
    if (isTouching) sendLaserCollData(*hit);
}

void ShotLaserMask::animate() {
    ShotLaserBase::animate();
    for (BasicAnimation& chunk : _mainAnims) chunk.Animate(FrameSkip);
}

void ShotLaserMask::MakeChunks(int order) {
    const float width = SizeOf(MainImg).x + ChunkAdjust;
    const int count = First(MainImg) && width > 0 ? engine::ToInt(ScreenReach() / width) : 0;
    for (int index = 0; index < count; ++index) {
        SpriteRenderer& chunk = MakePart("Chunk" + std::to_string(index), mainGo->Object(), MainImg[0], order);
        chunk.Object().SetLocalPosition({width * float(index), 0, 0});
        chunk.Masked = engine::MaskUse::Inside;
        // Staggered chunks start one frame apart and wrap around: with 4 images, chunk 5 starts at
        // frame 1.
        _mainAnims.emplace_back(&chunk, MainImg, StaggerAnimations ? index % int(MainImg.size()) : 0);
    }
    maxDistance = width * float(count) * ppu;
}

Node& ShotLaserMask::MakeMask(std::string_view name, Node& parent, int firstOrder, int lastOrder) const {
    auto& mask = Scene::Create(name, &parent).Add<engine::SpriteMask>();
    mask.Object().ResetLocal();
    mask.Shape = MaskingSprite;
    mask.Layer = sortLayer;
    mask.FirstOrder = firstOrder;
    mask.LastOrder = lastOrder;
    return mask.Object();
}

void ShotLaserPacket::Launch(const ShotLaser& laser) {
    ShotSpeed = laser.ShotSpeed;
    ResetLaunch();
    _frameSkip = laser.FrameSkip;
    const auto partOf = [this](std::string_view name) { return Object().Child(name)->Get<SpriteRenderer>(); };
    // Each list is copied into this component and the animation is given the copy, because the
    // laser is destroyed right after Launch. The names must match those that MakeParts uses.
    _originAnim = {partOf("Origin"), _originImg = laser.OriginImg};
    _mainAnim = {partOf("Main"), _mainImg = laser.MainImg};
    _tipAnim = {partOf("Tip"), _tipImg = laser.TipImg};

    float width = 0;
    for (const engine::Renderer* part : Object().AllBelow<engine::Renderer>())
        width += part->Bounds().Size().x * std::abs(part->Object().WorldScale().x);
    auto& box = Object().Add<engine::BoxCollider>();
    box.Size = {width, 1};
    // Half the width ahead, so that the box begins at the laser's root: a width of 2.8 gives an
    // offset of 1.4.
    box.Offset = {width / 2, 0};

    _packet = Scene::Create("Packet", Object().Parent());
    _packet->SetPosition(Object().Position());
    SetTurn(*_packet, TurnOf(Object()));
    Object().SetParent(_packet.Get());
}

void ShotLaserPacket::Move() {
    MoveBy(BeamDirection(Object()) * (scaledSpeed * Clock::Dt()));
    _originAnim.Animate(_frameSkip);
    _mainAnim.SyncAnimate(_originAnim.FrameNum());
    _tipAnim.SyncAnimate(_originAnim.FrameNum());
}

void ShotLaserPacket::OnOutBounds() {
    if (CalcObject::IsOutBounds(Object())) Discard();
}

// The object hangs below the carrier and goes with it, so a packet is not kept for another launch.
void ShotLaserPacket::RePool() { Scene::Destroy(_packet.Get()); }

}   // namespace game::battle
