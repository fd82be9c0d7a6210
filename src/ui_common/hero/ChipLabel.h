#pragma once

#include "data/hero/HeroTool.h"

#include <string>

namespace engine {
class UiComponent;
}

namespace game {

// CardAsChips: the card of a hero whom the player already had.
enum class ShopPopType { Chips = 1, CardAsChips, NewCard };

// Chips or a card that came out of a chest or a box, and how far they bring their hero.
struct ShopPopItem {
    int HeroID = 0;
    ShopPopType Type = ShopPopType::Chips;
    int Num = 0;
    std::string Icon = {};
    int CurChipNum = 0, NeedChipNum = 0;
    EHeroChipType ProgressType = EHeroChipType::Lock;
};

// Call it after the grant, and call HeroTool::CheckIsNewCard before. Throws if the item belongs to no hero.
ShopPopItem GetShopPopItem(int itemID, int count, bool isNewCard);

// Fills a <ChipLabel> and hides its glow.
void SetChipLabel(engine::UiComponent& label, const ShopPopItem& item);

// Animates a filled label's bar by the new chips, and shows the glow of an epic or legendary hero.
void CelebrateChipLabel(engine::UiComponent& label, const ShopPopItem& item);

}   // namespace game
