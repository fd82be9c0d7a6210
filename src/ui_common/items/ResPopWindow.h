#pragma once

#include "framework/ui/Window.h"

#include <string>
#include <vector>

namespace game {

class ResPopView;
struct DropCfg;
struct ItemsCfg;
struct RankBoxCfg;

// Shows an item's details: its use, its contents and its sources. From the backpack a chip box can be opened here.
// PopUpTools::ShowPopUp opens it.
class ResPopPresenter final : public PresenterOf<ResPopView> {
public:
    void Open(int itemId, std::optional<bool> isFromBag);
    void OnClickGo(int type);
    void OnClickBoxSubmit();
    void OnClickSell();

private:
    const ItemsCfg* _itemCfg = nullptr;
};

class ResPopView final : public ViewOf<ResPopPresenter> {
public:
    void SetUIConfig() override { SetConfig("ResPopWin", UILayer::RewardWin, CacheTime::Max); }
    void OnCreated() override;

    void RefreshNormalView(const ItemsCfg& item, int curItemNum, bool isBag);

private:
    void ShowNormalView(const ItemsCfg& item, int curItemNum, bool isBag, const std::string& des);
    void ShowBox(const ItemsCfg& item, const std::vector<const DropCfg*>& rows, bool isBag);
    void ShowChips(const RankBoxCfg& chest);
    void RefreshNormalSkipItem(int index, engine::UiObject& row);

    engine::UiComponent* _normalPop = nullptr;
    engine::UiComponent* _chestPop = nullptr;
    std::vector<int> _obtain;   // ways to get it
};

}   // namespace game
