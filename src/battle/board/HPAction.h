#pragma once

#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"

#include <vector>

namespace game::battle {

// A row of hearts on the map. It starts hidden, since the captains show the hearts themselves.
class HPAction : public engine::Component {
public:
    std::vector<engine::Ref<engine::SpriteRenderer>> hpSprites;   // the first child of each shows it as lost
    engine::Ref<engine::Node> GOMiss;
    engine::Ref<engine::TextMesh> Text;

    void OnCreated() override { Object().SetShown(false); }

    // Nothing in the game calls this yet. With `showNote` the note of a lost turn appears for a moment.
    void SetHp(int current, int max, bool showNote);

private:
    engine::Task<> ShowNote();
};
AUTHORED(HPAction, hpSprites, GOMiss, Text)

}   // namespace game::battle
