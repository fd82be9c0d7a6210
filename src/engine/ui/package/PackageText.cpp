#include "engine/ui/package/PackageText.h"

#include <algorithm>
#include <cctype>
#include <numeric>

namespace engine {
namespace {

// The edit distance of two words, ignoring case.
int Distance(std::string_view a, std::string_view b) {
    std::vector<int> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 1; i <= a.size(); ++i) {
        int above = std::exchange(row[0], static_cast<int>(i));
        for (size_t j = 1; j <= b.size(); ++j) {
            const int change = above + (std::tolower(a[i - 1]) != std::tolower(b[j - 1]));
            above = row[j];
            row[j] = std::min({change, row[j] + 1, row[j - 1] + 1});
        }
    }
    return row.back();
}

}   // namespace

std::string Hint(std::string_view word, const std::vector<std::string>& known) {
    if (known.empty()) return {};
    const auto nearest = std::min_element(known.begin(), known.end(), [&](const auto& a, const auto& b) {
        return Distance(word, a) < Distance(word, b);
    });
    // Short words that share no letter are no typos of each other.
    const int distance = Distance(word, *nearest), length = static_cast<int>(nearest->size());
    if (distance <= 1 + static_cast<int>(word.size()) / 3 && distance < length)
        return "; did you mean \"" + *nearest + "\"?";
    if (known.size() > 30) return {};
    return fmt::format("; choose from {}", fmt::join(known, ", "));
}

size_t PackageText::LineAt(size_t offset) const {
    return 1 + static_cast<size_t>(std::count(_text.begin(), _text.begin() + std::min(offset, _text.size()), '\n'));
}

size_t PackageText::LineOf(pugi::xml_node node, std::string_view attribute) const {
    const auto offset = static_cast<size_t>(std::max<ptrdiff_t>(node.offset_debug(), 0));
    if (attribute.empty()) return LineAt(offset);
    const size_t end = _text.find('>', offset);
    for (size_t at = _text.find(attribute, offset); at < end; at = _text.find(attribute, at + 1))
        if (std::isspace(static_cast<unsigned char>(_text[at - 1])) &&
            _text.substr(at + attribute.size()).starts_with('='))
            return LineAt(at);
    return LineAt(offset);   // it comes from a style
}

const PackageContent* PackageText::Use(std::string_view package) const {
    if (package == _content.Name) return &_content;
    const auto isKnown = [&](const std::string& used) { return used == package; };
    if (std::none_of(_content.Used.begin(), _content.Used.end(), isKnown)) {
        const std::string name(package);
        if (!UiPackage::Exists(name) || !UiPackage::Load(name)) return nullptr;
        _content.Used.push_back(name);
    }
    return UiPackage::FindContent(package);
}

std::shared_ptr<const UiTemplate> PackageText::FindComponent(std::string_view name) const {
    const size_t point = name.find_first_of("./");
    const PackageContent* common = Common();
    if (point == std::string_view::npos) {
        if (const auto* own = _content.Components.Find(name)) return *own;
        return common ? common->Components.Get(name) : nullptr;
    }
    const std::string_view package = name.substr(0, point);
    const PackageContent* content = Use(package);
    return content ? content->Components.Get(name.substr(point + 1)) : nullptr;
}

const PackageContent::Style* PackageText::FindStyle(std::string_view name) const {
    if (const auto* own = _content.Styles.Find(name)) return own;
    return Common() ? Common()->Styles.Find(name) : nullptr;
}

std::string PackageText::AddressOf(std::string_view name) const {
    if (name.starts_with("ui://")) name.remove_prefix(5);
    const auto isIn = [](const PackageContent* content, std::string_view item) {
        return content && (content->Components.Has(item) || content->Pictures.Find(item));
    };
    const size_t slash = name.find('/');
    if (slash != std::string_view::npos) {
        const std::string_view package = name.substr(0, slash), item = name.substr(slash + 1);
        return isIn(Use(package), item) ? std::string(name) : std::string();
    }
    if (isIn(&_content, name)) return _content.Name + "/" + std::string(name);
    if (isIn(Common(), name)) return fmt::format("{}/{}", UiPackage::Common, name);
    const bool isGlyph = !name.empty() && static_cast<unsigned char>(name.front()) >= 0x80;
    return isGlyph || UiPackage::Pictures().Find(name) ? std::string(name) : std::string();
}

