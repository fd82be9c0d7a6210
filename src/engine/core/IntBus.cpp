/*
 * Passes a message to the handlers of its number and catches what each one throws, so that the
 * remaining handlers still run.
 */
#include "engine/core/IntBus.h"

#include "engine/core/Errors.h"
#include "engine/core/NestedSends.h"

namespace engine {

void IntBus::Send(int id, const Message* message) {
    const NestedSend nested;
    if (nested.IsTooDeep()) return;
    _table.CallNewestFirst(uint32_t(id), message, [](const Table::Handler& handler, const Message* sent) {
        try {
            handler(sent);
        } catch (...) {
            LogCurrentError("a message handler");
        }
    });
}

}   // namespace engine
