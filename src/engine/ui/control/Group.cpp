#include "engine/ui/control/Group.h"

#include <algorithm>

namespace engine {

Group::~Group() {
    for (UiObject* member : _members) member->_group = nullptr;
}

void Group::OnGone() {
    for (UiObject* member : _members) member->_group = nullptr;
    _members.clear();
}

void Group::Join(UiObject& member) {
    member._group = this;
    _members.push_back(&member);
}

void Group::RemoveMember(UiObject& member) {
    if (!std::erase(_members, &member)) return;
    member._group = nullptr;
    MemberChanged();
}

void Group::Arrange(Arrangement arrangement) {
    _arrangement = arrangement;
    PlaceMembers();
}

void Group::SetGap(float x, float y) {
    _gapX = x, _gapY = y;
    PlaceMembers();
}

void Group::SetColumns(int columns) {
    _columns = columns;
    PlaceMembers();
}

void Group::SetSide(Side side) {
    _side = side;
    PlaceMembers();
}

void Group::OnMoved(float x, float y) {
    if (_isPlacing) return;
    _isPlacing = true;
    for (UiObject* member : _members) member->SetPosition(member->_x + x, member->_y + y);
    _isPlacing = false;
}

void Group::OnSizeChanged(float addedWidth, float addedHeight) {
    if (_isPlacing) return;
    if (_arrangement != Arrangement::Free) return PlaceMembers();
    for (UiObject* member : _members) member->FollowParent(addedWidth, addedHeight);
}

void Group::OnShownChanged() {
    for (UiObject* member : _members) member->OnShownChanged();
}

void Group::MemberChanged() {
    if (!_isPlacing) PlaceMembers();
}

std::vector<UiObject*> Group::ShownMembers() const {
    std::vector<UiObject*> shown;
    for (UiObject* member : _members)
        if (member->_isVisible && member->_isOnPage) shown.push_back(member);
    return shown;
}

void Group::PlaceMembers() {
    if (_arrangement == Arrangement::Free || _isPlacing) return;
    _isPlacing = true;
    if (_arrangement == Arrangement::Grid)
        PlaceGrid();
    else
        PlaceLine();
    _isPlacing = false;
}

namespace {

float Beside(Group::Side side, float space) {
    return side == Group::Side::Start ? 0 : side == Group::Side::Middle ? space / 2 : space;
}

}   // namespace

void Group::PlaceLine() {
    const bool isRow = _arrangement == Arrangement::Row;
    const std::vector<UiObject*> shown = ShownMembers();
    const float gap = isRow ? _gapX : _gapY;
    float length = shown.empty() ? 0 : gap * static_cast<float>(shown.size() - 1), breadth = 0;
    for (const UiObject* member : shown) {
        length += isRow ? member->_width : member->_height;
        breadth = std::max(breadth, isRow ? member->_height : member->_width);
    }
    Resize(isRow ? length : breadth, isRow ? breadth : length);

    float place = isRow ? _x : _y;
    for (UiObject* member : shown) {
        if (isRow)
            member->SetPosition(place, _y + Beside(_side, breadth - member->_height));
        else
            member->SetPosition(_x + Beside(_side, breadth - member->_width), place);
        place += gap + (isRow ? member->_width : member->_height);
    }
}

void Group::PlaceGrid() {
    const std::vector<UiObject*> shown = ShownMembers();
    const int count = static_cast<int>(shown.size());
    const int columns = std::max(1, std::min(_columns, count)), rows = (count + columns - 1) / columns;
    float width = 0, height = 0;
    for (const UiObject* member : shown) {
        width = std::max(width, member->_width);
        height = std::max(height, member->_height);
    }
    const auto total = [](int cells, float size, float gap) {
        return cells ? static_cast<float>(cells) * (size + gap) - gap : 0;
    };
    Resize(total(count ? columns : 0, width, _gapX), total(rows, height, _gapY));
    for (int i = 0; i < count; ++i) {
        UiObject& member = *shown[static_cast<size_t>(i)];
        member.SetPosition(_x + static_cast<float>(i % columns) * (width + _gapX) + (width - member._width) / 2,
                           _y + static_cast<float>(i / columns) * (height + _gapY) + (height - member._height) / 2);
    }
}

void Group::FitBounds() {
    if (_members.empty() || _arrangement != Arrangement::Free) return;
    float left = _members[0]->_x, top = _members[0]->_y, right = left, bottom = top;
    for (const UiObject* member : _members) {
        left = std::min(left, member->_x);
        top = std::min(top, member->_y);
        right = std::max(right, member->_x + member->_width);
        bottom = std::max(bottom, member->_y + member->_height);
    }
    _isPlacing = true;
    SetPosition(left, top);
    SetSize(right - left, bottom - top);
    _isPlacing = false;
}

}   // namespace engine
