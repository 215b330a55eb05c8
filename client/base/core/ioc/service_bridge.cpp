#include "client/base/core/ioc/service_bridge.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/exceptions.h"

namespace KestrowLib::IOC {

void BaseBridge::Bind(const std::shared_ptr<Injector>& injector, std::optional<std::int32_t> qualifier) {
    injector_ = injector;
    qualifier_ = qualifier;
    wasBound_ = true;
}

bool BaseBridge::IsBoundTo(const Injector& injector) const { return injector_.lock().get() == &injector; }

void BaseBridge::SetService(const std::shared_ptr<engine::Tracked>& service, bool keepAlive) {
    void* typed = serviceType_.Cast(service.get());
    if (service && !typed) throw engine::InvalidCastException("The service is not a " + serviceType_.FullName());
    typed_ = typed;
    service_ = service.get();
    kept_ = keepAlive ? service : nullptr;
}

void* BaseBridge::Resolve() {
    auto injector = injector_.lock();
    // Its container is gone, but those that are left may know the service.
    if (!injector && wasBound_ && ActiveContainer::HasContainers())
        injector = ActiveContainer::Container().shared_from_this();
    if (!injector) throw Exceptions::LazyInjectionIsMissingInjector(serviceType_.FullName());
    const Injector::Resolved answer = injector->Resolve(serviceType_, qualifier_, false);
    injector_ = answer.owner;
    SetService(answer.service, answer.isUsersOwn);
    return typed_;
}

void ThrowUnboundBridge(const std::type_info& service) {
    throw Exceptions::LazyInjectionIsMissingInjector(engine::ReadableTypeName(service));
}

}  // namespace KestrowLib::IOC
