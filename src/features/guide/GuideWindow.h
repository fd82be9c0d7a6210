#pragma once

#include "engine/core/Callback.h"
#include "engine/draw/Rect.h"
#include "engine/math/Vector.h"
#include "engine/tween/Tween.h"
#include "features/guide/GuideNode.h"
#include "framework/ui/Window.h"
#include "tables/GuideConfigCfg.h"

#include <functional>
#include <optional>

namespace game {

class GuideBgView;
class GuideView;
class Spotlight;

// What a tap beside the highlight does: the first number of the column ClickMaskType.
enum class ClickMaskType { None, DoneUIGuide, ClickMap, NoMask, DoneUIDelayGuide };

// Shows one step of the tutorial: it dims the screen, highlights a button or a place of the board, and explains it.
class GuidePresenter final : public PresenterOf<GuideView> {
public:
    // `onEnd` is called once. A step that is still open is abandoned.
    void Open(const GuideConfigCfg* step, engine::Callback<void(StepEnd)> onEnd);
    bool TakesNewArgs() const override { return true; }
    void OnUpdate(float) override;
    void OnClosed() override;

    // Highlights a point of the world, in the size that the step's row gives.
    void OnRefreshMapGuidePos(engine::Vector3 point);

    // What a tap on the highlight of a map step does, and what one beside it does if the row says ClickMap. Both last
    // until the step ends.
    void SetClickMapBtnCallback(engine::Callback<void()> action) { _clickMapCallback = std::move(action); }
    void SetClickMapMaskCallback(engine::Callback<void()> action) { _clickMapMaskCallback = std::move(action); }

    void OnClickMapMaskCallback();
    void OnMaskBtnClick();
    void OnActionBtnClick();

    const GuideConfigCfg* Step() const { return _config; }
    engine::UiObject* Target() const { return _target.Get(); }   // of a UI step, once it is highlighted

    // Nothing in the game calls these yet.
    void OnRefreshMapGuideUIPos(engine::Vector2 point);   // the same for a point of the screen
    void SetHandShow(bool isShown, engine::Vector2 from, engine::Vector2 to);
    void SetDoneCallBack(engine::Callback<void(StepEnd)> onEnd) { _onEnd = std::move(onEnd); }   // until the step ends
    void DoneCallback();   // reports the step as done, but leaves the window open

private:
    void ShowMapMask();
    engine::Task<> ShowUIMask();
    engine::Task<bool> WaitFor(std::function<bool()> isReady);
    std::optional<engine::Rect> FindArea() const;
    void DoneUIGuide();
    void Finish(StepEnd end);
    void Release(StepEnd end);

    const GuideConfigCfg* _config = nullptr;
    engine::Callback<void(StepEnd)> _onEnd;
    engine::Callback<void()> _clickMapCallback, _clickMapMaskCallback;
    engine::Ref<engine::UiObject> _target;
    std::optional<engine::Vector3> _worldPoint;
    std::optional<engine::Vector2> _screenPoint;
    bool _hasTarget = false;
    double _openTime = 0;   // real seconds
    engine::Life _stepLife;
};

class GuideView final : public ViewOf<GuidePresenter> {
public:
    void SetUIConfig() override { SetConfig("GuideWin", UILayer::GuideWin, CacheTime::Max); }
    void OnCreated() override;
    void OnUpdate(float) override;

    void OpenView(bool isDim);        // takes taps, but shows no step yet
    void SetMaskShow(bool isShown);   // without the mask, taps beside the highlight reach the game
    // Shows the step, or moves it. An area without a size hides the highlight.
    void SetMask(const GuideConfigCfg& step, const engine::Rect& area);
    // Shows a hand that repeats a drag from one point to the other.
    void SetHandShowAnim(bool isShown, engine::Vector2 from, engine::Vector2 to);

    // Whether the player sees another window above this one, such as a story or a reward.
    bool IsCovered() const;

private:
    void SetTag(const GuideConfigCfg& step);
    void PlaceTexts(const GuideConfigCfg& step, const engine::Rect& area);
    void PlaceHand(const GuideConfigCfg& step, const engine::Rect& area);

    void PlaceSpotlight();

    Spotlight* _bg = nullptr;
    std::optional<engine::Rect> _area;
    float _radius = 0;   // of the highlight's corners
    float _spread = 0;   // 1 while the highlight is still wide, 0 once it has closed in on its target
    engine::Tween _handMove;
};

// Blocks all taps until the tutorial's next step appears.
class GuideBgPresenter final : public PresenterOf<GuideBgView> {};

class GuideBgView final : public ViewOf<GuideBgPresenter> {
public:
    void SetUIConfig() override { SetConfig("GuideBgWin", UILayer::GuideBg, CacheTime::Max); }
    engine::Task<> DoOpenAnimation() override;
    void OnCreated() override;
    void OnUpdate(float) override;

    void SetDim(bool isDim);   // until the step appears
    bool IsDim() const;
};

}   // namespace game
