/*
 * Describes the kinds of UI elements as a table: for each its element name, the kind it builds on,
 * a function that makes the object, and its attributes. An attribute's reader turns the text into
 * a setter once, and that setter can then be applied to objects without the text. Readers that
 * meet a wrong text call Expected and go on with a fallback value. Find and IsA walk from a kind
 * to its bases, so a kind inherits attributes and can replace one by listing it again, while Get
 * looks up a kind by its element name.
 */
#include "engine/ui/UiKinds.h"

#include "engine/ui/Button.h"
#include "engine/ui/Graph.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/List.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/RichTextField.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiRoot.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace engine {

// The words are views and not copies, so they must not outlive the characters behind Text(). An
// empty or blank text gives an empty list.
std::vector<std::string_view> AttributeText::Words() const {
    std::vector<std::string_view> words;
    for (std::string_view rest = Text();;) {
        const size_t begin = rest.find_first_not_of(" \t\n");
        if (begin == std::string_view::npos) return words;
        // The last word has no blank after it, so the search gives npos and the size takes its
        // place. In "44 bold" the first word ends at 2; the rest is " bold", where the second
        // begins at 1 and ends at 5.
        const size_t end = std::min(rest.find_first_of(" \t\n", begin), rest.size());
        words.push_back(rest.substr(begin, end - begin));
        rest.remove_prefix(end);
    }
}

// The result has exactly "most" numbers whatever the text holds, so callers may index it without a
// check. A wrong text gives zeros.
std::vector<float> AttributeText::Numbers(size_t least, size_t most) {
    std::vector<float> numbers;
    for (const std::string_view word : Words()) {
        float number = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        // from_chars stops at the first character it can't use and still reports success, so "3px"
        // is only refused because the end of the word is compared too.
        if (error != std::errc() || end != word.data() + word.size()) break;
        numbers.push_back(number);
    }
    // The loop breaks at the first word that is no number, so fewer numbers than words means that
    // one was wrong: "3 x" gives one number for two words.
    if (numbers.size() != Words().size() || numbers.size() < least || numbers.size() > most) {
        Expected(most == 1       ? "a number"
                 : least == most ? fmt::format("{} numbers", most)
                                 : fmt::format("{} to {} numbers", least, most));
        numbers.clear();
    }
    // The last number fills the missing places: with 1 to 4 allowed, "8 4" becomes 8, 4, 4, 4.
    numbers.resize(most, numbers.empty() ? 0 : numbers.back());
    return numbers;
}

float AttributeText::Number() { return Numbers(1, 1)[0]; }

bool AttributeText::YesNo() { return OneOf<bool>({{"yes", true}, {"no", false}}); }

Color AttributeText::Color() {
    if (const auto color = FindColor(Text())) return *color;
    Expected("a colour such as #ffcc00");
    return kWhite;
}

// Reads "3 #5a2a00" as width 3 and that colour. A lone "0" is the way to write no line at all and
// is accepted without a colour.
AttributeText::Line AttributeText::WidthAndColor() {
    const std::vector<std::string_view> words = Words();
    if (Text() == "0") return {};
    Line line;
    // The colour is only looked for when there are exactly two words, so a missing or an extra
    // word ends in the same complaint as an unknown colour.
    const auto color = words.size() == 2 ? FindColor(words[1]) : std::nullopt;
    if (color) std::from_chars(words[0].data(), words[0].data() + words[0].size(), line.Width);
    if (!color || line.Width <= 0) Expected("a width and a colour, such as \"3 #5a2a00\"");
    line.Color = color.value_or(kWhite);
    return line;
}

