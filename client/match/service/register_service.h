#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

namespace TandrelRudivirod::Domain::GameFramework {

/// Adds the game service to the services of the whole program.
void RegisterGameService(KestrowLib::IOC::BucketBuilder& services);

}  // namespace TandrelRudivirod::Domain::GameFramework
