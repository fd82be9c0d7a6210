#pragma once

#include "data/blocks/ShopData.h"
#include "engine/core/Callback.h"
#include "framework/define/ItemsStruct.h"
#include "framework/ui/Window.h"
#include "ui_common/hero/ChipLabel.h"
#include "ui_common/rewards/RewardShow.h"

#include <string>
#include <vector>

namespace game {

class ShopPopView;
struct ShopGiftPackCfg;
struct ShopResourceCfg;

// Fills a chapter gift's button, which has the controller "currency", and its crossed-out price.
void SetGiftPrice(engine::UiComponent& button, engine::UiObject& oldPrice, const ShopGiftPackCfg& gift);

// Shows the shop's confirmations and opened boxes. It is open as long as the shop is, but otherwise invisible. It never
// takes a price or grants anything.
class ShopPopPresenter final : public PresenterOf<ShopPopView> {};

class ShopPopView final : public ViewOf<ShopPopPresenter> {
public:
    static void OfferToGuide();

    void SetUIConfig() override { SetConfig("ShopPopWin", UILayer::PopWin, CacheTime::Once); }
    void OnCreated() override;
    void OnClosed() override;

    // `buy` is called at most once, when the player confirms and can pay.
    void PurchaseConfirm(const RewardShow& goods, const ItemsStruct& cost, engine::Callback<void()> buy);
    void ChestClick(const ShopResourceCfg& row, engine::Callback<void()> buy);
    void HideConfirmation();

    // Shows one result, or up to ten one after the other.
    void ShowOpening(TreasureBoxType type, std::vector<ShopPopItem> results);
    // The same for a box that holds other things than heroes, such as fruits. The shop sells none at present.
    void ShowRewardOpening(TreasureBoxType type, std::vector<RewardShow> results);
    bool IsAnimFinished() const { return _isAnimFinished; }

private:
    void Ask(engine::UiComponent& panel, const ItemsStruct& cost, engine::Callback<void()> buy);
    void BeginOpening(TreasureBoxType type, size_t count);
    engine::Task<> OpenBox(engine::UiComponent* panel);
    engine::Task<> RevealOnce(TreasureBoxType type, ShopPopItem result);
    engine::Task<> RevealTen(std::vector<ShopPopItem> results);
    engine::Task<> RevealRewards(TreasureBoxType type, std::vector<RewardShow> results);
    void OfferAnother(TreasureBoxType type);
    void OnClickAgain(TreasureBoxType type);
    void OnClickOpening(engine::UiComponent& panel);

    engine::UiComponent *_confirm = nullptr, *_chestPreview = nullptr, *_openOnce = nullptr, *_openTen = nullptr;
    bool _isAnimFinished = true;
    bool _dropsIn = true;      // false for a box that follows another on the same panel
    bool _isHurried = false;   // the player has tapped during the animation
    engine::Life _reveal;
};

}   // namespace game
