#pragma once

#include "client/base/core/ioc/loader.h"

namespace KestrowLib::IOC {

/// Composes the services that live as long as the program. Each subsystem registers its own, see client/subsystems.h;
/// what depends on the game is decided here:
///   class OtherGameLoader : public SubsystemLoader { void BindLauncher(BucketBuilder& services) override; };
/// The project settings name the class that is used.
class SubsystemLoader : public Loader {
protected:
    Bucket CreateBucket() override { return BuildBucket().Create(); }
    virtual BucketBuilder BuildBucket();
    /// The launch service of the platform.
    virtual void BindLauncher(BucketBuilder& services);
    void ResolveNonLazyServices() override;
};

/// For programs without a game of their own.
class DefaultSubsystemLoader : public SubsystemLoader {};

}  // namespace KestrowLib::IOC

namespace TandrelRudivirod::Application {

class TandrelRudivirodSubsystemLoader : public KestrowLib::IOC::SubsystemLoader {
protected:
    void BindLauncher(KestrowLib::IOC::BucketBuilder& services) override;
};

}  // namespace TandrelRudivirod::Application
