#pragma once

#include "framework/language/Language.h"
#include "framework/manager/BaseManager.h"

#include <functional>
#include <string>
#include <string_view>

namespace game {

// Applies the language and the sound switches, and decides which buttons of the settings window have a red dot.
class SettingManager final : public BaseManager<SettingManager> {
public:
    // The texts of the language names, by LanguageEnum.
    static constexpr std::string_view Ids[] = {"LANGUAGEWIN_ENGLISH", "LANGUAGEWIN_SIMPLIFIED_CHINESE",
                                               "LANGUAGEWIN_THAI", "LANGUAGEWIN_INDONESIAN"};

    void Init() override;

    // The font changes at once, the texts with the next scene. Returns false when nothing changes.
    bool SetLanguageType(LanguageEnum type);
    LanguageEnum GetLanguageType() const { return _languageType; }
    std::string GetLanguageEnum() const { return std::string(SdkCodeOf(_languageType)); }   // "en", "zh-Hant" …

    void SetBgmActive(bool isActive);
    void SetEftActive(bool isActive);
    bool GetBgmActive() const;
    bool GetEftActive() const;

    enum class ShareState { NotShared = 1, Shared, Rewarded };
    ShareState GetShareFacebookState() const;
    ShareState GetShareDiscardState() const;

    // The red dots of the settings window. Its button checks all of them, once it is unlocked.
    bool GetAnnouncmentBtnReddotState() const;
    bool GetVersionPreviewBtnReddotState() const;
    bool GetCodeBtnReddotState() const;
    bool CheckSettingBtnState() const;

    // Nothing in the game calls these yet.
    engine::FontPtr GetCurTextFont() const { return GetFont(_languageType); }

private:
    void RefreshSound();
    void DailyChange();

    LanguageEnum _languageType = LanguageEnum::English;
};

}   // namespace game
