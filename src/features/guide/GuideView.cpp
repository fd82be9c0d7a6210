#include "features/guide/GuideWindow.h"

#include "engine/core/Clock.h"
#include "engine/draw/picture/PictureLayer.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/control/Graph.h"
#include "framework/language/LanguageManager.h"
#include "framework/ui/WindowKit.h"
#include "tables/GuideConfigCfg.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Rect;
using engine::UiObject;
using engine::Vector2;

// Dims everything but a rounded rectangle.
class Spotlight final : public UiObject {
public:
    void SetHole(const Rect& hole, float radius) {
        _hole = hole;
        _radius = radius;
        _shape = nullptr;
    }

protected:
    void Draw(engine::Canvas& canvas) override {
        const engine::Canvas::Scope scope(canvas);
        if (_hole.W > 0 && _hole.H > 0) {
            if (!_shape) _shape = MakeShape();
            canvas.Mask(_shape, _hole, true);
        }
        canvas.Fill({0, 0, Parent()->Width(), Parent()->Height()}, {8, 20, 44, 165});
    }

private:
    engine::ImagePtr MakeShape() const {
        engine::PictureLayer box;
        box.Fill.Colors = {engine::White};
        box.Radii = {_radius, _radius, _radius, _radius};
        const auto shape = std::make_shared<engine::Picture>("a spotlight", engine::Picture::Kind::Panel, 100.f, 100.f,
                                                             std::vector{box}, true);
        return shape->Make(_hole.W, _hole.H, 1).Content;
    }

    Rect _hole;
    float _radius = 0;
    engine::ImagePtr _shape;   // of the hole, made when it is first drawn
};

namespace {

constexpr float firstTapSeconds = 0.2f;
constexpr float holeMargin = 10, widestMargin = 160;
constexpr float closingSeconds = 0.3f;   // until the highlight has closed in on its target
constexpr float speechDistance = 350, highestSpeech = 380, lowestSpeech = 200;   // to the middle of the speech
constexpr int speechBelow = 1;                                                   // as ArrowDir

void Cover(UiObject& part, const Rect& area) {
    part.SetSize(area.W, area.H);
    part.SetPosition(area.X, area.Y);
}

bool IsNear(const Rect& a, const Rect& b) {
    return std::abs(a.X - b.X) + std::abs(a.Y - b.Y) + std::abs(a.W - b.W) + std::abs(a.H - b.H) < 1;
}

}   // namespace

void GuideView::OnCreated() {
    auto& layer = Part<engine::UiComponent>("layer");
    _bg = &layer.Add(engine::MakeUi<Spotlight>());
    layer.SetIndex(*_bg, 0);
    _bg->SetName("bg");
    OnClick("btn_mask", &GuidePresenter::OnMaskBtnClick);
    OnClick("action_btn", &GuidePresenter::OnActionBtnClick);
}

void GuideView::OnUpdate(float) {
    Content()->SetAlpha(IsCovered() ? 0 : 1);
    Part("action_btn").SetTouchable(IsOpeningFinished());
    if (!_area || _spread == 0) return;
    _spread = std::max(_spread - engine::Clock::UnscaledDt() / closingSeconds, 0.f);
    PlaceSpotlight();
}

void GuideView::OpenView(bool isDim) {
    _area.reset();
    for (const char* part : {"layer/image", "action_group", "speak_group", "tagText", "hand"})
        Part(part).SetVisible(false);
    _bg->SetHole({}, 0);
    _bg->SetVisible(isDim);
    Part("layer").SetAlpha(1);
    Part("btn_mask").SetVisible(true);
    HoldTaps(firstTapSeconds);
}

void GuideView::SetMaskShow(bool isShown) {
    Part("btn_mask").SetVisible(isShown);
    _bg->SetVisible(isShown);
}

void GuideView::SetMask(const GuideConfigCfg& step, const Rect& area) {
    if (_area && IsNear(*_area, area)) return;
    if (!std::exchange(_area, area)) {
        SetTag(step);
        if (!_bg->IsVisible()) Content()->GetTransition("dim").Play();
        Content()->GetTransition("appear").Play();
        _spread = 1;
    }
    const bool hasSize = area.W > 0 && area.H > 0;
    _bg->SetVisible(step.IsMask == 1);
    _radius = float(step.GuideAngle);
    PlaceSpotlight();
    Part("layer/image").SetVisible(hasSize);
    Part("action_group").SetVisible(hasSize);
    Cover(Part("action_btn"), area);
    PlaceTexts(step, area);
    PlaceHand(step, area);
}

