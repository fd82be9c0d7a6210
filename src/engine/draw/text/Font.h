#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class FontFace;

// A typeface for all our languages: an ordered list of files, where each character comes from the first file that has
// it. Colour emoji, with their joined forms and flags, are found in the same way.
class Font {
public:
    // Files below the system's font folder, or whole paths; `Bold` may be empty. A missing file is logged once, and the
    // others serve.
    struct File {
        std::string Regular, Bold;
    };
    Font(std::string name, std::vector<File> files);
    ~Font();

    const std::string& Name() const { return _name; }

    // Returns the face for a visible character (`cluster`, which may be several code points). A character that no file
    // has is shown as an empty box.
    FontFace& FaceFor(std::string_view cluster, bool bold) const;
    FontFace& FirstFace(bool bold) const;

    // Heights above and below the baseline for size 1, the same for every language.
    float Ascent() const;
    float Descent() const;

private:
    std::string _name;
    std::vector<FontFace*> _regular, _bold;
};
using FontPtr = std::shared_ptr<const Font>;

// The system's Noto fonts as one font for all languages, after those that are to come first. Chinese characters have
// their simplified forms.
FontPtr MakeNotoFont(std::string name, std::vector<Font::File> first = {});

// Finds a font by name. An unknown or empty name returns the default font.
FontPtr FindFont(std::string_view name = {});
void AddFont(FontPtr font);
void SetDefaultFont(std::string_view name);

}   // namespace engine