namespace {

using Setter = UiTemplate::Setter;

// Text after "@" is a language key.
std::string Resolved(const std::string& text) {
    // Setters call this when they are applied, not when the attribute is read, so the language
    // table is asked anew each time. The first character is cut off: "@Key" asks for "Key".
    return text.starts_with('@') ? UiRoot::Get().TextOf(std::string_view(text).substr(1)) : text;
}

// The common forms of setters. A kind's attributes are only read for objects of that kind.
template <class T, void (T::*Set)(float)>
Setter NumberSetter(AttributeText& text) {
    // The number is parsed while the setter is being made, and the setter keeps just the result.
    // The static_cast checks nothing, so the setter may only be given objects that really are a T.
    return [value = text.Number()](UiObject& object) { (static_cast<T&>(object).*Set)(value); };
}
template <class T, void (T::*Set)(bool)>
Setter YesNoSetter(AttributeText& text) {
    return [value = text.YesNo()](UiObject& object) { (static_cast<T&>(object).*Set)(value); };
}
template <class T, void (T::*Set)(Color)>
Setter ColorSetter(AttributeText& text) {
    return [value = text.Color()](UiObject& object) { (static_cast<T&>(object).*Set)(value); };
}
// Takes the field's present style, changes some of it and sets the whole again. So font, colour,
// outline and shadow can be applied in any order without wiping out one another, as long as each
// change touches only its own members.
template <class Change>
Setter StyleSetter(Change change) {
    return [change](UiObject& object) {
        auto& field = static_cast<TextField&>(object);
        TextStyle style = field.Style();
        change(style);
        field.SetStyle(style);
    };
}

// Gives every class a maker of the same plain signature, which is what the table stores.
template <class T>
UiPtr<> MakeKind() {
    return MakeUi<T>();
}
// The arrangement is a template argument because a plain function can't carry a captured value.
// Row, column and grid thus are three makers for one class.
template <Group::Arrangement Arrangement>
UiPtr<> MakeGroup() {
    auto group = MakeUi<Group>();
    group->Arrange(Arrangement);
    return group;
}

// The root of all kinds: it has no base, which ends the walks in Find and IsA, and no maker, so
// Get never returns it.
const UiKind objectKind{
    "object",
    nullptr,
    nullptr,
    {{"alpha", "1", "opacity, 0 to 1", NumberSetter<UiObject, &UiObject::SetAlpha>},
     {"scale", "1", "one number, or one for each axis",
      [](AttributeText& text) -> Setter {
          // One number serves both axes, since Numbers repeats it: "2" gives 2 and 2.
          const std::vector<float> scale = text.Numbers(1, 2);
          return [x = scale[0], y = scale[1]](UiObject& object) { object.SetScale(x, y); };
      }},
     {"rotation", "0", "degrees, clockwise", NumberSetter<UiObject, &UiObject::SetRotation>},
     {"pivot", "0.5 0.5", "the point it scales and turns about, as fractions of its size",
      [](AttributeText& text) -> Setter {
          const std::vector<float> pivot = text.Numbers(2, 2);
          return [x = pivot[0], y = pivot[1]](UiObject& object) { object.SetPivot(x, y); };
      }},
     {"visible", "yes", "yes or no", YesNoSetter<UiObject, &UiObject::SetVisible>},
     {"touchable", "yes", "no: fingers reach what lies below", YesNoSetter<UiObject, &UiObject::SetTouchable>},
     {"grey", "no", "yes: drawn without colours", YesNoSetter<UiObject, &UiObject::SetGreyed>},
     {"enabled", "yes", "no: grey and untouchable", YesNoSetter<UiObject, &UiObject::SetEnabled>},
     {"draggable", "no", "yes: follows the finger", YesNoSetter<UiObject, &UiObject::SetDraggable>},
     {"order", "0", "above 0: drawn over all siblings that have none", [](AttributeText& text) -> Setter {
          // The cast drops the fraction, so 1.9 becomes 1 and 0.5 becomes 0, which counts as no
          // order.
          return [order = static_cast<int>(text.Number())](UiObject& object) { object.SetSortingOrder(order); };
      }}}};

const UiKind textKind{
    "text",
    &objectKind,
    MakeKind<TextField>,
    {{"text", "", "the text itself; \"@Key\" takes it from the language table",
      [](AttributeText& text) -> Setter {
          // The setter needs its own copy of the text, as it may run long after the attribute was
          // read.
          return [value = std::string(text.Text())](UiObject& object) {
              static_cast<TextField&>(object).SetText(Resolved(value));
          };
      }},
     {"font", "32", "size, then \"bold\" and the name of a font if you like: \"44 bold\"",
      [](AttributeText& text) -> Setter {
          // The words may come in any order: a number is the size, "bold" is itself, and any other
          // word is looked up as a font. All three are set together, so "bold" alone also brings
          // the size back to 32 and drops an earlier typeface.
          float size = 32;
          bool isBold = false;
          FontPtr font;
          for (const std::string_view word : text.Words()) {
              const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), size);
              if (error == std::errc() && end == word.data() + word.size()) continue;
              if (word == "bold")
                  isBold = true;
              else
                  font = FindFont(word);
          }
          return StyleSetter([=](TextStyle& style) { style.Size = size, style.Bold = isBold, style.Typeface = font; });
      }},
     {"color", "#ffffff", "one colour, or two for a gradient from top to bottom",
      [](AttributeText& text) -> Setter {
          std::array<Color, 2> colors{kWhite, kWhite};
          const std::vector<std::string_view> words = text.Words();
          for (size_t i = 0; i < 2 && !words.empty(); ++i) {
              // With a single colour the index stays at 0 for both rounds, so top and bottom get
              // the same one. An empty text skips the loop and leaves both white.
              const auto color = text.FindColor(words[std::min(i, words.size() - 1)]);
              if (!color) text.Expected("one or two colours such as #ffcc00");
              colors[i] = color.value_or(kWhite);
          }
          return StyleSetter([=](TextStyle& style) { style.Top = colors[0], style.Bottom = colors[1]; });
      }},
     {"outline", "0", "width and colour: \"4 #5a2a00\"",
      [](AttributeText& text) -> Setter {
          const AttributeText::Line line = text.WidthAndColor();
          // For the lone "0" the default values of Line are written, which replaces an outline set
          // before.
          return StyleSetter([=](TextStyle& style) { style.OutlineWidth = line.Width, style.Outline = line.Color; });
      }},
     {"shadow", "0", "how far down it falls, and its colour: \"3 black/50\"",
      [](AttributeText& text) -> Setter {
          const AttributeText::Line line = text.WidthAndColor();
          // The width of the line serves as the distance downwards here, so a shadow is written
          // just like an outline.
          return StyleSetter([=](TextStyle& style) { style.ShadowY = line.Width, style.Shadow = line.Color; });
      }},
     {"align", "left top", "left, center or right, and top, middle or bottom",
      [](AttributeText& text) -> Setter {
          // Each word changes only its own axis, and an axis without a word stays at the start:
          // "right" alone means right and top. Of two words for one axis the later one wins.
          Align x = Align::Start, y = Align::Start;
          for (const std::string_view word : text.Words()) {
              if (word == "left")
                  x = Align::Start;
              else if (word == "center")
                  x = Align::Middle;
              else if (word == "right")
                  x = Align::End;
              else if (word == "top")
                  y = Align::Start;
              else if (word == "middle")
                  y = Align::Middle;
              else if (word == "bottom")
                  y = Align::End;
              else
                  text.Expected("left, center, right, top, middle or bottom");
          }
          return [=](UiObject& object) { static_cast<TextField&>(object).SetAlign(x, y); };
      }},
     {"linegap", "0", "between lines", NumberSetter<TextField, &TextField::SetLineGap>},
     {"toolong", "shrink", "shrink: smaller letters; cut: ends with …", [](AttributeText& text) -> Setter {
          const bool shrinks = text.OneOf<bool>({{"shrink", true}, {"cut", false}});
          return [=](UiObject& object) { static_cast<TextField&>(object).SetShrinking(shrinks); };
      }}}};

