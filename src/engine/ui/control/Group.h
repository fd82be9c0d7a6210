#pragma once

#include "engine/ui/UiObject.h"

#include <cstdint>
#include <vector>

namespace engine {

// Several children of one component that are shown, hidden and moved together. A group may also arrange them in a row,
// a column or a grid, where hidden members take no space.
class Group final : public UiObject {
public:
    enum class Arrangement : uint8_t { Free, Row, Column, Grid };
    enum class Side : uint8_t { Start, Middle, End };

    ~Group() override;

    void RemoveMember(UiObject& member);

    void Arrange(Arrangement arrangement);
    void SetGap(float x, float y);
    void SetColumns(int columns);
    void SetSide(Side side);   // of members that are smaller than the line

    // A free group without a size of its own: its members follow the parent, not the group.
    bool IsLoose() const { return _isLoose; }
    void SetLoose(bool loose) { _isLoose = loose; }

    // Updates position and size to enclose the members.
    void FitBounds();

protected:
    void OnMoved(float x, float y) override;
    void OnSizeChanged(float addedWidth, float addedHeight) override;
    void OnShownChanged() override;
    void OnGone() override;

private:
    friend class UiComponent;
    friend class UiObject;
    friend class UiTemplate;

    void Join(UiObject& member);   // without arranging the members yet
    void MemberChanged();
    void PlaceMembers();
    void PlaceLine();
    void PlaceGrid();
    std::vector<UiObject*> ShownMembers() const;

    std::vector<UiObject*> _members;
    Arrangement _arrangement = Arrangement::Free;
    Side _side = Side::Middle;
    float _gapX = 0, _gapY = 0;
    int _columns = 0;
    bool _isPlacing = false, _isLoose = false;
};

}   // namespace engine
