#pragma once

#include "framework/ui/Window.h"

namespace game {

class CommonRulesView;

// Explains the rules of a feature.
class CommonRulesPresenter final : public PresenterOf<CommonRulesView> {
public:
    // Takes a title and a text, or the text alone; both already translated.
    void Open(const std::string& titleOrText, const std::optional<std::string>& text);
};

class CommonRulesView final : public ViewOf<CommonRulesPresenter> {
public:
    void SetUIConfig() override { SetConfig("CommonRulesWin", UILayer::TopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetTopTitle(std::string_view title) { Part("action/title_top").SetTitle(title); }
    void SetText(std::string_view text);
};

}   // namespace game