// Adds no attributes; Find goes on to those of text and object.
const UiKind richTextKind{"richtext", &textKind, MakeKind<RichTextField>, {}};

const UiKind inputKind{"input",
                       &textKind,
                       MakeKind<TextInput>,
                       {{"prompt", "", "shown while nothing is typed; \"@Key\" as in text",
                         [](AttributeText& text) -> Setter {
                             return [value = std::string(text.Text())](UiObject& object) {
                                 static_cast<TextInput&>(object).SetPrompt(Resolved(value));
                             };
                         }},
                        {"max", "0", "how many letters it takes; 0: any number",
                         [](AttributeText& text) -> Setter {
                             return [most = static_cast<int>(text.Number())](UiObject& object) {
                                 static_cast<TextInput&>(object).SetMaxLength(most);
                             };
                         }},
                        {"password", "no", "yes: shows dots", YesNoSetter<TextInput, &TextInput::SetPassword>}}};

// Shared by loader and image. The cast to Loader holds for both, as an image is a loader too.
Setter ReadFit(AttributeText& text) {
    const auto fit = text.OneOf<Loader::Fit>(
        {{"keep", Loader::Fit::KeepShape}, {"stretch", Loader::Fit::Stretch}, {"none", Loader::Fit::None}});
    return [=](UiObject& object) { static_cast<Loader&>(object).SetFit(fit); };
}

