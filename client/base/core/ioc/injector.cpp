/*
 * Answers requests for services from registrations kept by service and qualifier. The public
 * Resolve refuses circles, then the keyed one finds the container that owns the answer and lets it
 * share a lazy bridge, make an object for this user, or make the one kept instance. A new object
 * is constructed first and filled afterwards, and both steps call Resolve again for what it needs.
 * Kept instances are recorded in entries_ and latest_, which share the same Made; Forget and Clear
 * must therefore release it from both.
 */
#include "client/base/core/ioc/injector.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/exceptions.h"
#include "client/base/core/ioc/injection_plan.h"

namespace KestrowLib::IOC {
namespace {

using engine::Tracked;
using engine::Type;
using engine::TypeKind;
using TypeList = std::vector<const Type*>;

// Compares addresses, so a type has to be represented by one Type object throughout.
bool Contains(const TypeList& types, const Type& type) {
    return std::find(types.begin(), types.end(), &type) != types.end();
}

// An interface doesn't inherit these: the null form of its base lacks its operations.
const ServiceAttribute* DeclaredBy(const Type& service) { return service.Attributes().Find<ServiceAttribute>(); }

const TypeList& DependenciesOf(const Type& service) {
    static const TypeList none;
    const auto* declared = DeclaredBy(service);
    return declared ? declared->Dependencies : none;
}

const Type* NullServiceOf(const Type& service) {
    const auto* declared = DeclaredBy(service);
    return declared ? declared->NullService : nullptr;
}

// Walks the declared dependencies depth first. The trace is also the list of visited types and
// nothing is taken off it, so it may name side branches: if A needs B and C, and C needs A, it
// holds B, C.
void RejectCircle(const Type& service, const Type& reached, TypeList& trace) {
    if (Contains(DependenciesOf(reached), service)) throw Exceptions::CircularDependency(service, trace);
    for (const Type* dependency : DependenciesOf(reached)) {
        // Without this a circle that bypasses the service, such as B and C needing each other
        // below A, would recurse without end.
        if (Contains(trace, *dependency)) continue;
        trace.push_back(dependency);
        RejectCircle(service, *dependency, trace);
    }
}

// Zero in the key stands for no qualifier, so it must not become a qualifier of value zero.
Qualifier QualifierOf(const ServiceHashCode& key) { return key.Second() ? Qualifier(key.Second()) : Qualifier(); }

}  // namespace

std::shared_ptr<Injector> Injector::Create(const Bucket& bucket, Options options) {
    // Read before the options are moved away. Verify has to wait until a shared_ptr holds the
    // injector, because Resolve calls shared_from_this.
    const bool verify = options.verify;
    const std::shared_ptr<Injector> injector(new Injector(bucket, std::move(options)));
    if (verify) injector->Verify();
    return injector;
}

Injector::Injector(const Bucket& bucket, Options options)
    : onServiceInstantiated_(std::move(options.onServiceInstantiated)), isIsolated_(options.isolated) {
    Inject(bucket);
}

// Clear ends the services in the order of their making; destroying the maps alone would give no
// defined order.
Injector::~Injector() { Clear(); }

// Registrations

void Injector::Inject(const Bucket& bucket) {
    // An entry without implementation just declares its service. It has to come before an
    // implementation of the same service, which declares it as well; the other way round raises
    // DuplicateService.
    for (const Registration& registration : bucket)
        if (registration.implementation)
            Inject(*registration.service, *registration.implementation);
        else
            Register(*registration.service);
}

void Injector::Register(const Type& service) {
    if (!IsService(service)) throw Exceptions::NotAnInterface(service);
    if (Contains(services_, service)) throw Exceptions::DuplicateService(service);
    const TypeList& dependencies = DependenciesOf(service);
    // Looks for each type among those before it; find returns the position itself when there is
    // none. In B, C, B the third is found at the first place and raises the error.
    for (auto type = dependencies.begin(); type != dependencies.end(); ++type)
        if (std::find(dependencies.begin(), type, *type) != type) throw Exceptions::DuplicateDependency(**type);
    const Type* nullService = NullServiceOf(service);
    if (nullService && !nullService->IsAssignableTo(service)) throw Exceptions::NotAssignable(service, *nullService);
    // Comes last, so a refused service leaves the list unchanged.
    services_.push_back(&service);
}

void Injector::Inject(const Type& service, const Type& implementation, Qualifier qualifier) {
    if (!IsService(service)) throw Exceptions::NotAnInterface(service);
    if (!implementation.IsAssignableTo(service)) throw Exceptions::NotAssignable(service, implementation);
    if (!Contains(services_, service)) Register(service);
    // With no qualifier given, the key is derived from the implementation. The checks come first
    // because this line creates the entry if there is none.
    Entry& entry = entries_[qualifier ? ResolveServiceHashCode(service, qualifier)
                                      : ResolveServiceHashCode(service, &implementation)];
    // An entry can have an instance without an implementation, after a null service was made for
    // it. After Clear the instance is gone but the implementation stays, so the key is then
    // refused as a duplicate.
    if (entry.made) throw Exceptions::AlreadyResolved(service);
    if (entry.implementation)
        throw Exceptions::DuplicateServiceImplemenattion(service, implementation, *entry.implementation);
    entry.implementation = &implementation;
    ActiveContainer::ForgetAnswers();
    ActiveContainer::OnRegistered(service, implementation);
}

void Injector::InjectInstance(const Type& service, const Type& implementation, std::shared_ptr<Tracked> instance,
                              Qualifier qualifier) {
    if (IsComponent(service)) throw engine::EngineException("Can not inject an instance to a component");
    if (!IsService(service) || !instance)
        throw engine::EngineException("Can not inject an instance that is not a service");
    // Registers first, so an instance whose key is refused isn't kept.
    Inject(service, implementation, qualifier);
    const ServiceHashCode key =
        qualifier ? ResolveServiceHashCode(service, qualifier) : ResolveServiceHashCode(service, &implementation);
    const auto made = Keep(implementation, std::move(instance));
    // Marks the object as done: AnnounceOnce then returns false, which keeps it from being filled
    // and from being reported to the callback.
    made->isAnnounced = true;
    entries_[key].made = made;
    BridgeOf(service, key).SetService(made->instance);
}

// An entry may exist for its bridge or null service alone, so a found key can still give none.
const Type* Injector::TryGetInjection(const ServiceHashCode& key) const {
    const auto found = entries_.find(key);
    return found == entries_.end() ? nullptr : found->second.implementation;
}

// Returns copies in no defined order. Verify depends on the copy, since resolving may add to
// entries_ while it goes through the keys.
std::vector<ServiceHashCode> Injector::TryGetInjectionsForService(const Type& service) const {
    std::vector<ServiceHashCode> keys;
    for (const auto& [key, entry] : entries_)
        if (key.First() == service.Id() && entry.implementation) keys.push_back(key);
    return keys;
}

void Injector::Verify() {
    for (const Type* service : services_) {
        for (const Type* dependency : DependenciesOf(*service))
            if (!Contains(services_, *dependency)) throw Exceptions::MissingDependency(*dependency);
        const Type* nullService = NullServiceOf(*service);
        if (nullService && !nullService->IsAssignableTo(*service))
            throw Exceptions::InvalidNullService(*service, *nullService);
    }
    for (const Type* service : services_) {
        TypeList trace;
        RejectCircle(*service, *service, trace);
    }
    // Lazy requests test the lookup without constructing a service. A service that was declared
    // without implementation has no key and isn't tried here.
    for (const Type* service : services_)
        for (const ServiceHashCode& key : TryGetInjectionsForService(*service)) Resolve(*service, key, true);
}

// Resolution

Injector::Resolved Injector::Resolve(const Type& service, Qualifier qualifier, bool isLazy) {
    // Compares the service alone, so another qualifier of a service that is being made is refused
    // too, and so is a lazy request. A lazy bridge still breaks a circle if it is first used after
    // the making has ended.
    if (Contains(resolveTrace_, service))
        throw Exceptions::CircularDependency(service, TypeList(resolveTrace_.rbegin(), resolveTrace_.rend()));
    return Resolve(service, ResolveServiceHashCode(service, qualifier), isLazy);
}

Injector::Resolved Injector::Resolve(const Type& service, const ServiceHashCode& key, bool isLazy) {
    if (!IsService(service)) throw Exceptions::NotAnInterface(service);
    // Takes the service off the trace on errors as well; left there, it would be reported as
    // circular from then on.
    struct TraceEntry {
        TraceEntry(TypeList& trace, const Type& service) : trace(trace) { trace.push_back(&service); }
        ~TraceEntry() { trace.pop_back(); }
        TypeList& trace;
    } const entry(resolveTrace_, service);

    const auto [implementation, owner] = FindImplementation(service, key);
    if (!isLazy && !owner->TryGetInjection(key)) ActiveContainer::OnNullAnswer(service);
    // The owner makes the object, not the container that was asked, so the object's own
    // dependencies are looked up from the owner and kept instances stay with it.
    if (IsComponent(service) || IsServiceWrapper(*implementation))
        return owner->MakeForUser(service, *implementation, isLazy, QualifierOf(key));
    return isLazy ? owner->ShareBridge(service, key) : owner->MakeOnce(service, *implementation, key);
}

Injector::Answer Injector::FindImplementation(const Type& service, const ServiceHashCode& key) {
    // Pushed containers go before this one's own registrations. The null service comes after both
    // and is made here, so containers don't share it.
    if (!isIsolated_)
        if (const auto owner = ActiveContainer::FindOwner(key)) return {owner->TryGetInjection(key), owner};
    if (const Type* implementation = TryGetInjection(key)) return {implementation, shared_from_this()};
    if (const Type* nullService = NullServiceOf(service)) return {nullService, shared_from_this()};
    throw Exceptions::NotInjected(service, 0);
}

Injector::Resolved Injector::ShareBridge(const Type& service, const ServiceHashCode& key) {
    // Binding tells the bridge where to ask on first use. BridgeOf also creates the bridge that
    // the next line reads.
    BridgeOf(service, key).Bind(shared_from_this(), QualifierOf(key));
    return {.bridge = entries_[key].bridge, .service = nullptr, .owner = shared_from_this()};
}

// Lazy gives a bridge without a service, a component made at once a service without a bridge, and
// a wrapper made at once both. The object isn't kept here, so the callback doesn't hear of it and
// a failure leaves nothing to forget.
Injector::Resolved Injector::MakeForUser(const Type& service, const Type& implementation, bool isLazy,
                                         Qualifier qualifier) {
    Resolved made{.bridge = nullptr, .service = nullptr, .owner = shared_from_this(), .isUsersOwn = true};
    if (!isLazy) {
        made.service = Construct(implementation);
        ResolveInjectionPoints(*made.service, DependenciesOf(service));
    }
    if (isLazy || !IsComponent(service)) {
        made.bridge = std::make_shared<BaseBridge>(service);
        made.bridge->Bind(shared_from_this(), qualifier);
        made.bridge->SetService(made.service, true);
    }
    return made;
}

Injector::Resolved Injector::MakeOnce(const Type& service, const Type& implementation, const ServiceHashCode& key) {
    std::shared_ptr<Made> made = entries_[key].made;
    if (!made) {
        const auto latest = latest_.find(&implementation);
        const bool servesThisToo = key.Second() == 0 && latest != latest_.end();
        made = servesThisToo ? latest->second : Keep(implementation, Construct(implementation));
        // Returns at once for an object that has been filled before. The entry gets the object
        // afterwards, so it stays empty after a failure.
        Fill(made, DependenciesOf(service));
        entries_[key].made = made;
    }
    // Set on later requests too, since InvalidateBridges may have emptied the bridge while the
    // instance stayed.
    BridgeOf(service, key).SetService(made->instance);
    return {.bridge = entries_[key].bridge, .service = made->instance, .owner = shared_from_this()};
}

// The bridge of a key is reused until Clear, even after Forget, so those who hold it get the
// service that is made later.
BaseBridge& Injector::BridgeOf(const Type& service, const ServiceHashCode& key) {
    Entry& entry = entries_[key];
    if (!entry.bridge) entry.bridge = std::make_shared<BaseBridge>(service);
    return *entry.bridge;
}

// Objects

std::shared_ptr<Tracked> Injector::CreateInstance(const Type& type) {
    std::shared_ptr<Tracked> instance = Construct(type);
    // A plain service becomes the latest of its class and may answer later requests without
    // qualifier. It is kept before it is filled, as AnnounceOnce reports only objects that it
    // finds in latest_.
    if (IsService(type) && !IsComponent(type) && !IsServiceWrapper(type))
        Fill(Keep(type, instance), {});
    else
        ResolveInjectionPoints(*instance);
    return instance;
}

// Wrappers are created without looking for an injection constructor; what they wrap comes in
// through their members.
std::shared_ptr<Tracked> Injector::Construct(const Type& type) {
    const engine::Constructor* constructor = IsServiceWrapper(type) ? nullptr : Injection::InjectionConstructorOf(type);
    if (!constructor) return type.Create();
    if (constructor->parameters.empty()) throw Exceptions::ConstructorInjectionEmpty(type);
    const bool isLazy = constructor->attributes.Find<engine::InjectionPointAttribute>()->IsLazy;
    std::vector<std::shared_ptr<void>> arguments;
    for (const engine::Parameter& parameter : constructor->parameters)
        arguments.push_back(ResolveArgument(parameter, isLazy));
    return constructor->create(arguments);
}

std::shared_ptr<void> Injector::ResolveArgument(const engine::Parameter& parameter, bool isLazy) {
    const Type& held = *parameter.type;
    const bool isBridge = held.Kind() == TypeKind::Bridge;
    if (!isBridge && !(held.Kind() == TypeKind::Shared && IsComponent(*held.Element())))
        throw Exceptions::InvalidInjectionPointParam(parameter.name, held);
    const Type& service = *held.Element();
    if (!IsService(service)) throw Exceptions::NotAnInterfaceParam(parameter.name, service);
    if (isBridge && IsComponent(service) && !isLazy)
        throw Exceptions::InvalidServiceBridgeWithNonLazyComponent(service);
    const auto* qualifier = parameter.attributes.Find<ServiceQualifierAttribute>();
    // A shared pointer needs its object now, so it is resolved at once even when the constructor
    // is declared lazy.
    const Resolved answer =
        Resolve(service, qualifier ? Qualifier(qualifier->QualifierHashCode) : Qualifier(), isLazy && isBridge);
    return Injection::MakeReference(held, isBridge ? answer.bridge : answer.service);
}

void Injector::ResolveInjectionPoints(Tracked& instance, const TypeList& dependencies) {
    const Type* type = Type::OfObject(instance);
    if (!type)
        throw engine::EngineException("The class '" + engine::ReadableTypeName(typeid(instance)) +
                                      "' is not known: its description was never asked for");
    if (!AnnounceOnce(instance, *type)) return;

    const auto& points = Injection::InjectionPointsOf(*type);
    // What remains after striking out the points are dependencies that the class doesn't take: A
    // and B declared with a point for A leaves B. This is settled before the hooks run or a member
    // is written.
    TypeList missing = dependencies;
    for (const auto& point : points) std::erase(missing, point.service);
    if (!missing.empty()) throw Exceptions::MissingInjectionPoints(*type, missing);

    if (auto* hook = dynamic_cast<IPreInjectionHook*>(&instance)) hook->PreInjection();
    for (const auto& point : points) {
        const Resolved answer = Resolve(*point.service, point.qualifier, point.isLazy);
        // Without a bridge the answer is a component made at once, and the member gets the object
        // itself.
        const bool takesService = point.isPlainService || !answer.bridge;
        point.Assign(instance, takesService ? answer.service : answer.bridge);
    }
    if (auto* hook = dynamic_cast<IPostInjectionHook*>(&instance)) hook->PostInjection();
}

bool Injector::AnnounceOnce(const Tracked& instance, const Type& type) {
    const auto found = latest_.find(&type);
    // Objects that aren't kept here, or are no longer the latest of their class, are filled
    // without being reported.
    if (found == latest_.end() || found->second->instance.get() != &instance) return true;
    // An own reference, because the callback may make services and thereby change latest_.
    const std::shared_ptr<Made> made = found->second;
    if (made->isAnnounced) return false;
    // Set before the callback and before filling, so a request that comes back to this object
    // through another of its services doesn't start filling it again.
    made->isAnnounced = true;
    onServiceInstantiated_(made->instance);
    return true;
}

// Replaces the previous latest of the class, which lives on if an entry or somebody else holds it.
// Numbers rise with each object kept and give Clear its order.
std::shared_ptr<Injector::Made> Injector::Keep(const Type& type, std::shared_ptr<Tracked> instance) {
    return latest_[&type] = std::make_shared<Made>(Made{std::move(instance), ++lastNumber_});
}

void Injector::Fill(const std::shared_ptr<Made>& made, const TypeList& dependencies) {
    try {
        ResolveInjectionPoints(*made->instance, dependencies);
    } catch (...) {
        Forget(made);  // nobody may get a half-filled service; the next request tries again
        throw;
    }
}

// Pass a reference held outside both maps: one into them would turn null halfway and match nothing
// more. Several entries can hold the same object, and one that has an object has a bridge too.
void Injector::Forget(const std::shared_ptr<Made>& made) {
    std::erase_if(latest_, [&](const auto& latest) { return latest.second == made; });
    for (auto& [key, entry] : entries_) {
        if (entry.made != made) continue;
        entry.made = nullptr;
        entry.bridge->InvalidateService();
    }
}

void Injector::Clear() {
    // Everything is moved out of the maps first, so a service that calls back while it ends
    // doesn't find the old instances. An object held by several entries is listed several times
    // and let go with the last of them.
    std::vector<std::shared_ptr<Made>> ending;
    std::vector<std::shared_ptr<BaseBridge>> bridges;
    for (auto& [key, entry] : entries_) {
        if (entry.made) ending.push_back(std::exchange(entry.made, nullptr));
        if (entry.bridge) bridges.push_back(std::exchange(entry.bridge, nullptr));
    }
    for (auto& [type, made] : std::exchange(latest_, {})) ending.push_back(made);
    // In the order of their making: whoever came first asked for those after it and may need them to its end.
    std::sort(ending.begin(), ending.end(), [](const auto& a, const auto& b) { return a->number < b->number; });
    // Released one by one, since a vector doesn't promise the order in which it destroys its
    // elements. The bridges are left as they are until this is over.
    for (auto& made : ending) made = nullptr;
    for (const auto& bridge : bridges) bridge->InvalidateService();
}

// Touches the bridges alone; instances made here and their registrations stay.
void Injector::InvalidateBridges(const Injector& injector) {
    for (auto& [key, entry] : entries_)
        if (entry.bridge && entry.bridge->IsBoundTo(injector)) entry.bridge->InvalidateService();
}

}  // namespace KestrowLib::IOC
