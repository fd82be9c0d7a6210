#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/Callback.h"
#include "framework/ui/Window.h"

#include <deque>
#include <string>
#include <vector>

namespace game::battle {

enum class EBannerType { Round = 0, Wake = 1, RoundStart = 2, Surrender = 4 };

struct BannerItem {
    EBannerType Type = EBannerType::RoundStart;
    ERoundDefensive Defensive = {};   // Round: the outcome of the turn
    bool PlayerOnHurt = false;        // Round: the player has lost a heart
    int Silver = 0;                   // Round: what the turn paid
    int HeroId = 0;                   // Wake: the hero who has reached his last star
    ECamp Camp = ECamp::None;         // Surrender: who gave up
};

// Announces something on a banner, after those that are waiting.
namespace XBannerTool {

void ShowRoundBannerStart();
void ShowRoundBannerReward(ERoundDefensive defensive, bool playerOnHurt, int silver);
void ShowWakeBannerReward(int heroId);
// Takes the place of all other banners. Completes when the window has closed.
engine::Task<> ShowSurrenderBanner(ECamp camp);
// Calls back when the last banner has been dismissed, or at once if there is none.
void AfterBanners(engine::Callback<void()> callback);

}   // namespace XBannerTool

class XBannerView;

// Shows the battle's banners one at a time, and closes when none is left. Use it through `XBannerTool`.
class XBannerPresenter final : public PresenterOf<XBannerView> {
public:
    void Open(BannerItem first);   // a surrender drops the banners that are showing or waiting
    bool TakesNewArgs() const override { return true; }
    void OnClosed() override { _bannerItems.clear(); }
    void Add(const BannerItem& item) { _bannerItems.push_back(item); }

    std::vector<engine::Callback<void()>> OnLastDismissed;

private:
    engine::Task<> ShowAll();
    void Show(const BannerItem& item);
    void ShowRoundBanner(const BannerItem& item);
    void ShowWakeBanner(int heroId);

    std::deque<BannerItem> _bannerItems;
};

class XBannerView final : public ViewOf<XBannerPresenter> {
public:
    void SetUIConfig() override { SetConfig("X_BannerWin", UILayer::PopWin, CacheTime::Max); }

    void SetRoundBanner(std::string_view sign, std::string_view title, std::string_view subTitle);
    void SetWakeBanner(std::string_view icon, std::string_view name, std::string_view skillText);
    // A banner that shrinks makes room for the monsters after a moment.
    void SetRoundStartBanner(std::string_view title, std::string_view subTitle, bool shrinks);
    void Dismiss();

private:
    void Start(int page, std::string_view look);

    std::string _look;   // the beginning of the names of the present banner's transitions
};

}   // namespace game::battle
