#pragma once

namespace sandbox {

class BackendServices;
class GameServer;
class Payouts;

/// What the backend gives for videos besides missions and periodic actions: tickets for the wheel.
void AddAdverts(BackendServices& services, GameServer& game, Payouts& payouts);

}  // namespace sandbox
