#include "client/base/core/ioc/disposable_dependency_container.h"

#include <exception>
#include <utility>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"

namespace KestrowLib::IOC {

DisposableDependencyContainer::DisposableDependencyContainer(const Bucket& bucket,
                                                             Injector::ServiceCallback onServiceInstantiated)
    : onServiceInstantiated_(std::move(onServiceInstantiated)),
      container_(std::make_shared<DependencyContainer>(
          bucket, Injector::ServiceCallback::Of<&DisposableDependencyContainer::OnServiceInstantiated>(this))) {
    ActiveContainer::Push(container_);
}

DisposableDependencyContainer::~DisposableDependencyContainer() {
    try {
        Dispose();
    } catch (...) {
        Kestrow::SDK::Diagnostics::CoreLogger::Core().Fatal(std::current_exception())("A service failed to end");
    }
}

void DisposableDependencyContainer::OnServiceInstantiated(const std::shared_ptr<engine::Tracked>& instance) {
    onServiceInstantiated_(instance);
    if (const auto disposable = std::dynamic_pointer_cast<engine::IDisposable>(instance))
        disposables_.push_back(disposable);
}

void DisposableDependencyContainer::Dispose() {
    if (std::exchange(isDisposed_, true)) return;
    std::exception_ptr firstError;
    for (const auto& made : std::exchange(disposables_, {})) {
        try {
            if (const auto service = made.lock()) service->Dispose();
        } catch (...) {
            if (!firstError) firstError = std::current_exception();
        }
    }
    disposables_.clear();  // a service made by these goodbyes ends without one
    ActiveContainer::Remove(*container_);
    if (firstError) std::rethrow_exception(firstError);
}

}  // namespace KestrowLib::IOC
