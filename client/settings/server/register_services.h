#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// Adds the settings that the server sends, and what answers from them.
void RegisterServerSettingsServices(KestrowLib::IOC::BucketBuilder& services);
