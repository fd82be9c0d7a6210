// The errands that cost money or a video.
#include "support/daily/Errands.h"

#include "features/shop/market/ShopPurchases.h"
#include "support/daily/DailyPlayer.h"

using namespace game;

namespace errands {

void WatchDailyVideo(DailyPlayer& player) {
    const FreeOffer offer = ShopPurchases::GetDiamondOffer();
    // Goes on only if no video has been watched today: with 3 a day and 2 left, he returns at
    // once.
    if (offer.IsFree || offer.VideosLeft < offer.VideosPerDay) return;
    for (const char* path : {"MainTag/btn1", "Shop/com_daily_goods/good0", "Advertisement/btn_submit"})
        player.Press(path);
    // Nothing is tapped while the video runs; the Settle after it clears what it brings.
    player.Await("the video's end", [] { return !screen::IsOpen("KitVideo"); });
    player.Settle();
}

void BuyDiamonds(DailyPlayer& player) {
    for (const char* path : {"MainTag/btn1", "Shop/com_diamond/good0", "KitPay/btn_buy"}) player.Press(path);
}

}   // namespace errands