std::optional<Color> PackageText::FindColor(std::string_view text) const {
    if (const auto own = _content.Pictures.FindColor(text)) return own;
    if (const auto shared = Common() ? Common()->Pictures.FindColor(text) : std::nullopt) return shared;
    return UiPackage::Pictures().FindColor(text);
}

std::vector<std::string> PackageText::ItemNames() const {
    std::vector<std::string> names = _content.Items;
    if (const PackageContent* common = Common()) names.insert(names.end(), common->Items.begin(), common->Items.end());
    return names;
}

std::vector<std::string> PackageText::StyleNames() const {
    std::vector<std::string> names = _content.Styles.Keys();
    if (const PackageContent* common = Common())
        for (const auto& entry : common->Styles) names.push_back(entry.Key);
    return names;
}

namespace {

class PackageAttribute final : public AttributeText {
public:
    PackageAttribute(const PackageText& package, pugi::xml_node node, std::string_view name, std::string_view text)
        : _package(package), _node(node), _name(name), _text(text) {}

    std::string_view Text() const override { return _text; }

    void Expected(std::string_view what) override {
        _package.ReportAttribute(_node, _name, "expected ", what, " for \"", _name, "\", not \"", _text, "\"");
    }

    std::optional<engine::Color> FindColor(std::string_view text) const override { return _package.FindColor(text); }

    std::string Address() override {
        const std::string address = _package.AddressOf(_text);
        if (address.empty())
            _package.ReportAttribute(_node, _name, "there is no picture or component \"", _text, "\"",
                                     Hint(_text, _package.ItemNames()));
        return address;
    }

private:
    const PackageText& _package;
    pugi::xml_node _node;
    std::string_view _name, _text;
};

}   // namespace

ElementText::ElementText(const PackageText& package, pugi::xml_node node) : _package(package), _node(node) {
    for (const pugi::xml_attribute attribute : node.attributes())
        _attributes.push_back({attribute.name(), attribute.value()});
    const std::string* name = Take("style");
    if (!name) return;
    const std::string styleName = *name;
    if (const PackageContent::Style* style = package.FindStyle(styleName)) {
        for (const auto& [attribute, text] : style->Attributes)
            if (!Has(attribute)) _attributes.push_back({attribute, text});
    } else {
        Report("style", "there is no style \"", styleName, "\"", Hint(styleName, package.StyleNames()));
    }
}

const std::string* ElementText::Look(std::string_view name) const {
    for (const Written& written : _attributes)
        if (written.Name == name) return &written.Text;
    return nullptr;
}

const std::string* ElementText::Take(std::string_view name) {
    for (Written& written : _attributes) {
        if (written.Name != name) continue;
        written.IsTaken = true;
        return &written.Text;
    }
    return nullptr;
}

void ElementText::Drop(std::string_view name) {
    std::erase_if(_attributes, [&](const Written& written) { return written.Name == name; });
}

float ElementText::Number(std::string_view name, float usual) {
    const std::string* text = Take(name);
    return text ? PackageAttribute(_package, _node, name, *text).Number() : usual;
}

bool ElementText::YesNo(std::string_view name, bool usual) {
    const std::string* text = Take(name);
    return text ? PackageAttribute(_package, _node, name, *text).YesNo() : usual;
}

UiTemplate::Setter ElementText::Read(const UiAttribute& attribute, std::string_view text) const {
    PackageAttribute written(_package, _node, attribute.Name, text);
    return attribute.Read(written);
}

std::vector<UiTemplate::Setter> ElementText::TakeSetters(const UiKind& kind) {
    std::vector<UiTemplate::Setter> setters;
    if (kind.Base) setters = TakeSetters(*kind.Base);
    for (const UiAttribute& attribute : kind.Attributes)
        if (const std::string* text = Take(attribute.Name)) setters.push_back(Read(attribute, *text));
    return setters;
}

