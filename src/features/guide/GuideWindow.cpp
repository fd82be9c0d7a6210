#include "features/guide/GuideWindow.h"

#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/ui/UiRoot.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideMapAction.h"
#include "features/guide/StoryWindow.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/GuideConfigCfg.h"
#include "ui_common/tools/ClassFuncs.h"

namespace game {
namespace {

using engine::Clock;
using engine::Log;
using engine::LogLevel;
using engine::Rect;
using engine::Task;
using engine::UiObject;

constexpr double settlingMs = 100;
constexpr float timeoutSeconds = 6;   // for a step's window, and again for its target

ClickMaskType MaskTypeOf(const GuideConfigCfg& step) {
    return step.ClickMaskType.empty() ? ClickMaskType::None : ClickMaskType(step.ClickMaskType[0]);
}

bool HasFinishedOpening(std::string_view window) {
    const BasePersenter* open = UIManager::HasWindow(window) ? ZaveDedi::UIMgr().GetWindowWithName(window) : nullptr;
    return open && open->View().IsOpeningFinished();
}

// GetGuideObjFun is the function's name and its arguments: "GetObjectWithName;cup".
UiObject* CallGetter(const GuideConfigCfg& step) {
    const std::string_view call = step.GetGuideObjFun;
    engine::Args args;
    for (size_t at = call.find(';'); at != call.npos; at = call.find(';', at + 1))
        args.push_back(std::string(call.substr(at + 1, call.find(';', at + 1) - at - 1)));
    return CommonTools::CallClassFunc(step.GuideWin, call.substr(0, call.find(';')), args).Get<UiObject*>();
}

void ClickMap(const GuideMapAction& action) {
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    action.OnClickMap();
    ZaveDedi::EventMgr().Send(EventConfig::CompleteGuide);
}

}   // namespace

void GuidePresenter::Open(const GuideConfigCfg* step, engine::Callback<void(StepEnd)> onEnd) {
    Release(StepEnd::Abandoned);
    const GuideBgPresenter* backdrop = GetWindow<GuideBgPresenter>();
    View().OpenView(backdrop && backdrop->View().IsDim());
    if (backdrop) backdrop->View().SetDim(false);   // it is still drawn once more
    HideWindow<GuideBgPresenter>();
    if (!step) {
        Log(LogLevel::Error, "_config为空");
        return Close();
    }
    if (!onEnd) Log(LogLevel::Error, "_doneCallback为空");
    if (step->ClickMaskType.size() < 2) Log(LogLevel::Error, "检查guideconfig id:", step->ID, "的ClickMaskType");
    _config = step;
    _onEnd = std::move(onEnd);
    _openTime = Clock::UnscaledTime();
    _stepLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::CompleteGuide, [this] { Finish(StepEnd::Done); }));
    if (step->Type == int(GuideType::MapGuide)) ShowMapMask();
    if (step->Type == int(GuideType::UIGuide)) Spawn(_stepLife, ShowUIMask());
}

// The target may scroll, move when the screen changes its shape, or disappear.
void GuidePresenter::OnUpdate(float) {
    if (!_config) return;
    if (_hasTarget && !(_target && _target->IsShownOnRoot())) return Finish(StepEnd::Skipped);
    const GuideMapAction* action = GuideMapAction::Find(_config->ID);
    if (action && !action->IsPossible()) return Finish(StepEnd::Abandoned);
    if (const std::optional<Rect> area = FindArea()) View().SetMask(*_config, *area);
}

void GuidePresenter::OnClosed() { Release(StepEnd::Abandoned); }

void GuidePresenter::OnRefreshMapGuidePos(engine::Vector3 point) { _worldPoint = point; }

// The map's callbacks are copied before the call, since they may end the step, which clears them.
void GuidePresenter::OnClickMapMaskCallback() {
    if (const engine::Callback<void()> action = _clickMapMaskCallback) action();
}

// Taps are ignored at first, because the player may have been tapping quickly before the step appeared.
void GuidePresenter::OnMaskBtnClick() {
    if (!_config || Clock::UnscaledTime() - _openTime < GameConfig::Guide::Delay) return;
    if (!FindArea() && !_config->GetGuideObjFun.empty()) return;
    switch (MaskTypeOf(*_config)) {
        case ClickMaskType::None:
            return SoundManager::Ins().PlayEft(SoundNameDefine::ClickOnOpenSpace);
        case ClickMaskType::DoneUIGuide:
        case ClickMaskType::DoneUIDelayGuide:
            return DoneUIGuide();
        case ClickMaskType::ClickMap:
            return OnClickMapMaskCallback();
        case ClickMaskType::NoMask:
            return;
    }
}

void GuidePresenter::OnActionBtnClick() {
    if (!_config) return;
    if (_config->Type != int(GuideType::UIGuide)) {
        if (const engine::Callback<void()> action = _clickMapCallback) action();
    } else if (!_config->GuideCallback.empty()) {
        CommonTools::CallClassFunc(_config->GuideWin, _config->GuideCallback);
    }
    DoneUIGuide();
}

void GuidePresenter::OnRefreshMapGuideUIPos(engine::Vector2 point) {
    _worldPoint.reset();
    _screenPoint = point;
}

