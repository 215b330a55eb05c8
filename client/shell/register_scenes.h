#pragma once

namespace KestrowLib::IOC {
class BucketBuilder;
}

/// The components that run scenes, and the assets that describe groups of them.
void RegisterSceneTypes();

/// Adds what loads scenes.
void RegisterTravelServices(KestrowLib::IOC::BucketBuilder& services);
