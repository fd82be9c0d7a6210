#include "framework/language/LanguageManager.h"

#include "engine/core/Log.h"
#include "engine/ui/UiRoot.h"
#include "framework/define/CommonConfig.h"
#include "framework/language/LastLanguage.h"
#include "framework/table/TableManager.h"
#include "tables/GuideLanguageCfg.h"
#include "tables/LanguageCfg.h"
#include "tables/StoryLanguageCfg.h"
#include "tables/TaskLanguageCfg.h"

namespace game {
namespace {

// Texts with a name of their own are found by it when the column Key is empty.
template <class Row>
std::string_view KeyOf(const Row& row) {
    if constexpr (std::is_same_v<typename Row::KeyType, std::string_view>)
        return row.Key.empty() ? row.ID : row.Key;
    else
        return row.Key;
}

std::string MarkMissing(std::string_view key) { return std::string(key) + "多语言Error"; }

}   // namespace

template <class Row>
std::optional<std::string_view> LanguageManager::Texts::Find(std::string_view key, LanguageEnum language) {
    if (_texts.empty()) {
        for (const Row& row : TableManager::Ins().GetTable<Row>())
            _texts[KeyOf(row)] = {row.English, row.Chinese, row.Thai, row.Indonesian};
    }
    const auto found = _texts.find(key);
    if (key.empty() || found == _texts.end()) return std::nullopt;
    const auto& texts = found->second;
    return texts[size_t(language) < texts.size() ? size_t(language) : size_t(LanguageEnum::English)];
}

LanguageManager::LanguageManager() {
    const int forced = CommonConfig::Ins().InitLanguage;
    _chosen = _languageType = forced < 0 ? LastLanguage() : LanguageEnum(forced);
    // The labels of the UI packages.
    engine::UiRoot::Get().SetTexts([](std::string_view key) -> std::optional<std::string> {
        const auto text = Ins()._dic.Find<LanguageCfg>(key, Ins()._languageType);
        return text ? std::optional(std::string(*text)) : std::nullopt;
    });
}

std::string LanguageManager::GetString(std::string_view key) const {
    const auto text = _dic.Find<LanguageCfg>(key, _languageType);
    return text ? std::string(*text) : MarkMissing(key);
}

std::string LanguageManager::GetString(std::string_view key, LanguageEnum language) const {
    return FindOrLog<LanguageCfg>(_dic, key, language);
}
std::string LanguageManager::GetTaskString(std::string_view key) const {
    return FindOrLog<TaskLanguageCfg>(_taskDic, key, _languageType);
}
std::string LanguageManager::GetGuideString(std::string_view key) const {
    return FindOrLog<GuideLanguageCfg>(_guideDic, key, _languageType);
}
std::string LanguageManager::GetStoryString(std::string_view key) const {
    return FindOrLog<StoryLanguageCfg>(_storyDic, key, _languageType);
}

template <class Row>
std::string LanguageManager::FindOrLog(Texts& texts, std::string_view key, LanguageEnum language) const {
    if (const auto text = texts.Find<Row>(key, language)) return std::string(*text);
    engine::Log(engine::LogLevel::Error, "Key = ", key, " 的多语言表中未找到对应配置。");
    return MarkMissing(key);
}

}   // namespace game
