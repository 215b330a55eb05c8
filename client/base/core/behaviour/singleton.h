#pragma once

#include "client/base/core/behaviour/singleton_base.h"
#include "client/base/core/behaviour/update_handlers.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_listeners.h"
#include "client/base/core/ioc/active_container.h"
#include "engine/app/application.h"

namespace KestrowLib {

using Kestrow::SDK::Containers::SingletonFlag;
using Kestrow::SDK::Containers::SingletonNoFeatures;

struct EngineSingletonFlag : SingletonFlag {
    struct IFeatureUpdate {};
    struct IFeatureLateUpdate {};
};
/// Called in the frame pass, in the late pass, in both.
struct SingletonFeaturesUpdate : EngineSingletonFlag, EngineSingletonFlag::IFeatureUpdate {};
struct SingletonFeaturesLateUpdate : EngineSingletonFlag, EngineSingletonFlag::IFeatureLateUpdate {};
struct SingletonFeaturesAllUpdates : EngineSingletonFlag,
                                     EngineSingletonFlag::IFeatureUpdate,
                                     EngineSingletonFlag::IFeatureLateUpdate {};

/// Base of the older managers that are no scene components: has its services filled, may take part in every frame and
/// ends its listening when the game quits. It is gone with the application.
///   class GiftController : public Singleton<GiftController, SingletonFeaturesLateUpdate> {
///   public:
///       void HandleLateUpdate() override;
///   };
///   GiftController::Instance().Check();
template <class T, std::derived_from<SingletonFlag> Flag = SingletonNoFeatures>
class Singleton : public Kestrow::SDK::Containers::SingletonBase<T, Flag>,
                  public IUpdateHandler,
                  protected Events::GlobalListeners {
public:
    void HandleUpdate() override { throw engine::EngineException("HandleUpdate is not implemented"); }
    void HandleLateUpdate() override { throw engine::EngineException("HandleLateUpdate is not implemented"); }
    int GetUpdateOrder() const override { return 0; }
    bool CanUpdate() const override { return true; }

protected:
    /// Runs once, after the constructor. Call the base's first.
    void Initialize() override {
        if (engine::Application::Exists()) engine::Application::Current().Get<EndWithApplication>();
        if (IOC::ActiveContainer::HasContainers()) IOC::ActiveContainer::ResolveInjectionPoints(static_cast<T&>(*this));
        if (std::is_base_of_v<EngineSingletonFlag::IFeatureUpdate, Flag>) UpdateHandlers::RegisterUpdateCallback(*this);
        if (std::is_base_of_v<EngineSingletonFlag::IFeatureLateUpdate, Flag>)
            UpdateHandlers::RegisterUpdateCallback(*this, true);
        AddEventListenerOnce<&Singleton::OnQuit>(this);
    }
    /// The game quits. Call the base's: it ends all listening.
    virtual void Shutdown() { ClearEventListeners(); }

private:
    struct EndWithApplication {
        ~EndWithApplication() { Singleton::Destroy(); }
    };
    void OnQuit(const Events::AppLifeCycleShutdownEvent&) { Shutdown(); }
};

template <class T>
using SingletonDefault = Singleton<T>;

}  // namespace KestrowLib
