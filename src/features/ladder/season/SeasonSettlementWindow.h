#pragma once

#include "framework/ui/Window.h"

namespace game {

class SeasonSettlementView;

// The first window after a season: the player's highest rank, and a chest to tap. The rewards have been granted
// already.
class SeasonSettlementPresenter final : public PresenterOf<SeasonSettlementView> {
public:
    void Open(int maxCups);
    void OnOpenClick();

private:
    engine::Task<> OpenBox();

    bool _isOpening = false;
};

class SeasonSettlementView final : public ViewOf<SeasonSettlementPresenter> {
public:
    void SetUIConfig() override { SetConfig("SeasonSettlementWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;

    void SetView(int cup, std::string_view rankName, std::string_view bannerPath);
    engine::Task<> OpenBoxAnim();

private:
    void PlayChest(std::string_view animation, bool loop);
};

}   // namespace game
