#pragma once

namespace game {

// The first number of ShopGiftPackCfg::Price in a chain of gifts. For Money, the second number is the id of the good.
enum class EndlessGiftPrice { Ad, Money, Free };

inline bool CostsNoMoney(EndlessGiftPrice price) {
    return price == EndlessGiftPrice::Ad || price == EndlessGiftPrice::Free;
}

}   // namespace game
