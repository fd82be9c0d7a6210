#pragma once

#include "engine/draw/text/TextLayout.h"
#include "engine/ui/UiObject.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// A text. Without a width it is as wide as its letters, without a height as high as its lines; with both, letters get
// smaller rather than leave the box.
class TextField : public UiObject {
public:
    const std::string& Text() const { return _text; }
    virtual void SetText(std::string_view text);

    std::string Title() const override { return _text; }
    void SetTitle(std::string_view title) override { SetText(title); }

    // [color=#rrggbb], [color=#a,#b], [size=n], <br>, <img src='…'>; see RichText.h.
    bool HasMarkup() const { return _hasMarkup; }
    void SetMarkup(bool on);

    // Fills {TITLE} in a text that is a template. Nothing changes before ApplyVars.
    void SetVar(std::string_view name, std::string value);
    void ApplyVars();

    const TextStyle& Style() const { return _style; }
    void SetStyle(const TextStyle& style);
    void SetColor(Color color);

    void SetAlign(Align horizontal, Align vertical);
    void SetLineGap(float gap);
    void SetShrinking(bool shrinks);   // otherwise a text that is too long ends with "…"

    // Whether width and height follow the text.
    void SetAutoSize(bool width, bool height);

    // Of the letters as they are laid out.
    float TextWidth() const { return Layout().Width(); }
    float TextHeight() const { return Layout().Height(); }
    float Shrunk() const { return Layout().Shrunk(); }   // 1 unless the letters had to be made smaller

protected:
    void BeginChanges() override { _isChanging = true; }
    void EndChanges() override;
    void Draw(Canvas& canvas) override;
    void OnSizeChanged(float addedWidth, float addedHeight) override;

    virtual std::string Shown() const;   // what is laid out
    const TextLayout& Layout() const;
    void Change();   // lays out again, and grows

private:
    std::string _text, _template;
    std::unique_ptr<std::map<std::string, std::string, std::less<>>> _vars;
    TextStyle _style;
    TextBox _box;
    mutable std::shared_ptr<const TextLayout> _layout;
    bool _hasMarkup = false;
    bool _growsWide = true, _growsHigh = true;
    bool _isGrowing = false, _isChanging = false;
};

}   // namespace engine
