#include "engine/core/Ref.h"

#include "engine/core/value/TypeName.h"

#include <stdexcept>
#include <vector>

namespace engine {
namespace {

// A slot's generation is incremented when its object drops its references; the slot is then reused.
struct Slots {
    std::vector<uint32_t> generations{0};
    std::vector<uint32_t> free;
};

// Never destroyed, because static objects still release their slots while the process exits.
Slots& AllSlots() {
    static Slots* slots = new Slots;
    return *slots;
}

}   // namespace

detail::SlotTable detail::refSlots;

void detail::ThrowDeadRef(const std::type_info& pointerType) {
    std::string name = NameOf(pointerType);
    name.pop_back();   // the asterisk
    throw std::logic_error("a Ref<" + name + "> was used, but its object is gone or was never set");
}

uint32_t Referable::Slot() const {
    if (_slot) return _slot;
    Slots& slots = AllSlots();
    if (slots.free.empty()) {
        _slot = uint32_t(slots.generations.size());
        slots.generations.push_back(0);
        detail::refSlots.generations = slots.generations.data();
    } else {
        _slot = slots.free.back();
        slots.free.pop_back();
    }
    return _slot;
}

void Referable::ForgetRefs() {
    if (!_slot) return;
    Slots& slots = AllSlots();
    ++slots.generations[_slot];
    slots.free.push_back(_slot);
    _slot = 0;
}

}   // namespace engine
