#pragma once

namespace sandbox {

class GameServer;

/// What players pay for with their coins outside of matches and the store. The prices are the server's own.
void AddSmallPayments(GameServer& game);

}  // namespace sandbox
