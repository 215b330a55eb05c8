#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// The string tables and what shows texts in the player's language.
void RegisterTextTypes();
void RegisterTextServices(KestrowLib::IOC::BucketBuilder& services);
