#pragma once

namespace sandbox {

class GameServer;
class Store;
struct BackendOptions;

/// What the game server itself has to say to players of older lobbies, when the backend's campaigns are off: a greeting
/// with a button, two packs, and a lottery.
void AddOlderCampaigns(GameServer& game, const Store& store, const BackendOptions& options);

}  // namespace sandbox
