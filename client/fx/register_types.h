#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// Makes the effects' components known to scene files.
void RegisterFxTypes();
void RegisterFxServices(KestrowLib::IOC::BucketBuilder& services);
