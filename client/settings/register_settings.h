#pragma once

namespace KestrowLib {

namespace IOC {
class BucketBuilder;
}

/// The classes that are found by name or by kind. Once, before the program starts.
void RegisterSettingsTypes();
/// The preferences, and the managers of all settings.
void RegisterSettingsServices(IOC::BucketBuilder& services);
/// Once the services are there: loads all settings that this device has and opens the preferences, which from then on
/// are saved by themselves. Only the end of the game has to call Prefs::Save(true).
void StartSettings();

}  // namespace KestrowLib