const UiKind loaderKind{"loader",
                        &objectKind,
                        MakeKind<Loader>,
                        {{"picture", "", "a picture or component by name, or an emoji",
                          [](AttributeText& text) -> Setter {
                              // Address is only asked for when there is a text; an empty one is
                              // passed on as an empty address.
                              return [address = text.Text().empty() ? std::string() : text.Address()](
                                         UiObject& object) { static_cast<Loader&>(object).SetAddress(address); };
                          }},
                         {"tint", "#ffffff", "multiplies the colours", ColorSetter<Loader, &Loader::SetTint>},
                         {"fit", "keep", "keep its shape, stretch to the size, or none", ReadFit},
                         {"amount", "1", "how much of it is shown, 0 to 1", NumberSetter<Loader, &Loader::SetAmount>},
                         {"from", "left", "the side where a part begins: left, right, top, bottom, or clock",
                          [](AttributeText& text) -> Setter {
                              using Way = Loader::FillWay;
                              const Way way = text.OneOf<Way>({{"left", Way::LeftToRight},
                                                               {"right", Way::RightToLeft},
                                                               {"top", Way::TopToBottom},
                                                               {"bottom", Way::BottomToTop},
                                                               {"clock", Way::Clockwise}});
                              return [=](UiObject& object) { static_cast<Loader&>(object).SetFill(way); };
                          }}}};

// Lists "fit" again only because its default differs, "stretch" instead of "keep". Find meets this
// entry before the one of the loader.
const UiKind imageKind{"image", &loaderKind, MakeKind<UiImage>, {{"fit", "stretch", "as of a loader", ReadFit}}};

const UiKind graphKind{
    "graph",
    &objectKind,
    MakeKind<Graph>,
    {{"color", "#00000000", "fills the rectangle", ColorSetter<Graph, &Graph::SetFill>},
     {"line", "0", "width and colour of the border: \"3 #ffffff\"",
      [](AttributeText& text) -> Setter {
          const AttributeText::Line line = text.WidthAndColor();
          return [=](UiObject& object) { static_cast<Graph&>(object).SetLine(line.Width, line.Color); };
      }},
     {"corners", "0", "radius of all corners, or four from the upper left one clockwise",
      [](AttributeText& text) -> Setter {
          // There are four numbers here even after a wrong text, so r[0] to r[3] exist. "8" rounds
          // all corners alike, while "8 8 0" gives 8, 8, 0, 0 and so leaves the lower two square.
          const std::vector<float> r = text.Numbers(1, 4);
          return [=](UiObject& object) { static_cast<Graph&>(object).SetCorners({r[0], r[1], r[2], r[3]}); };
      }}}};

