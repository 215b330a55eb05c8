#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// Makes the board's components known to scene files, and its services to every match.
void RegisterBoardTypes();
/// Adds what outlives a match.
void RegisterBoardServices(KestrowLib::IOC::BucketBuilder& services);
