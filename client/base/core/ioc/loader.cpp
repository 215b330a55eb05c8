#include "client/base/core/ioc/loader.h"

#include "client/base/core/ioc/active_container.h"

namespace KestrowLib::IOC {

void Loader::Load() {
    const auto root = std::make_shared<RootDependencyContainer>(CreateBucket());
    ActiveContainer::Push(root);
    ActiveContainer::Inject(ActiveContainer::Resolve<ILaunchService>()->BuildBucket().Create());
    root->Services = ActiveContainer::Resolve<IServiceContainer>();
    ResolveNonLazyServices();
}

}  // namespace KestrowLib::IOC
