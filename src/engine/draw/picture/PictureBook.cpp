/*
 * Keeps pictures and colours in two maps by name, fills them from XML texts and answers lookups in
 * them. Elements are handled in the order of the text and ReadPicture gets the book itself, so
 * what a picture looks up there must have been read before it. ReadFolder sorts its files and
 * hands them to Read one by one, which keeps that order the same from run to run. A PictureError
 * carries an offset into the text; Read catches it per element, logs it as a line number and goes
 * on with the next element.
 */
#include "engine/draw/picture/PictureBook.h"

#include "engine/core/Log.h"
#include "engine/draw/picture/PictureReader.h"
#include "engine/storage/Files.h"
#include "engine/text/Parse.h"

#include <algorithm>
#include <filesystem>

namespace engine {
namespace {

// Gives each layer that names a <style> of its file the attributes of that style which it doesn't set itself.
void ApplyStyles(const pugi::xml_node& picture) {
    for (pugi::xml_node layer : picture.children()) {
        const pugi::xml_attribute name = layer.attribute("style");
        if (!name) continue;
        // The search covers the whole parent element, so a style may stand below the pictures that
        // use it.
        const pugi::xml_node style = picture.parent().find_child_by_attribute("style", "name", name.value());
        if (!style)
            throw PictureError(fmt::format("expected a <style> of this file, not \"{}\"", name.value()),
                               layer.offset_debug());
        layer.remove_attribute(name);
        // What the layer sets itself wins. The style's own name is left out, or it would turn up
        // as an attribute of the layer.
        for (const pugi::xml_attribute& attribute : style.attributes())
            if (std::string_view(attribute.name()) != "name" && !layer.attribute(attribute.name()))
                layer.append_copy(attribute);
    }
}

}   // namespace

void PictureBook::Read(std::string_view xml, const std::string& file) {
    const auto complain = [&](ptrdiff_t offset, std::string_view expected) {
        const auto end = xml.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(xml));
        Log(LogLevel::Error, file, ":", std::count(xml.begin(), end, '\n') + 1, ": ", expected);
    };
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
    pugi::xml_node root = document.child("pictures");
    if (!parsed) {
        complain(parsed.offset, fmt::format("expected well-formed XML: {}", parsed.description()));
        root.remove_child(root.last_child());   // the element with the error; everything before it is complete
    }
    // Text that failed to parse has been logged already, so a missing root is reported here just
    // for well-formed text. The loop below then runs over no children.
    if (!root && parsed) complain(0, "expected <pictures> around everything");

    for (const pugi::xml_node& node : root.children()) {
        const std::string_view kind = node.name();
        try {
            if (kind == "color") {
                // The value goes through FindColor too, so a colour can build on one read earlier,
                // such as "gold/50".
                const auto color = FindColor(node.attribute("value").value());
                const std::string name = node.attribute("name").value();
                if (!color || name.empty())
                    throw PictureError("expected <color name=\"…\" value=\"#rrggbb\"/>", node.offset_debug());
                _colors.insert_or_assign(name, *color);
            } else if (kind == "picture" || kind == "panel") {
                // This must come before ReadPicture, which then finds the attributes of the style
                // on the layers themselves.
                ApplyStyles(node);
                PicturePtr picture = ReadPicture(node, *this);
                // A later picture of the same name replaces the earlier one. Whoever still holds
                // the earlier pointer keeps that picture alive.
                _pictures.insert_or_assign(picture->Name(), picture);
            } else if (kind != "style") {
                throw PictureError(fmt::format("expected <picture>, <panel>, <color> or <style>, not <{}>", kind),
                                   node.offset_debug());
            }
        } catch (const PictureError& error) {
            complain(error.Offset, error.what());
        }
    }
}

void PictureBook::ReadFolder(const std::string& folder) {
    std::vector<std::string> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error))
        if (entry.path().extension() == ".xml") files.push_back(entry.path().string());
    if (error) Log(LogLevel::Error, folder, ": expected a folder of pictures: ", error.message());
    // The file system promises no order. Sorting decides which file wins when a name occurs twice
    // and which entries are there for later files.
    std::ranges::sort(files);
    for (const std::string& file : files) {
        const Result<std::string> text = ReadFile(file);
        if (text)
            Read(*text, file);
        else
            Log(LogLevel::Error, text.Error());
    }
}

PicturePtr PictureBook::Find(std::string_view name) const {
    const auto found = _pictures.find(name);
    return found == _pictures.end() ? nullptr : found->second;
}

std::vector<PicturePtr> PictureBook::All() const {
    std::vector<PicturePtr> all;
    for (const auto& [name, picture] : _pictures) all.push_back(picture);
    return all;
}

// The fixed words are tested before the book, so a colour stored as "white" is not reached. Names
// in the book in turn come before Color::Parse.
std::optional<Color> PictureBook::FindColor(std::string_view text) const {
    const size_t slash = text.find('/');
    // "gold/50" looks up "gold" and fades it by 0.5. A percentage above 100 counts as 100, one
    // below 0 as 0; an unknown colour or a malformed number gives no colour.
    if (slash != std::string_view::npos) {
        const auto color = FindColor(text.substr(0, slash));
        const auto percent = ParseInt(text.substr(slash + 1));
        if (!color || !percent) return {};
        return color->Faded(static_cast<float>(std::clamp(*percent, 0, 100)) / 100);
    }
    if (text == "white") return White;
    if (text == "black") return Black;
    if (text == "none") return Transparent;
    if (const auto found = _colors.find(text); found != _colors.end()) return found->second;
    return Color::Parse(text);
}

}   // namespace engine
