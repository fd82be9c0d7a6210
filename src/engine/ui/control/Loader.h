#pragma once

#include "engine/draw/picture/Picture.h"
#include "engine/ui/UiObject.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

class UiComponent;

// Shows what its address names: a picture or a component of a package ("ui://Common/coin" or "Common/coin"), or a glyph
// of the emoji font ("🐙"). An unknown address shows nothing and is logged once.
class Loader : public UiObject {
public:
    enum class Fit : uint8_t { None, KeepShape, Stretch };

    Loader() = default;
    ~Loader() override;

    const std::string& Address() const { return _address; }
    void SetAddress(std::string_view address);
    std::string Icon() const override { return _address; }
    void SetIcon(std::string_view address) override { SetAddress(address); }

    Color Tint() const { return _tint; }
    void SetTint(Color tint) { _tint = tint; }

    void SetFit(Fit fit) { _fit = fit; }
    void SetAutoSize(bool on);   // as large as what it shows

    // Shows only a part, as a bar or a clock does.
    enum class FillWay : uint8_t { LeftToRight, RightToLeft, TopToBottom, BottomToTop, Clockwise };
    void SetFill(FillWay way) { _fillWay = way; }
    float Amount() const { return _amount; }   // 0 to 1
    void SetAmount(float amount) { _amount = amount; }

    UiComponent* Content() const;   // a component that it shows, or null

protected:
    void Draw(Canvas& canvas) override;
    void OnSizeChanged(float addedWidth, float addedHeight) override;
    void EndChildren() override;

private:
    void FitContent();
    Rect Area(float width, float height) const;   // of something of that size

    std::string _address;
    PicturePtr _picture;
    UiPtr<UiComponent> _content;
    Color _tint = White;
    Fit _fit = Fit::KeepShape;
    FillWay _fillWay = FillWay::LeftToRight;
    float _amount = 1;
    bool _isAutoSized = false;
};

}   // namespace engine
