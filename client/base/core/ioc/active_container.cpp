#include "client/base/core/ioc/active_container.h"

#include <algorithm>
#include <set>

#include "client/base/core/ioc/exceptions.h"
#include "engine/app/application.h"
#include "engine/console/console.h"

namespace KestrowLib::IOC {
namespace {

struct Stack {
    std::vector<std::shared_ptr<DependencyContainer>> containers;  ///< the newest is last
    std::unordered_map<ServiceHashCode, std::shared_ptr<Injector>> owners;
    std::set<const engine::Type*> answeredByNull;
};

Stack& Pushed() {
    static Stack stack;
    return stack;
}

}  // namespace

DependencyContainer& ActiveContainer::Container() {
    if (!HasContainers()) throw Exceptions::NoActiveContainer();
    return *Pushed().containers.back();
}

bool ActiveContainer::HasContainers() { return !Pushed().containers.empty(); }

void ActiveContainer::Push(std::shared_ptr<DependencyContainer> container) {
    auto& containers = Pushed().containers;
    if (std::find(containers.begin(), containers.end(), container) != containers.end()) {
        const DependencyContainer& pushed = *container;
        throw Exceptions::InjectionAlreadyAdded(engine::ReadableTypeName(typeid(pushed)));
    }
    containers.push_back(std::move(container));
    ForgetAnswers();
}

bool ActiveContainer::Remove(const DependencyContainer& container) {
    auto& containers = Pushed().containers;
    const auto found = std::find_if(containers.begin(), containers.end(),
                                    [&](const auto& pushed) { return pushed.get() == &container; });
    if (found == containers.end()) return false;
    const std::shared_ptr<DependencyContainer> removed = *found;
    containers.erase(found);
    ForgetAnswers();
    const auto others = containers;
    for (auto other = others.rbegin(); other != others.rend(); ++other) (*other)->InvalidateBridges(*removed);
    removed->Clear();
    return true;
}

void ActiveContainer::RemoveAll() {
    while (HasContainers()) Remove(Container());
    Pushed().answeredByNull.clear();
}

std::shared_ptr<Injector> ActiveContainer::FindOwner(const ServiceHashCode& key) {
    Stack& stack = Pushed();
    if (const auto known = stack.owners.find(key); known != stack.owners.end()) return known->second;
    for (auto container = stack.containers.rbegin(); container != stack.containers.rend(); ++container)
        if ((*container)->TryGetInjection(key)) return stack.owners[key] = *container;
    return nullptr;
}

void ActiveContainer::ForgetAnswers() { Pushed().owners.clear(); }

void ActiveContainer::OnNullAnswer(const engine::Type& service) { Pushed().answeredByNull.insert(&service); }

void ActiveContainer::OnRegistered(const engine::Type& service, const engine::Type& implementation) {
    if (Pushed().answeredByNull.erase(&service) == 0) return;
    engine::LogWarning("Somebody asked for " + service.FullName() + " before " + implementation.FullName() +
                       " was registered, and got its null form");
}

engine::SceneObject& ActiveContainer::Instantiate(engine::Ref<const engine::SceneObject> original,
                                                  engine::SceneObject* parent, std::optional<engine::Vec3> newPos,
                                                  bool localPos, bool worldPositionStays) {
    Container();
    if (!original)
        throw Exceptions::CanNotSpawnNullTemplate("Would you be so kind to give a non null template? Just say'in...");
    engine::SceneObject& copy = engine::Application::Current().Scenes().Clone(*original);
    if (parent) {
        const engine::Vec3 scale = copy.Transform().LocalScale();
        copy.SetParent(parent, worldPositionStays);
        copy.Transform().SetLocalScale(scale);
    }
    if (newPos && localPos) copy.Transform().SetLocalPosition(*newPos);
    if (newPos && !localPos) copy.Transform().SetPosition(*newPos);
    for (ISpawnable* spawned : copy.GetAll<ISpawnable>()) spawned->OnSpawned();
    return copy;
}

}  // namespace KestrowLib::IOC
