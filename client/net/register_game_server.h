#pragma once

namespace KestrowLib {

namespace IOC {
class BucketBuilder;
}

/// Adds what the program needs to talk to the game server: transport, client and connection.
void RegisterGameServer(IOC::BucketBuilder& services);

}  // namespace KestrowLib
