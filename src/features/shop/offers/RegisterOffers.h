#pragma once

namespace game {

// What is sold outside the Shop tab: gift packs, the offer for new players, tickets, and the dormant piggy bank and
// funds.
void RegisterOffers();

}   // namespace game