void GuideView::PlaceSpotlight() {
    if (_area->W <= 0 || _area->H <= 0) return _bg->SetHole({}, 0);
    const float spread = _spread * _spread, margin = holeMargin + widestMargin * spread;
    const Rect hole{_area->X - margin, _area->Y - margin, _area->W + 2 * margin, _area->H + 2 * margin};
    const float radius = _radius + widestMargin * spread;
    _bg->SetHole(hole, radius);
    auto& frame = Part<engine::Graph>("layer/image");
    frame.SetCorners({radius, radius, radius, radius});
    Cover(frame, hole);
}

void GuideView::SetHandShowAnim(bool isShown, Vector2 from, Vector2 to) {
    UiObject& hand = Part("hand");
    if (hand.IsVisible() == isShown) return;
    hand.SetVisible(isShown);
    _handMove.Kill();
    if (!isShown) return;
    hand.SetPosition(from);
    _handMove = TweenPosition(hand, to, 1).Unscaled().Repeat(-1);
}

bool GuideView::IsCovered() const {
    const Vector2 middle{Width() / 2, Height() / 2};
    return std::ranges::any_of(ZaveDedi::UIMgr().GetOpenWindows(), [&](const BasePersenter* window) {
        BaseView& view = window->View();
        return view.Layer() > Layer() && view.HitTest(middle) && view.Content()->IsVisible();
    });
}

void GuideView::SetTag(const GuideConfigCfg& step) {
    const auto show = [](UiObject& shown, UiObject& label, std::string_view key) {
        shown.SetVisible(!key.empty());
        if (!key.empty()) label.SetTitle(LanguageManager::Ins().GetGuideString(key));
    };
    show(Part("speak_group"), Part("speak_group/text_speak"), step.SpeakLanguage);
    show(Part("tagText"), Part("tagText"), step.TagLanguage);
}

// The finger touches the lower right corner of the target, so that the hand covers no text or price. It stays on the
// screen, and to the right of an arrow that comes from below.
void GuideView::PlaceHand(const GuideConfigCfg& step, const Rect& area) {
    constexpr float inset = 16, handSize = 112, arrowWidth = 60;
    const Vector2 fromFingertip{41, 42};   // to the middle of the hand
    UiObject &ripple = Part("action_btn/n0"), &hand = Part("action_btn/n1");
    ripple.SetVisible(step.IsHideHand == 0);
    hand.SetVisible(step.IsHideHand == 0);
    const bool hasArrowBelow = Content()->GetController("arrowState").Index() == speechBelow;
    const float left = hasArrowBelow ? area.W / 2 + arrowWidth : 0;
    const Vector2 tip{std::min(std::max(area.W - inset, left), Width() - handSize - area.X),
                      std::min(area.H - inset, Height() - handSize - area.Y)};
    ripple.SetPosition(tip - Vector2{ripple.Width(), ripple.Height()} * 0.5f);
    hand.SetPosition(tip + fromFingertip - Vector2{hand.Width(), hand.Height()} * 0.5f);
}

// If both sides of the target have room for the speech, or neither has, the row decides.
void GuideView::PlaceTexts(const GuideConfigCfg& step, const Rect& area) {
    const float middle = area.X + area.W / 2, top = area.Y, bottom = area.Y + area.H;
    Part("arrow_top").SetPosition(middle, top);
    Part("arrow_bottom").SetPosition(middle, bottom);

    UiObject &speech = Part("speak_group"), &tag = Part("tagText");
    const bool hasRoomAbove = top > highestSpeech + speech.Height();
    const bool hasRoomBelow = bottom < Height() - lowestSpeech - speech.Height();
    const bool isBelow = hasRoomAbove == hasRoomBelow ? step.ArrowDir == speechBelow : hasRoomBelow;
    Content()->GetController("arrowState").SetIndex(isBelow);
    const float wanted = isBelow ? bottom + speechDistance : top - speechDistance;
    const float y = std::max(std::min(wanted, Height() - lowestSpeech), highestSpeech);
    speech.SetY(y - speech.Height() / 2);
    tag.SetY(speech.Y() + speech.Height() - tag.Height() / 2);
}

}   // namespace game
