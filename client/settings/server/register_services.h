#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// Adds the settings that the server sends, and what answers from them.
void RegisterServerSettingsServices(KestrowLib::IOC::BucketBuilder& services);
/// Once the preferences are open: asks the server for new ones. Until they come the game runs on the stored ones.
void StartServerSettings();
