#pragma once

#include <string>

namespace sandbox {

class BackendServices;
class Goods;
class Payouts;

/// The pawns, faces and dice of the game, each sort a collection. Its ordinary things bring a prize, and all of them a
/// larger one.
void AddCollections(BackendServices& services, Goods& goods, Payouts& payouts, std::string catalogueFile);

}  // namespace sandbox
