#include "engine/draw/text/Font.h"

#include "engine/core/PerRun.h"
#include "engine/draw/text/FontFace.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <filesystem>
#include <map>

namespace engine {
namespace {

const std::filesystem::path folder = "/usr/share/fonts";

// The properties of a multi-code-point character that the font look-up needs.
struct Cluster {
    std::u32string Characters;   // without those that only steer the others
    bool IsEmoji = false;

    explicit Cluster(std::string_view text) {
        const auto length = static_cast<int32_t>(text.size());
        for (int32_t i = 0; i < length;) {
            UChar32 character;
            U8_NEXT_OR_FFFD(text.data(), i, length, character);
            if (character == 0xfe0f)
                IsEmoji = true;
            else if (character == 0xfe0e)
                IsEmoji = false;
            else if (u_hasBinaryProperty(character, UCHAR_EMOJI_PRESENTATION))
                IsEmoji = true;
            if (!u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
                Characters.push_back(static_cast<char32_t>(character));
        }
    }
};

FontFace* Find(const std::vector<FontFace*>& faces, const Cluster& cluster) {
    if (cluster.Characters.empty()) return nullptr;
    const auto hasFirst = [&](const FontFace* face) { return face->Has(cluster.Characters[0]); };
    const auto hasAll = [&](const FontFace* face) {
        return std::all_of(cluster.Characters.begin(), cluster.Characters.end(),
                           [&](char32_t character) { return face->Has(character); });
    };
    const auto colored = [&](const FontFace* face) { return face->IsColored() && hasFirst(face); };
    auto found = cluster.IsEmoji ? std::find_if(faces.begin(), faces.end(), colored) : faces.end();
    if (found == faces.end()) found = std::find_if(faces.begin(), faces.end(), hasAll);
    if (found == faces.end()) found = std::find_if(faces.begin(), faces.end(), hasFirst);
    return found == faces.end() ? nullptr : *found;
}

using Fonts = std::map<std::string, FontPtr, std::less<>>;

// They stay from run to run; the choice among them does not.
Fonts& AllFonts() {
    static Fonts fonts = [] {
        const FontPtr font = MakeNotoFont("Default");
        return Fonts{{font->Name(), font}};
    }();
    return fonts;
}
PerRun<FontPtr> chosen;

}   // namespace

Font::Font(std::string name, std::vector<File> files) : _name(std::move(name)) {
    const auto open = [](const std::string& file) { return FontFace::Open(folder / file); };
    for (const File& file : files) {
        FontFace* const regular = open(file.Regular);
        FontFace* const bold = file.Bold.empty() ? regular : open(file.Bold);
        if (regular || bold) {
            _regular.push_back(regular ? regular : bold);
            _bold.push_back(bold ? bold : regular);
        }
    }
    if (_regular.empty()) _regular = _bold = {FontFace::Open({})};
}

Font::~Font() = default;

FontFace& Font::FaceFor(std::string_view cluster, bool bold) const {
    FontFace* const face = Find(bold ? _bold : _regular, Cluster(cluster));
    return face ? *face : FirstFace(bold);
}

FontFace& Font::FirstFace(bool bold) const { return *(bold ? _bold : _regular).front(); }

float Font::Ascent() const { return _regular.front()->Ascent(); }
float Font::Descent() const { return _regular.front()->Descent(); }

FontPtr MakeNotoFont(std::string name, std::vector<Font::File> files) {
    const std::string noto = "truetype/noto/Noto", cjk = "opentype/noto/NotoSansCJK";
    files.insert(files.end(), {{noto + "Sans-Regular.ttf", noto + "Sans-Bold.ttf"},
                               {noto + "SansThai-Regular.ttf", noto + "SansThai-Bold.ttf"},
                               {cjk + "-Regular.ttc#2", cjk + "-Bold.ttc#2"},
                               {noto + "ColorEmoji.ttf", {}},
                               {noto + "SansSymbols-Regular.ttf", noto + "SansSymbols-Bold.ttf"},
                               {noto + "SansSymbols2-Regular.ttf", {}}});
    return std::make_shared<const Font>(std::move(name), std::move(files));
}

FontPtr FindFont(std::string_view name) {
    const auto lock = LockFonts();
    const Fonts& fonts = AllFonts();
    const auto found = fonts.find(name);
    if (found != fonts.end()) return found->second;
    return *chosen ? *chosen : fonts.find("Default")->second;
}

void AddFont(FontPtr font) {
    const auto lock = LockFonts();
    AllFonts().insert_or_assign(font->Name(), font);
}

void SetDefaultFont(std::string_view name) {
    const auto lock = LockFonts();
    *chosen = FindFont(name);
}

}   // namespace engine
