#pragma once

#include "framework/ui/Window.h"

#include <string_view>

namespace game {

class MatchView;
struct HatchMonsterTypeCfg;

// The versus screen: shows both players and the battle's kind of waves for three seconds, then the boss notice follows.
class MatchPresenter final : public PresenterOf<MatchView> {
public:
    void Open();

private:
    engine::Task<> CloseLater();
};

class MatchView final : public ViewOf<MatchPresenter> {
public:
    void SetUIConfig() override { SetConfig("MatchWin", UILayer::PopWin, CacheTime::Max); }
    void OnCreated() override;
    void OnOpened() override;
    engine::Task<> DoCloseAnimation() override;

    void SetPlayer(std::string_view name, int cups) { SetSide("ship_right/player_", name, cups); }
    void SetOpponent(std::string_view name, int cups) { SetSide("ship_left/oppo_", name, cups); }
    void SetHatchType(const HatchMonsterTypeCfg& type);

private:
    void SetSide(const std::string& prefix, std::string_view name, int cups);
};

}   // namespace game
