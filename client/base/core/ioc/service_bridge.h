#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <typeinfo>

#include "engine/base/ref.h"
#include "engine/types/type_of.h"

namespace KestrowLib::IOC {

class Injector;

/// What all copies of a ServiceBridge share: where the service comes from and, after the first use, the service.
class BaseBridge : public virtual engine::Tracked {
public:
    explicit BaseBridge(const engine::Type& serviceType) : serviceType_(serviceType) {}

    /// Later reads resolve through this injector.
    void Bind(const std::shared_ptr<Injector>& injector, std::optional<std::int32_t> qualifier);
    bool IsBoundTo(const Injector& injector) const;

    bool HasService() const { return bool(service_); }
    /// The service as its interface; made when there is none yet.
    void* GetService() { return service_ ? typed_ : Resolve(); }
    /// Only component services are kept alive by it; all others belong to their container.
    void SetService(const std::shared_ptr<engine::Tracked>& service, bool keepAlive = false);
    void InvalidateService() { SetService(nullptr); }

    const engine::Type& ServiceType() const { return serviceType_; }

private:
    void* Resolve();

    const engine::Type& serviceType_;
    void* typed_ = nullptr;
    engine::Ref<engine::Tracked> service_;
    std::shared_ptr<engine::Tracked> kept_;
    std::weak_ptr<Injector> injector_;
    std::optional<std::int32_t> qualifier_;
    bool wasBound_ = false;
};

[[noreturn]] void ThrowUnboundBridge(const std::type_info& service);

/// A lazy handle to a service: finds or makes it on first use and then costs next to nothing.
///   signals_->Publish(DiceRolled{.value = 6});
/// Filled by the container as an injection point or constructor argument, or taken from ActiveContainer::Resolve.
template <class T>
class ServiceBridge {
public:
    using ServiceType = T;

    ServiceBridge() = default;
    /// For tests and for objects made without a container.
    ServiceBridge(std::shared_ptr<T> service) : shared_(std::make_shared<BaseBridge>(engine::TypeOf<T>())) {
        shared_->SetService(service, true);
    }

    T& Service() const { return *static_cast<T*>(Shared().GetService()); }
    T* operator->() const { return &Service(); }
    /// True once the service has been made and still lives. Ask this in destructors: they must not make services.
    bool HasService() const { return shared_ && shared_->HasService(); }
    /// False while nobody has filled the bridge.
    explicit operator bool() const { return shared_ != nullptr; }

    /// For the container.
    bool Connect(engine::Tracked*, std::shared_ptr<engine::Tracked> shared) {
        shared_ = std::dynamic_pointer_cast<BaseBridge>(shared);
        return shared_ || !shared;
    }

private:
    BaseBridge& Shared() const {
        if (!shared_) ThrowUnboundBridge(typeid(T));
        return *shared_;
    }

    std::shared_ptr<BaseBridge> shared_;
};

}  // namespace KestrowLib::IOC