void GuidePresenter::SetHandShow(bool isShown, engine::Vector2 from, engine::Vector2 to) {
    View().SetHandShowAnim(isShown, from, to);
}

void GuidePresenter::DoneCallback() {
    if (const engine::Callback<void(StepEnd)> onEnd = std::exchange(_onEnd, {})) onEnd(StepEnd::Done);
}

void GuidePresenter::ShowMapMask() {
    if (MaskTypeOf(*_config) == ClickMaskType::NoMask) View().SetMaskShow(false);
    if (const auto& place = _config->GuidePos; place.size() >= 2) OnRefreshMapGuidePos({place[0], place[1], 0});
    if (const GuideMapAction* action = GuideMapAction::Find(_config->ID)) {
        SetClickMapBtnCallback([action] { ClickMap(*action); });
        if (action->Target != GuideMapAction::Place::Cell) SetClickMapMaskCallback(_clickMapCallback);
        if (const auto point = action->RefreshView()) OnRefreshMapGuidePos(*point);
    }
    if (_worldPoint) return;
    Log(LogLevel::Error, "guide step ", _config->ID, " is skipped: the map has no such place");
    Finish(StepEnd::Skipped);
}

// This also waits until the target is visible, because some steps must wait for a timer or an animation.
Task<> GuidePresenter::ShowUIMask() {
    const GuideConfigCfg& step = *_config;
    const std::function<bool()> isOpen = [&step] { return HasFinishedOpening(step.GuideWin); };
    const bool hasOpened = co_await WaitFor(isOpen);
    if (!hasOpened) {
        Log(LogLevel::Warning, "guide step ", step.ID, " is skipped: ", step.GuideWin, " did not open");
        co_return Finish(StepEnd::Skipped);
    }
    co_await engine::DelayReal(settlingMs);
    if (step.GetGuideObjFun.empty()) co_return;

    const engine::Ref<UiObject> target = CallGetter(step);
    if (!target) {
        Log(LogLevel::Error, "获取", step.GuideWin, "的", step.GetGuideObjFun, "为空");
        co_return Finish(StepEnd::Skipped);
    }
    const std::function<bool()> isShown = [target] { return target && target->IsShownOnRoot(); };
    const bool hasAppeared = co_await WaitFor(isShown);
    if (!hasAppeared) {
        Log(LogLevel::Warning, "guide step ", step.ID, " is skipped: its target stays hidden");
        co_return Finish(StepEnd::Skipped);
    }
    _target = target;
    _hasTarget = true;
}

// Returns false on a timeout. Time during which another window covers this one doesn't count, and a frame in which the
// computer hung or slept counts for a second at most.
Task<bool> GuidePresenter::WaitFor(std::function<bool()> isReady) {
    for (float waited = 0; waited < timeoutSeconds; waited += View().IsCovered() ? 0 : Clock::AnimationDt(true)) {
        if (isReady()) co_return true;
        co_await engine::NextFrame();
    }
    co_return false;
}

std::optional<Rect> GuidePresenter::FindArea() const {
    if (_target) return _target->AreaToRoot({0, 0, _target->Width(), _target->Height()});
    if (!_worldPoint && !_screenPoint) return std::nullopt;
    const engine::Vector2 middle = _worldPoint ? engine::UiRoot::Get().FromWorld(*_worldPoint) : *_screenPoint;
    const float width = float(_config->GuideWidth), height = float(_config->GuideHeight);
    return Rect{middle.x - width / 2, middle.y - height / 2, width, height};
}

// The tap's own action may have ended the step already.
void GuidePresenter::DoneUIGuide() {
    if (_config && (_config->ClickMaskType.size() < 2 || _config->ClickMaskType[1] == 0)) Finish(StepEnd::Done);
}

void GuidePresenter::Finish(StepEnd end) {
    Close();
    Release(end);
}

// Clears the step first, because `onEnd` must be called only once and may start the next step.
void GuidePresenter::Release(StepEnd end) {
    const engine::Callback<void(StepEnd)> onEnd = std::exchange(_onEnd, {});
    _config = nullptr;
    _clickMapCallback = _clickMapMaskCallback = nullptr;
    _target = nullptr;
    _hasTarget = false;
    _worldPoint.reset();
    _screenPoint.reset();
    _stepLife.Renew();
    GuideManager::Ins().CurGuideId = 0;
    if (onEnd) onEnd(end);
}

// Without an animation, so that the screen stays dark between two steps.
Task<> GuideBgView::DoOpenAnimation() {
    Content()->SetVisible(true);
    co_await engine::NextFrame();
}

void GuideBgView::OnCreated() {
    OnClick(*Content(), [this] {
        if (GetWindow<GuidePresenter>()) Close();
    });
}

// Lets taps through to a story, which is on a lower layer and covers the whole screen itself.
void GuideBgView::OnUpdate(float) {
    const auto* story = GetWindow<StoryPresenter>();
    SetTouchable(!story || !story->GetIsLoadDone());
}

void GuideBgView::SetDim(bool isDim) { Part("dim").SetVisible(isDim); }

bool GuideBgView::IsDim() const { return Part("dim").IsVisible(); }

}   // namespace game
