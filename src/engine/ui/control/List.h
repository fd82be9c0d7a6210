#pragma once

#include "engine/core/Callback.h"
#include "engine/ui/UiComponent.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace engine {

// Many items of one kind, in a column, a row or a grid, usually to be scrolled. Items are reused and keep what they
// were given: replace their handlers with `SetClick`.
//
//     list.SetRow([this](int index, UiObject& item) { Fill(item, _mails[index]); });
//     list.SetCount(int(_mails.size()));
//
// A virtual list only has the items in view; the row function runs whenever one comes into view. Its items are all of
// one size. Filled by hand, `ReturnAll` and `TakeItem` replace the row function.
class List : public UiComponent {
public:
    using RowFunction = Callback<void(int index, UiObject& item)>;

    List();
    ~List() override;

    void SetItemMaker(std::function<UiPtr<>()> make);

    void SetRow(RowFunction row) { _row = std::move(row); }
    void SetVirtual(bool isVirtual) { _isVirtual = isVirtual; }

    // Sets the number of rows and fills all of them, even if the number stays the same.
    void SetCount(int count);
    int Count() const { return _isVirtual ? _count : ChildCount(); }

    // For filling by hand: adds a pooled or new item at the end.
    template <class T = UiComponent>
    T& TakeItem() {
        return dynamic_cast<T&>(TakeObject());
    }
    void ReturnItem(UiObject& item);
    void ReturnAll();

    // Of an item as the package describes it; there needn't be one in the list.
    Vector2 ItemSize();

    // The index counts all rows, not only those in view. ItemAt returns null for a row out of view.
    int IndexOfItem(const UiObject& item) const;
    UiObject* ItemAt(int index) const;
    void SetClickItem(RowFunction handler);   // replaces all

    // Lines follow one another downwards, or to the right.
    enum class Flow : uint8_t { Down, Right };
    void SetFlow(Flow flow, int perLine = 1);   // 0 per line: as many as fit
    void SetGap(float x, float y);
    void SetSide(float side);   // of lines shorter than the list: 0 the beginning, 0.5 the middle, 1 the end
    void SetPaged(bool paged);

    void FitToRows();   // as long as its lines, no longer
    void Settle();      // updates all positions now; otherwise this happens once a frame

    void ScrollTo(int index, bool animated = false, bool asFirst = false);
    int FirstInView();
    int Page() const { return Scroll() ? Scroll()->Page() : 0; }
    void SetPage(int page, bool animated = false);

protected:
    void OnTap(UiObject* through) override;
    void OnFrame(float dt) override;
    void OnChildChanged(UiObject& child) override;
    void OnSizeChanged(float addedWidth, float addedHeight) override;
    void OnScrolled() override;
    void EndChildren() override;
    void OnBuilt() override;

private:
    UiObject& TakeObject();
    UiPtr<> MakeItem();
    void Fill(int index, UiObject& item);
    int PerLine(Vector2 item) const;
    float Indent(float length) const;
    Rect PlaceOf(int index) const;   // in a virtual list
    void PlaceLines();
    Vector2 PlaceVirtual() const;   // both return the size of the content
    Vector2 PlaceItems();
    void ShowRows(bool fillAll);

    std::function<UiPtr<>()> _make;
    RowFunction _row;
    std::vector<UiPtr<>> _pool;
    std::vector<int> _indices;      // of the children of a virtual list
    std::vector<UiObject*> _free;   // while rows are given out
    Vector2 _itemSize, _contentSize;
    Flow _flow = Flow::Down;
    int _perLine = 1;
    float _gapX = 0, _gapY = 0, _side = 0;
    int _count = 0;
    bool _isVirtual = false;
    bool _isStale = false, _isSettling = false, _isSizeKnown = false;
};

}   // namespace engine