// Used by row, column and grid, whose objects are all of class Group, as the cast requires. With
// one number both axes get the same gap.
Setter ReadGap(AttributeText& text) {
    const std::vector<float> gap = text.Numbers(1, 2);
    return [x = gap[0], y = gap[1]](UiObject& object) { static_cast<Group&>(object).SetGap(x, y); };
}
Setter ReadSide(AttributeText& text) {
    using Side = Group::Side;
    const Side side = text.OneOf<Side>({{"middle", Side::Middle}, {"start", Side::Start}, {"end", Side::End}});
    return [=](UiObject& object) { static_cast<Group&>(object).SetSide(side); };
}

// Made without a call of Arrange, unlike the three kinds below that build on it.
const UiKind groupKind{"group", &objectKind, MakeKind<Group>, {}};
const UiKind rowKind{"row",
                     &groupKind,
                     MakeGroup<Group::Arrangement::Row>,
                     {{"gap", "0", "between members", ReadGap},
                      {"side", "middle", "start, middle or end: where smaller members stand", ReadSide}}};
// Copies the attributes of the row, so rowKind has to stay above: the constants of a file are
// initialized from top to bottom, and the other way round this would copy from an object not yet
// built. A new attribute of the row also becomes one of the column.
const UiKind columnKind{"column", &groupKind, MakeGroup<Group::Arrangement::Column>, rowKind.Attributes};
// Has no "side": the attributes of the row are not inherited, since the base is the plain group.
const UiKind gridKind{"grid",
                      &groupKind,
                      MakeGroup<Group::Arrangement::Grid>,
                      {{"gap", "0", "one number, or one for each axis", ReadGap},
                       {"columns", "1", "how many members stand side by side", [](AttributeText& text) -> Setter {
                            return [columns = static_cast<int>(text.Number())](UiObject& object) {
                                static_cast<Group&>(object).SetColumns(columns);
                            };
                        }}}};

const UiKind componentKind{
    "component",
    &objectKind,
    MakeKind<UiComponent>,
    {{"title", "", "text of its part \"title\"; \"@Key\" as in text",
      [](AttributeText& text) -> Setter {
          return [value = std::string(text.Text())](UiObject& object) { object.SetTitle(Resolved(value)); };
      }},
     {"icon", "", "picture of its part \"icon\"",
      [](AttributeText& text) -> Setter {
          return [address = text.Text().empty() ? std::string() : text.Address()](UiObject& object) {
              object.SetIcon(address);
          };
      }},
     {"page", "", "pages of its controllers: \"status=red tab=0\"",
      [](AttributeText& text) -> Setter {
          // "status=red tab=0" becomes the pairs status, red and tab, 0. A word without "=" is
          // reported and left out, and the others still count.
          std::vector<std::pair<std::string, std::string>> pages;
          for (const std::string_view word : text.Words()) {
              const size_t equals = word.find('=');
              if (equals == std::string_view::npos)
                  text.Expected("controller=page");
              else
                  pages.emplace_back(word.substr(0, equals), word.substr(equals + 1));
          }
          // Controllers belong to the single object, so they are looked up by name when the setter
          // runs, and only the names are kept until then.
          return [pages](UiObject& object) {
              for (const auto& [name, page] : pages) {
                  Controller& controller = static_cast<UiComponent&>(object).GetController(name);
                  int index = -1;
                  // A page made up wholly of a number is an index, anything else a name: "0" goes
                  // to SetIndex, "red" and "2nd" go to SetPage. A page whose name is a number can
                  // therefore not be chosen by that name here.
                  const auto [end, error] = std::from_chars(page.data(), page.data() + page.size(), index);
                  if (error == std::errc() && end == page.data() + page.size())
                      controller.SetIndex(index);
                  else
                      controller.SetPage(page);
              }
          };
      }},
     {"opaque", "no", "yes: no finger reaches what lies below", YesNoSetter<UiComponent, &UiComponent::SetOpaque>},
     {"clip", "no", "yes: shows nothing outside of its area", YesNoSetter<UiComponent, &UiComponent::SetClipped>},
     {"scroll", "no", "down, right or both: scrolls what is larger than its area", [](AttributeText& text) -> Setter {
          // The numbers from 0 on are cast to ScrollPane::Direction, so they must stay in step
          // with that enum. The -1 stands for "no" and makes a setter that does nothing; it
          // doesn't undo scrolling that was set before.
          const int way = text.OneOf<int>({{"no", -1}, {"down", 0}, {"right", 1}, {"both", 2}});
          return [way](UiObject& object) {
              if (way >= 0) static_cast<UiComponent&>(object).SetScrolling(static_cast<ScrollPane::Direction>(way));
          };
      }}}};

