#pragma once

#include "engine/ui/UiEvent.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class UiComponent;

// Switches a component between pages. Properties that the package binds to a page change inside the call.
class Controller : public Referable {
public:
    Controller(UiComponent& owner, std::string name, std::vector<std::string> pages)
        : _owner(owner), _name(std::move(name)), _pages(std::move(pages)) {}

    const std::string& Name() const { return _name; }
    UiComponent& Owner() const { return _owner; }

    // −1 or an index without a page shows the values that belong to no page; it is stored as set.
    int Index() const { return _index; }
    void SetIndex(int index);

    int PageCount() const { return static_cast<int>(_pages.size()); }
    const std::string& Page() const;             // empty without a page
    void SetPage(std::string_view name);         // an unknown one is logged and changes nothing
    int FindPage(std::string_view name) const;   // −1 when unknown

    void OnChanged(UiHandler handler) { _changed.Add(UiEvents::Changed, std::move(handler)); }

private:
    friend class UiTemplate;

    UiComponent& _owner;
    std::string _name;
    std::vector<std::string> _pages;
    UiHandlers _changed;
    int _index = 0;
};

}   // namespace engine
