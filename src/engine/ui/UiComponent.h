#pragma once

#include "engine/ui/Controller.h"
#include "engine/ui/ScrollPane.h"
#include "engine/ui/Transition.h"
#include "engine/ui/UiObject.h"

#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Loader;

// An object with children, such as a window's content, a row of a list or a button. Later children are drawn on top.
//
// `Child` returns null if there is no such child or it has another type. The `Get…` functions never fail: a part that
// the package lacks is logged by name, and an invisible stand-in is returned.
//
//     auto& button = content.Get<Button>("confirm/btn_close");
//     content.GetController("status").SetIndex(1);
//     co_await content.GetTransition("open").Play();
class UiComponent : public UiObject {
public:
    UiComponent();
    ~UiComponent() override;

    template <class T = UiObject>
    T* Child(std::string_view name) const {   // or a path: "confirm/btn_close"
        return dynamic_cast<T*>(FindChild(name));
    }
    template <class T = UiObject>
    T& Get(std::string_view name) {
        if (T* child = Child<T>(name)) return *child;
        return static_cast<T&>(AddStandIn(name, MakeUi<T>()));
    }

    int ChildCount() const { return static_cast<int>(_children.size()); }
    UiObject* ChildAt(int index) const;   // null past the end
    int IndexOf(const UiObject& child) const;

    // An index past the end means last.
    template <class T>
    T& Add(UiPtr<T> child) {
        return AddAt(std::move(child), ChildCount());
    }
    template <class T>
    T& AddAt(UiPtr<T> child, int index) {
        if constexpr (std::is_default_constructible_v<T>)
            if (!child) child = MakeUi<T>();   // a package lacks it, which is reported already
        T& added = *child;
        Insert(UiPtr<>(child.release()), index);
        return added;
    }
    void SetIndex(UiObject& child, int index);

    // The child stays usable: the caller now owns it. Its running transitions stop without completion.
    [[nodiscard]] UiPtr<> Remove(UiObject& child);
    void DisposeChildren();

    // Shows an object without owning it, as the root does with windows.
    void AddGuest(UiObject& guest, int index);
    void RemoveGuest(UiObject& guest);

    Controller* FindController(std::string_view name) const;
    Controller& GetController(std::string_view name);
    Controller& AddController(std::string name, std::vector<std::string> pages);
    Transition* FindTransition(std::string_view name) const;
    Transition& GetTransition(std::string_view name);

    // Returns null unless it scrolls.
    ScrollPane* Scroll() const { return _scroll.get(); }
    ScrollPane& SetScrolling(ScrollPane::Direction direction);

    // Catches touches on its whole area; otherwise only its children do, and parts that have a handler.
    bool IsOpaque() const { return _isOpaque; }
    void SetOpaque(bool opaque) { _isOpaque = opaque; }

    // Shows nothing outside of its area.
    bool IsClipped() const { return _isClipped; }
    void SetClipped(bool clipped) { _isClipped = clipped; }

    // "Package/Component" for what a package has made; for messages.
    std::string Origin() const;

    UiObject* HitTest(Vector2 point) override;

    // Shown by a child named "title" or "icon", if there is one.
    std::string Title() const override;
    void SetTitle(std::string_view title) override;
    std::string Icon() const override;
    void SetIcon(std::string_view address) override;

protected:
    void Draw(Canvas& canvas) override;
    void OnSizeChanged(float addedWidth, float addedHeight) override;
    void EndChildren() override;

    // Once a frame while it is on the root, from the frame in which it joins; only after `WantUpdates`.
    virtual void OnFrame(float /*dt*/) {}
    void WantUpdates();

    virtual void OnChildChanged(UiObject& child);   // its size, or whether it is shown
    virtual void OnScrolled() {}
    virtual void OnBuilt() {}   // a package has filled it
    bool IsFromPackage() const { return !_templates.empty(); }
    virtual void OnControllerChanged(Controller&) {}
    virtual void DrawChildren(Canvas& canvas);

private:
    friend class Controller;
    friend class Group;
    friend class List;
    friend class Loader;
    friend class ScrollPane;
    friend class UiObject;
    friend class UiRoot;
    friend class UiTemplate;
    friend struct UiDisposer;

    UiObject* FindChild(std::string_view name) const;
    UiObject& AddStandIn(std::string_view name, UiPtr<> standIn);
    void Insert(UiPtr<> child, int index);
    void Take(UiObject& child, int index);
    void Release(UiObject& child);
    void StopTransitions();
    void PlayAtOnce();   // the transitions that begin by themselves, also those of its descendants
    static UiComponent* Inside(UiObject& child);   // the child itself, or what a loader shows
    RecycledVector<UiObject*> InDrawingOrder() const;
    UiObject* HitChild(UiObject& child, Vector2 point) const;

    std::vector<UiObject*> _children;
    std::vector<std::unique_ptr<Controller>> _controllers;
    std::vector<std::unique_ptr<Transition>> _transitions;
    std::vector<UiPtr<>> _standIns;
    std::unique_ptr<ScrollPane> _scroll;
    std::vector<std::shared_ptr<const UiTemplate>> _templates;   // what it was made from
    bool _isOpaque = false;
    bool _isClipped = false;
    bool _isSorted = false;   // some child has a sorting order
    bool _wantsUpdates = false;
    bool _isBuilding = false;
};

}   // namespace engine
