#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

namespace TandrelRudivirod::Domain::Requests {

/// Those that live as long as the match.
void RegisterMatchRequests(KestrowLib::IOC::BucketBuilder& services);
/// Those of the whole program.
void RegisterRequests(KestrowLib::IOC::BucketBuilder& services);

}  // namespace TandrelRudivirod::Domain::Requests