ElementText ElementText::Overlaid(const ElementText& over) const {
    ElementText both = over;
    for (const Written& written : _attributes)
        if (!over.Has(written.Name)) both._attributes.push_back({written.Name, written.Text});
    return both;
}

std::vector<std::string> ElementText::Rest() const {
    std::vector<std::string> names;
    for (const Written& written : _attributes)
        if (!written.IsTaken) names.push_back(written.Name);
    return names;
}

void ElementText::ReportRest(const UiKind* kind, std::vector<std::string> others) const {
    for (; kind; kind = kind->Base)
        for (const UiAttribute& known : kind->Attributes) others.emplace_back(known.Name);
    for (const std::string& name : Rest())
        Report(name, "<", _node.name(), "> has no attribute \"", name, "\"", Hint(name, others));
}

const std::vector<std::string>& PlacementNames() {
    static const std::vector<std::string> names{"left", "right", "top",    "bottom", "width", "height",
                                                "size", "fill",  "center", "dx",     "dy"};
    return names;
}

namespace {

UiPlacement::Length ReadLength(const ElementText& element, std::string_view attribute, std::string_view text) {
    const bool isShare = text.ends_with('%');
    const auto number = ParseFloat(isShare ? text.substr(0, text.size() - 1) : text);
    if (!number) {
        element.Report(attribute, "expected a number or a share such as 50% for \"", attribute, "\", not \"", text,
                       "\"");
        return {};
    }
    return isShare ? UiPlacement::Length{0, *number / 100, true} : UiPlacement::Length{*number, 0, true};
}

void CheckAxis(const ElementText& element, const UiPlacement::Axis& axis, std::string_view from, std::string_view to,
               std::string_view size, std::string_view offset) {
    if (axis.From.IsGiven && axis.To.IsGiven && axis.Size.IsGiven)
        element.Report({}, "expected two of ", from, ", ", to, " and ", size, ", not all three");
    if (axis.IsCentered && (axis.From.IsGiven || axis.To.IsGiven))
        element.Report({}, "expected either center or ", from, " and ", to, "; ", offset, " moves what is centred");
    if (axis.Offset.IsGiven && !axis.IsCentered)
        element.Report({}, "expected ", offset, " only with center; use ", from);
}

}   // namespace

UiPlacement TakePlacement(ElementText& element) {
    UiPlacement placement;
    UiPlacement::Axis &x = placement.X, &y = placement.Y;
    if (element.YesNo("fill", false)) x.From.IsGiven = x.To.IsGiven = y.From.IsGiven = y.To.IsGiven = true;
    if (const std::string* size = element.Take("size")) {
        const std::vector<std::string_view> words = SplitWords(*size);
        if (words.size() == 2) {
            x.Size = ReadLength(element, "size", words[0]);
            y.Size = ReadLength(element, "size", words[1]);
        } else {
            element.Report("size", "expected \"width height\" for \"size\", not \"", *size, "\"");
        }
    }
    if (const std::string* way = element.Take("center")) {
        if (*way != "x" && *way != "y" && *way != "both")
            element.Report("center", "expected x, y or both for \"center\", not \"", *way, "\"");
        x.IsCentered = *way != "y";
        y.IsCentered = *way != "x";
    }
    const std::pair<const char*, UiPlacement::Length*> lengths[] = {
        {"left", &x.From}, {"right", &x.To},  {"width", &x.Size},  {"dx", &x.Offset},
        {"top", &y.From},  {"bottom", &y.To}, {"height", &y.Size}, {"dy", &y.Offset}};
    for (const auto& [name, length] : lengths)
        if (const std::string* text = element.Take(name)) *length = ReadLength(element, name, *text);
    CheckAxis(element, x, "left", "right", "width", "dx");
    CheckAxis(element, y, "top", "bottom", "height", "dy");
    return placement;
}

}   // namespace engine
