#include "engine/ui/package/PackageReader.h"

#include "engine/ui/package/ComponentReader.h"
#include "engine/ui/package/UiPackage.h"

#include <algorithm>
#include <cctype>
#include <set>

namespace engine {
namespace {

constexpr float windowWidth = 1080, windowHeight = 1920;

class PackageReader {
public:
    PackageReader(PackageContent& content, std::string_view text, const std::string& file)
        : _content(content), _source(text), _file(file), _package(content, text, file) {}

    void Read();

private:
    void ReadPictures(pugi::xml_node root);
    void ListComponents(pugi::xml_node root);
    void ReadStyle(pugi::xml_node node);
    void FindBase(pugi::xml_node node, UiTemplate& made);
    void ReadInOrder(pugi::xml_node node);
    void ReadUsed(pugi::xml_node node);
    void ReadComponent(pugi::xml_node node, UiTemplate& made);
    void DropRecursion();
    bool Contains(const UiTemplate& made, std::set<const UiTemplate*>& above) const;

    bool AddItem(pugi::xml_node node, const std::string& name);

    PackageContent& _content;
    std::string_view _source;
    const std::string& _file;
    PackageText _package;
    OrderedMap<std::string, pugi::xml_node> _unread;
};

void PackageReader::Read() {
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_buffer(_source.data(), _source.size());
    // The parser keeps everything before an error in the XML.
    if (!parsed)
        _package.ReportLine(_package.LineAt(static_cast<size_t>(parsed.offset)),
                            "expected well-formed XML: ", parsed.description());
    const pugi::xml_node root = document.child("package");
    if (!root && parsed) _package.ReportLine(1, "expected <package> around everything");

    ReadPictures(root);
    ListComponents(root);
    for (const pugi::xml_node node : root.children("style")) ReadStyle(node);
    while (!_unread.empty()) ReadInOrder(_unread.begin()->Value);
    DropRecursion();
}

bool PackageReader::AddItem(pugi::xml_node node, const std::string& name) {
    if (std::find(_content.Items.begin(), _content.Items.end(), name) == _content.Items.end()) {
        _content.Items.push_back(name);
        return true;
    }
    _package.Report(node, "there are two items \"", name, "\" in this package");
    return false;
}

// The format is that of PictureBook, which also holds the shared pictures. It is given only this part of the file,
// after enough empty lines to keep the line numbers.
void PackageReader::ReadPictures(pugi::xml_node root) {
    const pugi::xml_node node = root.child("pictures");
    if (!node) return;
    const PackageContent* common = _content.Name == UiPackage::Common ? nullptr : _package.Common();
    _content.Pictures = common && !common->Pictures.All().empty() ? common->Pictures : UiPackage::Pictures();
    const size_t begin = static_cast<size_t>(node.offset_debug()) - 1;
    const size_t end = std::min(_source.find("</pictures>", begin), _source.size());
    std::string pictures(_package.LineAt(begin) - 1, '\n');
    pictures += _source.substr(begin, end - begin);
    _content.Pictures.Read(pictures + "</pictures>", _file);
    for (const pugi::xml_node picture : node.children())
        if (picture.type() == pugi::node_element && std::string_view(picture.name()) != "color")
            AddItem(picture, picture.attribute("name").value());
    if (const pugi::xml_node second = node.next_sibling("pictures"))
        _package.Report(second, "expected one <pictures> for the whole package");
}

namespace {

bool IsName(std::string_view word) { return !word.empty() && std::isupper(static_cast<unsigned char>(word[0])); }

}   // namespace

// Names first: a component may use others that are written further down.
void PackageReader::ListComponents(pugi::xml_node root) {
    for (const pugi::xml_node node : root.children()) {
        const std::string_view element = node.name();
        if (node.type() != pugi::node_element || element == "pictures" || element == "style") continue;
        const UiKind* kind = UiKind::Get(element);
        const std::string name = node.attribute("name").value();
        if (!IsName(element) && (!kind || !kind->IsComponent() || kind->Element == "list")) {
            _package.Report(
                node, "expected <window>, <component>, <button>, <label>, <progress>, <style> or <pictures>, not <",
                element, ">");
        } else if (!IsName(name) || name.find_first_of("./ ") != std::string::npos) {
            _package.Report(node, "expected a name that begins with a capital letter, not \"", name, "\"");
        } else if (AddItem(node, name)) {
            auto made = std::make_shared<UiTemplate>();
            made->Kind = kind ? kind : UiKind::Get("component");
            _content.Components.Add(name, std::move(made));
            _unread.Set(name, node);
        }
    }
}

void PackageReader::ReadUsed(pugi::xml_node node) {
    for (const std::string_view used : {node.name(), node.attribute("item").value()})
        if (const pugi::xml_node* other = _unread.Find(used)) ReadInOrder(*other);
    for (const pugi::xml_node inner : node.children()) ReadUsed(inner);
}

// Whatever a component is made of is read before it.
void PackageReader::ReadInOrder(pugi::xml_node node) {
    const std::string name = node.attribute("name").value();
    _unread.Remove(name);
    ReadUsed(node);
    ReadComponent(node, **_content.Components.Find(name));
}

void PackageReader::ReadStyle(pugi::xml_node node) {
    const std::string name = node.attribute("name").value();
    PackageContent::Style style;
    for (const pugi::xml_attribute attribute : node.attributes())
        if (std::string_view(attribute.name()) != "name")
            style.Attributes.emplace_back(attribute.name(), attribute.value());
    if (name.empty())
        _package.Report(node, "expected name=\"…\" in <style>");
    else if (!_content.Styles.Add(name, std::move(style)))
        _package.Report(node, "there are two styles \"", name, "\"");
}

void PackageReader::ReadComponent(pugi::xml_node node, UiTemplate& made) {
    ElementText element(_package, node);
    made.Origin = _content.Name + "/" + *element.Take("name");
    if (IsName(node.name())) FindBase(node, made);
    const UiPlacement placement = TakePlacement(element);
    const bool isWindow = made.Kind->Element == "window";
    if (isWindow) made.Width = windowWidth, made.Height = windowHeight;
    if (placement.X.Size.IsGiven) made.Width = placement.X.Size.Units;
    if (placement.Y.Size.IsGiven) made.Height = placement.Y.Size.Units;
    made.FitsParts = made.Width <= 0 && made.Height <= 0;
    ComponentReader reader(_package, made, UiTemplate::WithBases(made.Base));
    reader.Read(node);
    reader.CheckOwnPages(element);
    made.Setters = element.TakeSetters(*made.Kind);
    element.ReportRest(made.Kind, {"name", "style", "size", "width", "height"});
}

// <Button name="GoldButton" …>: all of the other one, and what is written here.
void PackageReader::FindBase(pugi::xml_node node, UiTemplate& made) {
    const auto base = _package.FindComponent(node.name());
    if (!base || base->Origin.empty() || base.get() == &made)
        return _package.Report(node, "there is no component \"", node.name(), "\"",
                               Hint(node.name(), _package.ItemNames()));
    made.Base = base;
    made.Kind = base->Kind;
    made.Width = base->Width, made.Height = base->Height;
}

// A component that contains itself would never end.
void PackageReader::DropRecursion() {
    for (auto& entry : _content.Components) {
        std::set<const UiTemplate*> above;
        if (!Contains(*entry.Value, above)) continue;
        Log(LogLevel::Error, _file, ": the component \"", entry.Key, "\" contains itself");
        entry.Value->Parts.clear();
    }
}

bool PackageReader::Contains(const UiTemplate& made, std::set<const UiTemplate*>& above) const {
    if (!above.insert(&made).second) return true;
    for (const UiTemplate::Part& part : made.Parts)
        for (const auto& inner : part.Inner)
            if (Contains(*inner, above)) return true;
    above.erase(&made);
    return false;
}

}   // namespace

std::shared_ptr<PackageContent> ReadPackage(const std::string& name, std::string_view text, const std::string& file) {
    auto content = std::make_shared<PackageContent>();
    content->Name = name;
    PackageReader(*content, text, file).Read();
    return content;
}

}   // namespace engine
