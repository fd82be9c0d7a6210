#pragma once

namespace game {

// What is sold outside the Shop tab: gift packs, the welcome offer, tickets, and the dormant piggy bank and funds.
void RegisterOffers();

}   // namespace game
