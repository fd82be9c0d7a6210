#include "engine/ui/package/UiKinds.h"

#include "engine/math/Numbers.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/Group.h"
#include "engine/ui/control/Label.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/ProgressBar.h"
#include "engine/ui/control/RichTextField.h"
#include "engine/ui/control/TextInput.h"
#include "engine/ui/control/UiImage.h"

#include <algorithm>
#include <array>
#include <type_traits>

namespace engine {
namespace {

using Setter = UiTemplate::Setter;

// Parses the argument of an operation with one parameter.
template <class T>
T ReadAs(AttributeText& text) {
    if constexpr (std::is_same_v<T, bool>)
        return text.YesNo();
    else if constexpr (std::is_same_v<T, Color>)
        return text.Color();
    else if constexpr (std::is_integral_v<T>)
        return static_cast<T>(ToInt(text.Number()));
    else if constexpr (std::is_arithmetic_v<T>)
        return static_cast<T>(text.Number());
    else
        return std::string(text.Text());
}

template <class T, class Parameter>
Setter SetterOf(void (T::*set)(Parameter), AttributeText& text) {
    return [set, value = ReadAs<Parameter>(text)](UiObject& object) { (static_cast<T&>(object).*set)(value); };
}

// The attribute of an operation. It is only read for objects that have the operation.
template <auto Operation>
Setter Read(AttributeText& text) {
    return SetterOf(Operation, text);
}

// The same with one or two numbers.
template <auto Operation, class T>
Setter PairSetter(AttributeText& text) {
    const std::vector<float> numbers = text.Numbers(1, 2);
    return [x = numbers[0], y = numbers[1]](UiObject& object) { (static_cast<T&>(object).*Operation)(x, y); };
}

// The same with one of several words.
template <auto Operation, class T, class Word>
Setter WordSetter(AttributeText& text, std::initializer_list<std::pair<std::string_view, Word>> words) {
    return [value = text.OneOf<Word>(words)](UiObject& object) { (static_cast<T&>(object).*Operation)(value); };
}

Setter ReadScale(AttributeText& text) {
    const std::vector<float> scale = text.Numbers(1, 2);
    return [x = scale[0], y = scale[1]](UiObject& object) { object.SetScale(x, y); };
}

Setter ReadPivot(AttributeText& text) {
    const std::vector<float> pivot = text.Numbers(2, 2);
    return [x = pivot[0], y = pivot[1]](UiObject& object) { object.SetPivot(x, y); };
}

// Text after "@" is a language key.
template <auto Operation, class T>
Setter TextSetter(AttributeText& text) {
    return [value = std::string(text.Text())](UiObject& object) {
        const bool isKey = value.starts_with('@');
        const std::string shown = isKey ? UiRoot::Get().TextOf(std::string_view(value).substr(1)) : value;
        (static_cast<T&>(object).*Operation)(shown);
    };
}

template <auto Operation, class T>
Setter AddressSetter(AttributeText& text) {
    return [address = text.Text().empty() ? std::string() : text.Address()](UiObject& object) {
        (static_cast<T&>(object).*Operation)(address);
    };
}

template <class Change>
Setter StyleSetter(Change change) {
    return [change](UiObject& object) {
        auto& field = static_cast<TextField&>(object);
        TextStyle style = field.Style();
        change(style);
        field.SetStyle(style);
    };
}

Setter ReadFont(AttributeText& text) {
    float size = 32;
    bool isBold = false;
    FontPtr font;
    for (const std::string_view word : text.Words()) {
        if (const auto number = ParseFloat(word))
            size = *number;
        else if (word == "bold")
            isBold = true;
        else if (font = FindFont(word); font->Name() != word)
            text.Expected("a size, \"bold\" or the name of a font");
    }
    return StyleSetter([=](TextStyle& style) { style.Size = size, style.Bold = isBold, style.Typeface = font; });
}

Setter ReadTextColor(AttributeText& text) {
    const std::vector<std::string_view> words = text.Words();
    const auto top = words.empty() ? std::nullopt : text.FindColor(words.front());
    const auto bottom = words.empty() ? std::nullopt : text.FindColor(words.back());
    if (!top || !bottom || words.size() > 2) text.Expected("one or two colours such as #ffcc00");
    return StyleSetter([top = top.value_or(White), bottom = bottom.value_or(White)](TextStyle& style) {
        style.Top = top, style.Bottom = bottom;
    });
}

Setter ReadOutline(AttributeText& text) {
    const AttributeText::Line line = text.WidthAndColor();
    return StyleSetter([line](TextStyle& style) { style.OutlineWidth = line.Width, style.Outline = line.Color; });
}

Setter ReadShadow(AttributeText& text) {
    const AttributeText::Line line = text.WidthAndColor();
    return StyleSetter([line](TextStyle& style) { style.ShadowY = line.Width, style.Shadow = line.Color; });
}

Setter ReadAlign(AttributeText& text) {
    static constexpr std::pair<std::string_view, Align> across[] = {
        {"left", Align::Start}, {"center", Align::Middle}, {"right", Align::End}};
    static constexpr std::pair<std::string_view, Align> down[] = {
        {"top", Align::Start}, {"middle", Align::Middle}, {"bottom", Align::End}};
    Align x = Align::Start, y = Align::Start;
    for (const std::string_view word : text.Words()) {
        const auto is = [&](const auto& known) { return known.first == word; };
        const auto inX = std::find_if(std::begin(across), std::end(across), is);
        const auto inY = std::find_if(std::begin(down), std::end(down), is);
        if (inX != std::end(across))
            x = inX->second;
        else if (inY != std::end(down))
            y = inY->second;
        else
            text.Expected("left, center, right, top, middle or bottom");
    }
    return [=](UiObject& object) { static_cast<TextField&>(object).SetAlign(x, y); };
}

Setter ReadTooLong(AttributeText& text) {
    return WordSetter<&TextField::SetShrinking, TextField, bool>(text, {{"shrink", true}, {"cut", false}});
}

Setter ReadFit(AttributeText& text) {
    using Fit = Loader::Fit;
    return WordSetter<&Loader::SetFit, Loader, Fit>(
        text, {{"keep", Fit::KeepShape}, {"stretch", Fit::Stretch}, {"none", Fit::None}});
}

Setter ReadFrom(AttributeText& text) {
    using Way = Loader::FillWay;
    return WordSetter<&Loader::SetFill, Loader, Way>(text, {{"left", Way::LeftToRight},
                                                            {"right", Way::RightToLeft},
                                                            {"top", Way::TopToBottom},
                                                            {"bottom", Way::BottomToTop},
                                                            {"clock", Way::Clockwise}});
}

Setter ReadLine(AttributeText& text) {
    const AttributeText::Line line = text.WidthAndColor();
    return [line](UiObject& object) { static_cast<Graph&>(object).SetLine(line.Width, line.Color); };
}

Setter ReadCorners(AttributeText& text) {
    const std::vector<float> r = text.Numbers(1, 4);
    return [corners = std::array{r[0], r[1], r[2], r[3]}](UiObject& object) {
        static_cast<Graph&>(object).SetCorners(corners);
    };
}

Setter ReadGroupSide(AttributeText& text) {
    using Side = Group::Side;
    return WordSetter<&Group::SetSide, Group, Side>(
        text, {{"middle", Side::Middle}, {"start", Side::Start}, {"end", Side::End}});
}

// "status=red tab=0"
Setter ReadPage(AttributeText& text) {
    std::vector<std::pair<std::string, std::string>> pages;
    for (const std::string_view word : text.Words()) {
        const size_t equals = word.find('=');
        if (equals == std::string_view::npos)
            text.Expected("controller=page");
        else
            pages.emplace_back(word.substr(0, equals), word.substr(equals + 1));
    }
    return [pages](UiObject& object) {
        for (const auto& [name, page] : pages) {
            Controller& controller = static_cast<UiComponent&>(object).GetController(name);
            if (const auto index = ParseInt(page))
                controller.SetIndex(*index);
            else
                controller.SetPage(page);
        }
    };
}

Setter ReadScroll(AttributeText& text) {
    const int way = text.OneOf<int>({{"no", -1}, {"down", 0}, {"right", 1}, {"both", 2}});
    return [way](UiObject& object) {
        if (way >= 0) static_cast<UiComponent&>(object).SetScrolling(static_cast<ScrollPane::Direction>(way));
    };
}

Setter ReadCheck(AttributeText& text) {
    const auto mode = text.YesNo() ? Button::Mode::Check : Button::Mode::Usual;
    return [mode](UiObject& object) { static_cast<Button&>(object).SetMode(mode); };
}

Setter ReadTab(AttributeText& text) {
    const size_t equals = std::min(text.Text().find('='), text.Text().size());
    if (equals == text.Text().size()) text.Expected("controller=page");
    return [controller = std::string(text.Text().substr(0, equals)),
            page = std::string(text.Text().substr(std::min(equals + 1, text.Text().size())))](UiObject& object) {
        static_cast<Button&>(object).SetTab(controller, page);
    };
}

template <List::Flow Flow>
Setter ReadFlow(AttributeText& text) {
    const int perLine = text.Text() == "auto" ? 0 : ToInt(text.Number());
    return [perLine](UiObject& object) { static_cast<List&>(object).SetFlow(Flow, perLine); };
}

Setter ReadListSide(AttributeText& text) {
    return WordSetter<&List::SetSide, List, float>(text, {{"start", 0.f}, {"middle", 0.5f}, {"end", 1.f}});
}

template <class T>
UiPtr<> Make() {
    return MakeUi<T>();
}

template <Group::Arrangement Arrangement>
UiPtr<> MakeGroup() {
    auto group = MakeUi<Group>();
    group->Arrange(Arrangement);
    return group;
}

UiPtr<> MakeWindowContent() {
    auto content = MakeUi<UiComponent>();
    content->SetOpaque(true);
    return content;
}

// clang-format off

const UiKind objectKind{"object", nullptr, nullptr, {
    {"alpha", "1", "opacity, 0 to 1", Read<&UiObject::SetAlpha>},
    {"scale", "1", "one number, or one for each axis; a row keeps the room of its full size", ReadScale},
    {"rotation", "0", "degrees, clockwise", Read<&UiObject::SetRotation>},
    {"pivot", "0.5 0.5", "the point it scales and turns about, as fractions of its size", ReadPivot},
    {"visible", "yes", "yes or no", Read<&UiObject::SetVisible>},
    {"touchable", "yes", "no: touches pass through it", Read<&UiObject::SetTouchable>},
    {"grey", "no", "yes: drawn without colours", Read<&UiObject::SetGreyed>},
    {"enabled", "yes", "no: grey and untouchable", Read<&UiObject::SetEnabled>},
    {"draggable", "no", "yes: follows the finger", Read<&UiObject::SetDraggable>},
    {"order", "0", "above 0: drawn over all siblings that have none", Read<&UiObject::SetSortingOrder>}}};

const UiKind textKind{"text", &objectKind, Make<TextField>, {
    {"text", "", "the text itself; \"@Key\" takes it from the language table", TextSetter<&TextField::SetText, TextField>},
    {"font", "32", "size, then \"bold\" and the name of a font if you like: \"44 bold\"", ReadFont},
    {"color", "#ffffff", "one colour, or two for a gradient from top to bottom", ReadTextColor},
    {"outline", "0", "width and colour: \"4 #5a2a00\"", ReadOutline},
    {"shadow", "0", "how far down it falls, and its colour: \"3 black/50\"", ReadShadow},
    {"align", "left top", "left, center or right, and top, middle or bottom", ReadAlign},
    {"linegap", "0", "between lines", Read<&TextField::SetLineGap>},
    {"toolong", "shrink", "shrink: a smaller font; cut: ends with …", ReadTooLong}}};

const UiKind richTextKind{"richtext", &textKind, Make<RichTextField>, {}};

const UiKind inputKind{"input", &textKind, Make<TextInput>, {
    {"prompt", "", "shown while nothing is typed; \"@Key\" as in text", TextSetter<&TextInput::SetPrompt, TextInput>},
    {"max", "0", "maximum number of characters; 0: any number", Read<&TextInput::SetMaxLength>},
    {"password", "no", "yes: shows dots", Read<&TextInput::SetPassword>}}};

const UiKind loaderKind{"loader", &objectKind, Make<Loader>, {
    {"picture", "", "a picture or component by name, or an emoji", AddressSetter<&Loader::SetAddress, Loader>},
    {"tint", "#ffffff", "multiplies the colours", Read<&Loader::SetTint>},
    {"fit", "keep", "keep its shape, stretch to the size, or none", ReadFit},
    {"amount", "1", "how much of it is shown, 0 to 1", Read<&Loader::SetAmount>},
    {"from", "left", "the side where a part begins: left, right, top, bottom, or clock", ReadFrom}}};

const UiKind imageKind{"image", &loaderKind, Make<UiImage>, {
    {"fit", "stretch", "as of a loader", ReadFit}}};

const UiKind graphKind{"graph", &objectKind, Make<Graph>, {
    {"color", "#00000000", "fills the rectangle", Read<&Graph::SetFill>},
    {"line", "0", "width and colour of the border: \"3 #ffffff\"", ReadLine},
    {"corners", "0", "radius of all corners, or four from the upper left one clockwise", ReadCorners}}};

const UiKind groupKind{"group", &objectKind, Make<Group>, {}};

const UiKind rowKind{"row", &groupKind, MakeGroup<Group::Arrangement::Row>, {
    {"gap", "0", "between members", PairSetter<&Group::SetGap, Group>},
    {"side", "middle", "start, middle or end: where smaller members stand", ReadGroupSide}}};

const UiKind columnKind{"column", &groupKind, MakeGroup<Group::Arrangement::Column>, rowKind.Attributes};

const UiKind gridKind{"grid", &groupKind, MakeGroup<Group::Arrangement::Grid>, {
    {"gap", "0", "one number, or one for each axis", PairSetter<&Group::SetGap, Group>},
    {"columns", "1", "how many members stand side by side", Read<&Group::SetColumns>}}};

const UiKind componentKind{"component", &objectKind, Make<UiComponent>, {
    {"title", "", "text of its part \"title\"; \"@Key\" as in text", TextSetter<&UiObject::SetTitle, UiObject>},
    {"icon", "", "picture of its part \"icon\"", AddressSetter<&UiObject::SetIcon, UiObject>},
    {"page", "", "pages of its controllers: \"status=red tab=0\"", ReadPage},
    {"opaque", "no", "yes: blocks touches to the parts below", Read<&UiComponent::SetOpaque>},
    {"clip", "no", "yes: shows nothing outside of its area", Read<&UiComponent::SetClipped>},
    {"scroll", "no", "down, right or both: scrolls what is larger than its area", ReadScroll}}};

const UiKind windowKind{"window", &componentKind, MakeWindowContent, {}};

const UiKind labelKind{"label", &componentKind, Make<Label>, {}};

const UiKind buttonKind{"button", &componentKind, Make<Button>, {
    {"selected", "no", "yes: looks selected", Read<&Button::SetSelected>},
    {"check", "no", "yes: a tap selects it, the next one unselects it", ReadCheck},
    {"tab", "", "the page that a tap shows: \"tab=frames\"; selected while it is shown", ReadTab},
    {"sound", "", "of a tap; none: silent", Read<&Button::SetSound>}}};

const UiKind progressKind{"progress", &componentKind, Make<ProgressBar>, {
    {"value", "0", "its part \"bar\" is as long as value / max", Read<&ProgressBar::SetValue>},
    {"max", "100", "the value of a full bar", Read<&ProgressBar::SetMax>},
    {"upright", "no", "yes: grows from the bottom", Read<&ProgressBar::SetUpright>},
    {"reversed", "no", "yes: grows from the other end", Read<&ProgressBar::SetReversed>},
    {"slides", "no", "yes: a slider, whose value a finger sets", Read<&ProgressBar::SetSliding>}}};

const UiKind listKind{"list", &componentKind, Make<List>, {
    {"gap", "0", "between items: one number, or one for each axis", PairSetter<&List::SetGap, List>},
    {"columns", "1", "items side by side, the lines follow downwards; auto: as many as fit", ReadFlow<List::Flow::Down>},
    {"rows", "1", "items one below the other, the lines follow to the right; auto: as many as fit", ReadFlow<List::Flow::Right>},
    {"side", "start", "start, middle or end: where a line stands that is shorter than the list", ReadListSide},
    {"virtual", "no", "yes: only the items in view exist; for hundreds of rows", Read<&List::SetVirtual>},
    {"paged", "no", "yes: comes to rest page by page", Read<&List::SetPaged>},
    {"count", "0", "items to begin with, to see how it looks", Read<&List::SetCount>}}};

// clang-format on

}   // namespace

const UiAttribute* UiKind::Find(std::string_view attribute) const {
    for (const UiKind* kind = this; kind; kind = kind->Base)
        for (const UiAttribute& known : kind->Attributes)
            if (known.Name == attribute) return &known;
    return nullptr;
}

bool UiKind::IsA(std::string_view element) const {
    for (const UiKind* kind = this; kind; kind = kind->Base)
        if (kind->Element == element) return true;
    return false;
}

const std::vector<const UiKind*>& UiKind::All() {
    static const std::vector<const UiKind*> all{&objectKind, &windowKind,   &componentKind, &buttonKind, &labelKind,
                                                &textKind,   &richTextKind, &inputKind,     &imageKind,  &loaderKind,
                                                &graphKind,  &listKind,     &progressKind,  &groupKind,  &rowKind,
                                                &columnKind, &gridKind};
    return all;
}

const UiKind* UiKind::Get(std::string_view element) {
    for (const UiKind* kind : All())
        if (kind->Element == element && kind->Make) return kind;
    return nullptr;
}

}   // namespace engine
