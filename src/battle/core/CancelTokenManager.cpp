#include "battle/core/CancelTokenManager.h"

namespace game::battle {

engine::CancelToken CancelTokenManager::Get(CancelTokenType type) {
    if (!Source(type)) AddNewToken(type);
    return Source(type)->Token();
}

void CancelTokenManager::CancelAll() {
    for (std::optional<engine::CancelSource> source : _sources)
        if (source) source->Cancel();
    _sources = {};
}

void CancelTokenManager::CancelToken(CancelTokenType type) {
    if (!Source(type)) return;
    // Cancelled tasks resume inside the call, and must still find the cancelled token.
    engine::CancelSource source = *Source(type);
    source.Cancel();
    Source(type).reset();
}

bool CancelTokenManager::IsCanceled(CancelTokenType type) { return Source(type) && Source(type)->IsCancelled(); }

}   // namespace game::battle
