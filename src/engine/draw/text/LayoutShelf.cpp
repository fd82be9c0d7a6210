#include "engine/draw/text/LayoutShelf.h"

#include "engine/core/PerRun.h"

#include <string>
#include <unordered_map>

namespace engine::LayoutShelf {
namespace {

constexpr size_t mostKept = 3000;

struct Entry {
    std::string Text;
    TextStyle Style;
    TextBox Box;
    bool HasMarkup;
    std::shared_ptr<const TextLayout> Layout;
};

struct Shelf {
    std::unordered_multimap<size_t, Entry> entries;
    FontPtr defaultFont;   // for texts without a font name
};
PerRun<Shelf> shelf;

}   // namespace

std::shared_ptr<const TextLayout> Get(std::string_view text, const TextStyle& style, const TextBox& box,
                                      const FindInlineObject& findPicture) {
    auto& [entries, defaultFont] = *shelf;
    if (const FontPtr font = FindFont(); font != defaultFont) {
        entries.clear();
        defaultFont = font;
    }
    const bool hasMarkup = bool(findPicture);
    const size_t hash = std::hash<std::string_view>()(text) ^ std::hash<float>()(style.Size + box.Width * 31);
    const auto [from, to] = entries.equal_range(hash);
    for (auto i = from; i != to; ++i) {
        const Entry& known = i->second;
        if (known.Text == text && known.HasMarkup == hasMarkup && known.Box == box && known.Style == style)
            return known.Layout;
    }
    if (entries.size() >= mostKept)
        std::erase_if(entries, [](const auto& entry) { return entry.second.Layout.use_count() == 1; });
    const auto made = hasMarkup ? std::make_shared<const TextLayout>(ParseRichText(text, style, findPicture), box)
                                : std::make_shared<const TextLayout>(text, style, box);
    entries.emplace(hash, Entry{std::string(text), style, box, hasMarkup, made});
    return made;
}

}   // namespace engine::LayoutShelf
