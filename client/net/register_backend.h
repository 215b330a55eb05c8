#pragma once

namespace KestrowLib {

namespace IOC {
class BucketBuilder;
}

/// Adds what the program needs to call the backend.
void RegisterBackend(IOC::BucketBuilder& services);

}  // namespace KestrowLib
