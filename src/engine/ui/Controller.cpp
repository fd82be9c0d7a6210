/*
 * Keeps the current page of a component and passes a change on. SetPage finds the index of a name,
 * and SetIndex stores it, has the templates change the children, tells the owner and then calls
 * the handlers, which so find the children already changed.
 */
#include "engine/ui/Controller.h"

#include "engine/core/Log.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/package/UiTemplate.h"

#include <algorithm>

namespace engine {

const std::string& Controller::Page() const {
    // Gives the returned reference something lasting to point to when the index has no page.
    static const std::string none;
    return _index >= 0 && _index < PageCount() ? _pages[static_cast<size_t>(_index)] : none;
}

int Controller::FindPage(std::string_view name) const {
    const auto found = std::find(_pages.begin(), _pages.end(), name);
    return found == _pages.end() ? -1 : static_cast<int>(found - _pages.begin());
}

void Controller::SetPage(std::string_view name) {
    const int index = FindPage(name);
    if (index >= 0) return SetIndex(index);
    Log(LogLevel::Error, "the controller \"", _name, "\" of ", _owner.Origin(), " has no page \"", name, "\"");
}

void Controller::SetIndex(int index) {
    // Setting the present index again calls nobody, and 0 is already set at the start.
    if (index == _index) return;
    _index = index;
    for (size_t i = 0; i < _owner._children.size(); ++i) {
        UiObject& child = *_owner._children[i];
        // A child is changed by the template that made it; children from elsewhere are left alone.
        for (const auto& made : _owner._templates)
            if (child._template == made.get()) made->ShowPage(_owner, child, _name);
    }
    _owner.OnControllerChanged(*this);
    UiEvent event;
    event.Initiator = &_owner;
    event.Data = index;
    _changed.Call(UiEvents::Changed, event);
}

}   // namespace engine
