#pragma once

#include <string>
#include <string_view>

namespace game {

// A UI package whose pictures and components are used by address: `PathDF::XCommon + hero.HeroIcon`.
struct PackagePath {
    std::string_view Prefix;

    // The prefix must end in a slash, because nothing is put between the two parts. An empty item
    // gives the bare prefix.
    friend std::string operator+(PackagePath path, std::string_view item) {
        return std::string(path.Prefix).append(item);
    }
};

namespace PathDF {
// A plain text view, so the + of PackagePath doesn't apply to it.
inline constexpr std::string_view FontsRes = "FontsRes/";   // a folder, not a package

inline constexpr PackagePath Common{"ui://Common/"};
inline constexpr PackagePath XCommon{"ui://XCommon/"};
inline constexpr PackagePath City{"ui://CityWin/"};
inline constexpr PackagePath PastWarsWin{"ui://PastWarsWin/"};
inline constexpr PackagePath ChapterInterludeWin{"ui://ChapterInterludeWin/"};
inline constexpr PackagePath DivineTreeWin{"ui://DivineTreeWin/"};
inline constexpr PackagePath DivineTreeDetailWin{"ui://DivineTreeDetailWin/"};
inline constexpr PackagePath FeedbackWin{"ui://FeedbackWin/"};
inline constexpr PackagePath FundWin{"ui://FundWin/"};
inline constexpr PackagePath GiftPackPushWin{"ui://GiftPackPushWin/"};
inline constexpr PackagePath HeroInfoWin{"ui://HeroInfoWin/"};
inline constexpr PackagePath CaptainWin{"ui://CaptainWin/"};
inline constexpr PackagePath ShopWin{"ui://ShopWin/"};
inline constexpr PackagePath XWaveSettlement{"ui://X_WaveSettlementWin/"};
inline constexpr PackagePath XMain{"ui://X_MainView/"};
inline constexpr PackagePath XEmotion{"ui://X_EmotionWin/"};
inline constexpr PackagePath ArenaSeasonPass{"ui://ArenaSeasonPassWin/"};
}   // namespace PathDF

}   // namespace game
