/*
 * Works out which members of a class the container has to fill and how a service gets into them.
 * InjectionPointsOf walks the class and its bases, lets Collect pick the declared members of one
 * kind, and keeps the list for later calls. The injector then resolves a service for each point
 * and hands it to Assign, which writes it through the member's address or its setter.
 * MakeReference builds the typed variable that setters and constructor arguments need.
 */
#include "client/base/core/ioc/injection_plan.h"

#include <algorithm>
#include <unordered_map>

#include "client/base/core/extensions/type_helpers.h"
#include "client/base/core/ioc/exceptions.h"

namespace KestrowLib::IOC::Injection {
namespace {

using engine::MemberKind;
using engine::Type;
using engine::TypeKind;

/// None for a member of another type: it is no injection point, whatever it declares.
const Type* ServiceOf(const Type& held, bool isWrapper) {
    // A bridge to something that isn't a service is an error, while an unsuitable shared pointer
    // or plain reference is passed over. Plain references count in wrappers only.
    switch (held.Kind()) {
        case TypeKind::Bridge:
            if (!IsService(*held.Element())) throw Exceptions::NotAnInterface(*held.Element());
            return held.Element();
        case TypeKind::Shared:
            return IsComponent(*held.Element()) ? held.Element() : nullptr;
        case TypeKind::Ref:
            return isWrapper && IsService(*held.Element()) ? held.Element() : nullptr;
        default:
            return nullptr;
    }
}

// Adds the points that one class declares itself; the caller goes through its bases.
void Collect(const Type& type, MemberKind kind, bool isWrapper, std::vector<InjectionPoint>& points) {
    for (const engine::Member& member : type.Members()) {
        const auto* declared = member.attributes.Find<engine::InjectionPointAttribute>();
        if (member.kind != kind || !declared) continue;
        const Type* service = ServiceOf(*member.type, isWrapper);
        if (!service) continue;
        const auto* qualifier = member.attributes.Find<ServiceQualifierAttribute>();
        const auto sameService = [&](const InjectionPoint& point) { return point.service == service; };
        // The reverse search finds the last point of this service, and base() is the position
        // right behind it. With points A, B a further A goes in between: A, A, B. Without a match
        // base() is begin(), and the point goes to the end.
        const auto last = std::find_if(points.rbegin(), points.rend(), sameService).base();
        points.insert(last == points.begin() ? points.end() : last,
                      {.member = &member,
                       .service = service,
                       .qualifier = qualifier ? Qualifier(qualifier->QualifierHashCode) : Qualifier(),
                       .isLazy = declared->IsLazy && member.type->Kind() == TypeKind::Bridge,
                       .isPlainService = member.type->Kind() == TypeKind::Ref});
    }
}

}  // namespace

void InjectionPoint::Assign(engine::Tracked& instance, const std::shared_ptr<engine::Tracked>& value) const {
    // The member belongs to the class that declares it, which may be a base at another address
    // within the object.
    void* object = member->declaringType->Cast(&instance);
    if (member->address) {
        if (!member->type->WriteObject(member->address(object), value.get(), value))
            throw engine::InvalidCastException("The service does not fit a member of type " + member->type->Name());
        return;
    }
    // Without an address the value goes through the setter, which reads it from a temporary
    // variable that lives until this call ends.
    member->write(object, MakeReference(*member->type, value).get());
}

// The reference stays valid when further classes are added, as an unordered_map doesn't move its
// elements. The list is stored when complete, so a class that raises an error is examined again
// next time.
const std::vector<InjectionPoint>& InjectionPointsOf(const Type& type) {
    static std::unordered_map<const Type*, std::vector<InjectionPoint>> known;
    if (const auto found = known.find(&type); found != known.end()) return found->second;
    std::vector<InjectionPoint> points;
    // Properties come before fields within each class. Whether plain references count depends on
    // the class asked about, not on the base that declares the member.
    for (const Type* declaring : Kestrow::SDK::Reflect::TypeHelpers::GetInheritanceHierarchy(type))
        for (const MemberKind kind : {MemberKind::Property, MemberKind::Field})
            Collect(*declaring, kind, IsServiceWrapper(type), points);
    return known[&type] = std::move(points);
}

const engine::Constructor* InjectionConstructorOf(const Type& type) {
    for (const engine::Constructor& constructor : type.Constructors())
        if (constructor.attributes.Find<engine::InjectionPointAttribute>()) return &constructor;
    return nullptr;
}

// The result owns the variable, not the service directly; the caller keeps it for as long as the
// variable is read.
std::shared_ptr<void> MakeReference(const Type& type, const std::shared_ptr<engine::Tracked>& value) {
    const auto reference = type.MakeDefault();
    if (!type.WriteObject(reference.get(), value.get(), value))
        throw engine::InvalidCastException("The service does not fit a variable of type " + type.Name());
    return reference;
}

}  // namespace KestrowLib::IOC::Injection
