#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

namespace TandrelRudivirod::Domain::Providers {

/// Adds all match providers to the services of the whole program.
void RegisterMatchProviders(KestrowLib::IOC::BucketBuilder& services);

}  // namespace TandrelRudivirod::Domain::Providers