// Opaque from the start, so that a tap between its parts doesn't reach what lies below the window.
// Setters run on the finished object, so the attribute "opaque" can still change this.
UiPtr<> MakeWindowContent() {
    auto content = MakeUi<UiComponent>();
    content->SetOpaque(true);
    return content;
}
const UiKind windowKind{"window", &componentKind, MakeWindowContent, {}};

const UiKind labelKind{"label", &componentKind, MakeKind<Label>, {}};

const UiKind buttonKind{
    "button",
    &componentKind,
    MakeKind<Button>,
    {{"selected", "no", "yes: looks selected", YesNoSetter<Button, &Button::SetSelected>},
     {"check", "no", "yes: a tap selects it, the next one unselects it",
      [](AttributeText& text) -> Setter {
          // "no" is applied as well and puts the button back to its usual mode.
          const auto mode = text.YesNo() ? Button::Mode::Check : Button::Mode::Usual;
          return [=](UiObject& object) { static_cast<Button&>(object).SetMode(mode); };
      }},
     {"tab", "", "the page that a tap shows: \"tab=frames\"; selected while it is shown",
      [](AttributeText& text) -> Setter {
          // Splits at the first "=": in "tab=frames" it is at 3, so the controller is "tab" and
          // the page "frames". Without one, the whole text is taken as the controller and the page
          // stays empty.
          const size_t equals = text.Text().find('=');
          if (equals == std::string_view::npos) text.Expected("controller=page");
          const std::string controller(text.Text().substr(0, equals));
          const std::string page(equals == std::string_view::npos ? "" : text.Text().substr(equals + 1));
          return [=](UiObject& object) { static_cast<Button&>(object).SetTab(controller, page); };
      }},
     {"sound", "", "of a tap; none: silent", [](AttributeText& text) -> Setter {
          // The text goes to SetSound as it is, "none" included; nothing is looked up while
          // reading.
          return [sound = std::string(text.Text())](UiObject& object) { static_cast<Button&>(object).SetSound(sound); };
      }}}};

const UiKind progressKind{
    "progress",
    &componentKind,
    MakeKind<ProgressBar>,
    {{"value", "0", "its part \"bar\" is as long as value / max",
      [](AttributeText& text) -> Setter {
          // Read as a float and then widened, so whole numbers are exact up to 16777216.
          return
              [value = double(text.Number())](UiObject& object) { static_cast<ProgressBar&>(object).SetValue(value); };
      }},
     {"max", "100", "the value of a full bar",
      [](AttributeText& text) -> Setter {
          return [max = double(text.Number())](UiObject& object) { static_cast<ProgressBar&>(object).SetMax(max); };
      }},
     {"upright", "no", "yes: grows from the bottom", YesNoSetter<ProgressBar, &ProgressBar::SetUpright>},
     {"reversed", "no", "yes: grows from the other end", YesNoSetter<ProgressBar, &ProgressBar::SetReversed>}}};

