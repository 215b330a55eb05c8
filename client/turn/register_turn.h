#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// Lets every match have its turn flow, and makes the dice known to scene files.
void RegisterTurnTypes();
/// Adds what outlives a match.
void RegisterTurnServices(KestrowLib::IOC::BucketBuilder& services);
