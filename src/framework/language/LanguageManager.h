#pragma once

#include "framework/language/Language.h"
#include "framework/manager/BaseManager.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace game {

// Gives the texts of the player's language by key, from the tables Language, GuideLanguage, TaskLanguage and
// StoryLanguage; content/tables/README.md tells how to add one. It serves from its first use on, also before the other
// managers exist, and reads a table when a text of it is first asked for.
//
// A key without a text gives the key and a mark behind it, so that the gap is seen.
class LanguageManager : public BaseManager<LanguageManager> {
public:
    LanguageManager();

    // The new language comes with the next scene, whose windows are all new.
    void SetLanguageType(LanguageEnum language) { _chosen = language; }
    LanguageEnum LanguageType() const { return _languageType; }   // of the texts

    std::string GetString(std::string_view key) const;
    // These log a key that is missing.
    std::string GetString(std::string_view key, LanguageEnum language) const;
    std::string GetTaskString(std::string_view key) const;
    std::string GetGuideString(std::string_view key) const;
    std::string GetStoryString(std::string_view key) const;

    // The tables may hold newer texts.
    void Reload() { _dic = _guideDic = _taskDic = _storyDic = {}; }

    void Init() override { _languageType = _chosen; }
    void EnterScene(BaseScene*) override { _languageType = _chosen; }

private:
    // The texts of one table, by key and language. They stand in the table's own memory.
    class Texts {
    public:
        template <class Row>
        std::optional<std::string_view> Find(std::string_view key, LanguageEnum language);

    private:
        std::unordered_map<std::string_view, std::array<std::string_view, 4>> _texts;
    };

    template <class Row>
    std::string FindOrLog(Texts& texts, std::string_view key, LanguageEnum language) const;

    LanguageEnum _chosen, _languageType;
    mutable Texts _dic, _guideDic, _taskDic, _storyDic;
};

}   // namespace game
