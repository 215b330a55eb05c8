#pragma once

#include <memory>
#include <vector>

#include "client/base/core/ioc/dependency_container.h"
#include "engine/base/disposable.h"

namespace KestrowLib::IOC {

/// The container of one match or another scope. It is active from its making until it is disposed or destroyed; then
/// the services that it made end with it, those that are IDisposable in the order in which they were made. Don't end it
/// from within one of its own services.
class DisposableDependencyContainer : public engine::IDisposable {
public:
    explicit DisposableDependencyContainer(const Bucket& bucket, Injector::ServiceCallback onServiceInstantiated = {});
    ~DisposableDependencyContainer() override;

    DependencyContainer& Container() const { return *container_; }
    /// Ends all of it even when a service fails; the first error leaves at the end.
    void Dispose() override;

private:
    void OnServiceInstantiated(const std::shared_ptr<engine::Tracked>& instance);

    Injector::ServiceCallback onServiceInstantiated_;
    std::vector<std::weak_ptr<engine::IDisposable>> disposables_;
    std::shared_ptr<DependencyContainer> container_;
    bool isDisposed_ = false;
};

}  // namespace KestrowLib::IOC
