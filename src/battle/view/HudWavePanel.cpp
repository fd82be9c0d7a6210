#include "battle/view/HudWavePanel.h"

#include "engine/ui/UiRoot.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/TextField.h"
#include "framework/define/PathDF.h"
#include "ui_common/tools/CommonTools.h"

namespace game::battle {
namespace {

using engine::List;
using engine::TextField;

constexpr float fullBarWidth = 510;

}   // namespace

HudWavePanel::HudWavePanel(engine::UiComponent& panel)
    : _panel(panel),
      _player{panel.Get<List>("list_player"), panel.Get<TextField>("text_player"), panel.Get("n1")},
      _opponent{panel.Get<List>("list_opponent"), panel.Get<TextField>("text_opponent"), panel.Get("n2")} {
    for (const List* slots : {&_player.Slots, &_opponent.Slots})
        for (int quality = 0; quality < slots->ChildCount(); ++quality)
            slots->ChildAt(quality)->SetIcon(PathDF::XMain + ("monster_" + std::to_string(quality + 1)));
    ClearMonsters(ECamp::Player);
    ClearMonsters(ECamp::Opponent);
    HideMonstersList();
}

void HudWavePanel::SetMonsterCount(ECamp camp, std::span<const int> counts) {
    UpdateMonsterCount(camp, counts);
    SideOf(camp).Slots.SetVisible(false);
}

void HudWavePanel::UpdateMonsterCount(ECamp camp, std::span<const int> counts) {
    const List& slots = SideOf(camp).Slots;
    for (int quality = 0; quality < slots.ChildCount(); ++quality) {
        const int count = size_t(quality) < counts.size() ? counts[size_t(quality)] : 0;
        engine::UiObject& slot = *slots.ChildAt(quality);
        slot.SetVisible(count > 0);
        if (count > 0) slot.SetTitle(std::to_string(count));
    }
}

void HudWavePanel::UpdateMonsterHp(ECamp camp, int hp, float ratio) {
    Side& side = SideOf(camp);
    side.Hp.SetText(CommonTools::FormatNum(hp));
    side.Bar.SetWidth(ratio * fullBarWidth);
}

void HudWavePanel::ClearMonsters(ECamp camp) {
    UpdateMonsterCount(camp, {});
    UpdateMonsterHp(camp, 0, 0);
}

void HudWavePanel::ShowMonsterList(bool boss) {
    _panel.GetController("waveType").SetPage(boss ? "boss" : "normal");
    if (boss) return;
    _player.Slots.SetVisible(true);
    _opponent.Slots.SetVisible(true);
}

// A sinking panel is hidden when it is down.
void HudWavePanel::HideMonstersList() {
    if (!_panel.GetTransition("hp_down").IsPlaying()) _panel.GetController("waveType").SetPage("none");
}

bool HudWavePanel::IsShown() const { return _panel.GetController("waveType").Index() != 0; }

void HudWavePanel::PlayMonsterInfoTS(bool down) {
    engine::Transition &rise = _panel.GetTransition("hp_up"), &sink = _panel.GetTransition("hp_down");
    if (down) {
        rise.Stop();
        // In a boss wave it may not have come up yet.
        if (_panel.Alpha() > 0) sink.Play([this] { _panel.GetController("waveType").SetPage("none"); });
        return;
    }
    sink.Stop();
    // It rises with empty counters, so that the wisps have something to fly into.
    if (!IsShown()) _panel.GetController("waveType").SetPage("normal");
    rise.Play();
}

std::optional<engine::Vector3> HudWavePanel::GetQualityPos(int quality) {
    const engine::UiObject* slot = _player.Slots.ChildAt(quality);
    if (!slot) return std::nullopt;
    _player.Slots.Settle();
    const float half = slot->Height() / 2;
    const engine::Vector2 place = slot->ToRoot({half, half}) - _panel.Shift();   // the panel may still be rising
    return engine::UiRoot::Get().ToWorld(place).Plane().WithZ();
}

}   // namespace game::battle