const UiKind listKind{
    "list",
    &componentKind,
    MakeKind<List>,
    {{"gap", "0", "between items: one number, or one for each axis",
      [](AttributeText& text) -> Setter {
          // ReadGap can't be used here, because it casts to Group and a list builds on the
          // component.
          const std::vector<float> gap = text.Numbers(1, 2);
          return [x = gap[0], y = gap[1]](UiObject& object) { static_cast<List&>(object).SetGap(x, y); };
      }},
     {"columns", "1", "items side by side, the lines follow downwards; auto: as many as fit",
      [](AttributeText& text) -> Setter {
          // "auto" is tested first, since Number would report it as wrong. It is passed on as 0,
          // so writing "0" has the same effect.
          const int columns = text.Text() == "auto" ? 0 : static_cast<int>(text.Number());
          return [=](UiObject& object) { static_cast<List&>(object).SetFlow(List::Flow::Down, columns); };
      }},
     {"rows", "1", "items one below the other, the lines follow to the right; auto: as many as fit",
      [](AttributeText& text) -> Setter {
          // Rows and columns both call SetFlow, which takes the direction together with the count.
          // When a list is given both, the setter that runs last decides.
          const int rows = text.Text() == "auto" ? 0 : static_cast<int>(text.Number());
          return [=](UiObject& object) { static_cast<List&>(object).SetFlow(List::Flow::Right, rows); };
      }},
     {"side", "start", "start, middle or end: where a line stands that is shorter than the list",
      [](AttributeText& text) -> Setter {
          // A fraction and not an enum as for a row: 0 is the start, 0.5 the middle and 1 the end.
          const auto side = text.OneOf<float>({{"start", 0.f}, {"middle", 0.5f}, {"end", 1.f}});
          return [=](UiObject& object) { static_cast<List&>(object).SetSide(side); };
      }},
     {"virtual", "no", "yes: only the items in view exist; for hundreds of rows", YesNoSetter<List, &List::SetVirtual>},
     {"paged", "no", "yes: comes to rest page by page", YesNoSetter<List, &List::SetPaged>},
     {"count", "0", "items to begin with, to see how it looks", [](AttributeText& text) -> Setter {
          return [count = static_cast<int>(text.Number())](UiObject& object) {
              static_cast<List&>(object).SetCount(count);
          };
      }}}};

}   // namespace

// Searches the kind itself first and then base after base, so the nearest entry of a name wins.
// The result points into the kind's own table and is null for an unknown name.
const UiAttribute* UiKind::Find(std::string_view attribute) const {
    for (const UiKind* kind = this; kind; kind = kind->Base)
        for (const UiAttribute& known : kind->Attributes)
            if (known.Name == attribute) return &known;
    return nullptr;
}

// True for the kind itself and for everything it builds on: a button is a "button", a "component"
// and an "object", but not a "label".
bool UiKind::IsA(std::string_view element) const {
    for (const UiKind* kind = this; kind; kind = kind->Base)
        if (kind->Element == element) return true;
    return false;
}

// A new kind must be entered here by hand, or Get won't find it, though other kinds could still
// build on it.
const std::vector<const UiKind*>& UiKind::All() {
    static const std::vector<const UiKind*> all{&objectKind, &windowKind,   &componentKind, &buttonKind, &labelKind,
                                                &textKind,   &richTextKind, &inputKind,     &imageKind,  &loaderKind,
                                                &graphKind,  &listKind,     &progressKind,  &groupKind,  &rowKind,
                                                &columnKind, &gridKind};
    return all;
}

// Gives only kinds that can be made, so callers may use Make without a check once the result isn't
// null. "object" gives null like an unknown name.
const UiKind* UiKind::Get(std::string_view element) {
    for (const UiKind* kind : All())
        if (kind->Element == element && kind->Make) return kind;
    return nullptr;
}

}   // namespace engine
