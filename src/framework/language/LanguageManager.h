#pragma once

#include "framework/language/Language.h"
#include "framework/manager/BaseManager.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace game {

// Returns the texts of the player's language by key, from the tables Language, GuideLanguage, TaskLanguage and
// StoryLanguage; content/tables/README.md explains how to add one. It works before the other managers exist, and loads
// a table when one of its texts is first needed.
//
// An unknown key returns the key followed by a mark, so that the gap is visible.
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
    // The texts of one table, by key and language. They point into the table's memory.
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
