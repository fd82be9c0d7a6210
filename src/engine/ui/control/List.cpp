/*
 * Lays out items of one kind in lines and keeps returned items in a pool for reuse. A plain list
 * has one child per row; a virtual one has children only for the rows in view, and `_indices`
 * holds the row of each child in the same order as `_children`. Setters mostly just mark the list
 * stale, and `Settle` then does the layout once, each frame or when a position is asked for.
 * `PlaceLines` comes first and gives the scroll pane its content size, then `ShowRows` hands out
 * the rows in view. `_isSettling` keeps both from being entered again meanwhile.
 */
#include "engine/ui/control/List.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <cmath>

namespace engine {

List::List() {
    SetScrolling(ScrollPane::Direction::Vertical);
    WantUpdates();
}

List::~List() = default;

// The children go to the pool before it is emptied, so no item of the former maker can turn up
// again, and the size is measured anew.
void List::SetItemMaker(std::function<UiPtr<>()> make) {
    ReturnAll();
    _pool.clear();
    _isSizeKnown = false;
    _make = std::move(make);
}

// Falls back to an empty component, so that callers can go on with an object even if there is no
// maker or it returns null.
UiPtr<> List::MakeItem() {
    UiPtr<> item = _make ? _make() : nullptr;
    if (item) return item;
    Log(LogLevel::Error, "the list \"", Name(), "\" doesn't know what its items are");
    return MakeUi<UiComponent>();
}

// Measures a sample and remembers the result. If there is neither a pooled item nor a child, it
// makes one and leaves it in the pool, where `TakeObject` picks it up.
Vector2 List::ItemSize() {
    if (_isSizeKnown) return _itemSize;
    if (_pool.empty() && _children.empty()) _pool.push_back(MakeItem());
    const UiObject& item = _pool.empty() ? *_children.front() : *_pool.back();
    _itemSize = {item.Width(), item.Height()};
    _isSizeKnown = true;
    return _itemSize;
}

UiObject& List::TakeObject() {
    ItemSize();
    UiPtr<> item;
    if (_pool.empty()) {
        item = MakeItem();
    } else {
        item = std::move(_pool.back());
        _pool.pop_back();
    }
    // The row function may have hidden the item in its former use.
    item->SetVisible(true);
    return Add(std::move(item));
}

void List::ReturnItem(UiObject& item) {
    if (UiPtr<> taken = Remove(item)) _pool.push_back(std::move(taken));
}

// Takes children from the end and relies on `ChildAt(-1)` being null once the list is empty.
void List::ReturnAll() {
    while (UiObject* last = ChildAt(ChildCount() - 1)) ReturnItem(*last);
    _indices.clear();
    _count = 0;
}

void List::Fill(int index, UiObject& item) {
    if (_row) CallGuarded("a list's row function", [&] { _row(index, item); });
}

// A negative count is taken as 0. Surplus items go back to the pool from the end, so the remaining
// ones keep their index.
void List::SetCount(int count) {
    _count = std::max(count, 0);
    if (_isVirtual) {
        _isStale = true;
        ItemSize();
        // The scroll pane needs the new content size before `ShowRows` reads which part is in
        // view.
        PlaceLines();
        ShowRows(true);
        return;
    }
    while (ChildCount() > _count) ReturnItem(*ChildAt(ChildCount() - 1));
    while (ChildCount() < _count) TakeObject();
    // `ChildCount` is read again each time, as a row function may remove items. Filling precedes
    // `Settle` because it can change the size and visibility that the layout depends on.
    for (int i = 0; i < _count && i < ChildCount(); ++i) Fill(i, *ChildAt(i));
    _isStale = true;
    Settle();
}

// With rows 10 to 14 in view, the child at place 2 is row 12. An object that isn't a child gives a
// negative result.
int List::IndexOfItem(const UiObject& item) const {
    const int place = IndexOf(item);
    return place < 0 || !_isVirtual ? place : _indices[static_cast<size_t>(place)];
}

UiObject* List::ItemAt(int index) const {
    if (!_isVirtual) return ChildAt(index);
    const auto found = std::find(_indices.begin(), _indices.end(), index);
    return found == _indices.end() ? nullptr : ChildAt(static_cast<int>(found - _indices.begin()));
}

void List::SetClickItem(RowFunction handler) {
    Set(UiEvents::ClickItem, [handler = std::move(handler)](UiEvent& event) {
        handler(event.Data.Get<int>().value_or(-1), *event.Initiator);
    });
}

void List::OnTap(UiObject* through) {
    const int index = through ? IndexOfItem(*through) : -1;
    if (index >= 0) Dispatch(UiEvents::ClickItem, index, through);
}

void List::SetFlow(Flow flow, int perLine) {
    _flow = flow;
    _perLine = perLine;
    SetScrolling(flow == Flow::Down ? ScrollPane::Direction::Vertical : ScrollPane::Direction::Horizontal);
    _isStale = true;
}

void List::SetGap(float x, float y) {
    _gapX = x, _gapY = y;
    _isStale = true;
}

void List::SetPaged(bool paged) {
    if (Scroll()) Scroll()->SetPaged(paged);
}

void List::SetSide(float side) {
    _side = side;
    _isStale = true;
}

void List::OnFrame(float) { Settle(); }
void List::OnChildChanged(UiObject&) { _isStale = true; }

// Pooled items follow the new size as well, so they match the children when they are taken later.
// A virtual list measures at once, since `PlaceOf` counts on `_itemSize`.
void List::OnSizeChanged(float addedWidth, float addedHeight) {
    // An item may be as wide as the list.
    for (const UiPtr<>& item : _pool) item->FollowParent(addedWidth, addedHeight);
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->FollowParent(addedWidth, addedHeight);
    _isSizeKnown = false;
    if (_isVirtual && _count > 0) ItemSize();
    _isStale = true;
    Settle();
}

void List::OnScrolled() {
    if (_isVirtual && !_isSettling) ShowRows(false);
}

void List::OnBuilt() { Settle(); }

// Pooled items are no longer children, so the base class doesn't reach them.
void List::EndChildren() {
    _pool.clear();
    UiComponent::EndChildren();
}

void List::Settle() {
    if (!_isStale || _isSettling) return;
    PlaceLines();
    if (_isVirtual) ShowRows(false);
}

int List::PerLine(Vector2 item) const {
    if (_perLine > 0) return _perLine;
    // The last item of a line has no gap after it, so one gap is added to the space: 320 wide with
    // items of 100 and a gap of 10 gives 330 / 110 = 3. The small addition keeps an exact fit from
    // being rounded down.
    const float space = _flow == Flow::Down ? Width() + _gapX : Height() + _gapY;
    const float each = _flow == Flow::Down ? item.x + _gapX : item.y + _gapY;
    return each > 0 ? std::max(1, static_cast<int>(std::floor(space / each + 0.001f))) : 1;
}

// Where a line begins that is shorter than the list. Lines of several items begin where the longest one does.
float List::Indent(float length) const {
    return std::max(0.f, ((_flow == Flow::Down ? Width() : Height()) - length) * _side);
}

Rect List::PlaceOf(int index) const {
    const int perLine = PerLine(_itemSize), line = index / perLine, place = index % perLine;
    const bool isDown = _flow == Flow::Down;
    const float each = isDown ? _itemSize.x + _gapX : _itemSize.y + _gapY, gap = isDown ? _gapX : _gapY;
    const float along =
        Indent(static_cast<float>(std::min(perLine, _count)) * each - gap) + static_cast<float>(place) * each;
    const float down = static_cast<float>(line) * (isDown ? _itemSize.y + _gapY : _itemSize.x + _gapX);
    return {isDown ? along : down, isDown ? down : along, _itemSize.x, _itemSize.y};
}

void List::PlaceLines() {
    _isSettling = true;
    _contentSize = _isVirtual ? PlaceVirtual() : PlaceItems();
    if (Scroll()) Scroll()->SetContentSize(_contentSize.x, _contentSize.y);
    _isSettling = false;
    // Cleared last, so a stale mark that `OnChildChanged` sets during the layout doesn't cause
    // another round.
    _isStale = false;
}

Vector2 List::PlaceVirtual() const {
    if (_count <= 0) return {};
    // The last row alone isn't enough: of 7 rows with 3 per line it stands in the first column,
    // while row 2 marks the full length of a line.
    const Rect last = PlaceOf(_count - 1), end = PlaceOf(std::min(PerLine(_itemSize), _count) - 1);
    return {std::max(last.Right(), end.Right()), std::max(last.Bottom(), end.Bottom())};
}

Vector2 List::PlaceItems() {
    const bool isDown = _flow == Flow::Down;
    const auto lengthOf = [isDown](const UiObject& item) { return isDown ? item.Width() : item.Height(); };
    const auto breadthOf = [isDown](const UiObject& item) { return isDown ? item.Height() : item.Width(); };
    const float gapAlong = isDown ? _gapX : _gapY, gapDown = isDown ? _gapY : _gapX;
    const int perLine = PerLine(ChildCount() ? Vector2{ChildAt(0)->Width(), ChildAt(0)->Height()} : Vector2());

    float down = 0, breadth = 0, along = 0, longest = 0;
    int taken = 0;
    for (int i = 0; i < ChildCount(); ++i) {
        UiObject& item = *ChildAt(i);
        if (!item.IsShown()) continue;
        // A new line begins only when another shown item needs it, so a full last line adds no gap
        // to the content.
        if (taken == perLine) {
            down += breadth + gapDown;
            taken = 0, along = breadth = 0;
        }
        item.SetPosition(isDown ? along : down, isDown ? down : along);
        along += lengthOf(item) + gapAlong;
        breadth = std::max(breadth, breadthOf(item));
        longest = std::max(longest, along - gapAlong);
        ++taken;
    }
    // A second pass, because the longest line is known only after the first. Single items are
    // indented by their own length, lines of several by the longest.
    if (_side != 0)
        for (int i = 0; i < ChildCount(); ++i) {
            UiObject& item = *ChildAt(i);
            const float indent = Indent(perLine == 1 ? lengthOf(item) : longest);
            item.SetPosition(item.X() + (isDown ? indent : 0), item.Y() + (isDown ? 0 : indent));
        }
    const float end = longest + (_side != 0 ? Indent(longest) : 0);
    return isDown ? Vector2{end, down + breadth} : Vector2{down + breadth, end};
}

// Assigns an item to each visible row, reusing those that left the view first.
void List::ShowRows(bool fillAll) {
    _isSettling = true;
    const Rect view{Scroll() ? Scroll()->X() : 0, Scroll() ? Scroll()->Y() : 0, Width(), Height()};
    const int perLine = PerLine(_itemSize);
    const bool isDown = _flow == Flow::Down;
    const float from = isDown ? view.Y : view.X, length = isDown ? view.H : view.W;
    const float each = isDown ? _itemSize.y + _gapY : _itemSize.x + _gapX;
    int first = 0, end = 0;
    if (each > 0 && _count > 0) {
        first = std::clamp(static_cast<int>(std::floor(from / each)) * perLine, 0, _count);
        end = std::clamp(static_cast<int>(std::ceil((from + length) / each)) * perLine, first, _count);
    }

    _free.clear();
    for (size_t i = 0; i < _indices.size(); ++i)
        if (_indices[i] < first || _indices[i] >= end) _free.push_back(_children[i]);
    for (int index = first; index < end; ++index) {
        const int place = index - first;
        UiObject* item = ItemAt(index);
        const bool isNew = !item;
        if (isNew) {
            if (_free.empty()) {
                item = &TakeObject();
                // Keeps `_indices` as long as the children; the real row is set below.
                _indices.push_back(-1);
            } else {
                item = _free.back();
                _free.pop_back();
            }
        }
        const int present = IndexOf(*item);
        // The row and the child move together, so places 0 to `place` then hold the rows from
        // `first` to `index` in order.
        if (present != place) {
            // Children are sorted by their rows.
            _indices.erase(_indices.begin() + present);
            _indices.insert(_indices.begin() + place, index);
            SetIndex(*item, place);
        }
        _indices[static_cast<size_t>(place)] = index;
        // While scrolling, a row that keeps its item needs neither, as its position depends on the
        // index alone.
        if (!isNew && !fillAll) continue;
        const Rect area = PlaceOf(index);
        item->SetPosition(area.X, area.Y);
        Fill(index, *item);
    }
    // The rows in view now occupy the first places, so what remains at the end is unused.
    while (ChildCount() > end - first) {
        ReturnItem(*ChildAt(ChildCount() - 1));
        _indices.pop_back();
    }
    _isSettling = false;
    _isStale = false;
}

void List::FitToRows() {
    Settle();
    if (_flow == Flow::Down)
        SetHeight(_contentSize.y);
    else
        SetWidth(_contentSize.x);
}

void List::ScrollTo(int index, bool animated, bool asFirst) {
    Settle();
    if (!Scroll() || index < 0 || index >= Count()) return;
    if (!_isVirtual) return Scroll()->Show(*ChildAt(index), animated, asFirst);
    // The row may have no child now, so its place is calculated instead.
    Scroll()->Show(PlaceOf(index), animated, asFirst);
}

// `_indices` is sorted, so its first entry is the answer for a virtual list. Otherwise it is the
// first shown item that ends beyond the scroll position in both directions, or 0 if there is none.
int List::FirstInView() {
    Settle();
    if (_isVirtual) return _indices.empty() ? 0 : _indices.front();
    const Vector2 from{Scroll() ? Scroll()->X() : 0, Scroll() ? Scroll()->Y() : 0};
    for (int i = 0; i < ChildCount(); ++i) {
        const UiObject& item = *ChildAt(i);
        if (item.IsShown() && item.X() + item.Width() > from.x && item.Y() + item.Height() > from.y) return i;
    }
    return 0;
}

void List::SetPage(int page, bool animated) {
    Settle();
    if (Scroll()) Scroll()->SetPage(page, animated);
}

}   // namespace engine
