#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// Adds what matches need for the whole run of the program: their providers, the game service, the requests from
/// outside of a match, the choice of the game and the countdown.
void RegisterMatchServices(KestrowLib::IOC::BucketBuilder& services);
