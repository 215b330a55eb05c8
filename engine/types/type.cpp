#include "engine/types/type.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <typeindex>
#include <unordered_map>

#include "engine/base/errors.h"
#include "engine/base/tracked.h"
#include "engine/types/type_of.h"

namespace engine {
namespace {

std::unordered_map<std::type_index, const Type*>& TypesByInfo() {
    static std::unordered_map<std::type_index, const Type*> types;
    return types;
}

}  // namespace

std::string ReadableTypeName(const std::type_info& info) {
    int status = 0;
    char* readable = abi::__cxa_demangle(info.name(), nullptr, nullptr, &status);
    std::string name = readable ? readable : info.name();
    std::free(readable);
    // An unnamed namespace is a place in a file, not part of a name.
    static constexpr std::string_view unnamed = "(anonymous namespace)::";
    for (std::size_t at; (at = name.find(unnamed)) != std::string::npos;) name.erase(at, unnamed.size());
    for (std::size_t at = 0; (at = name.find("::", at)) != std::string::npos;) name.replace(at, 2, ".");
    return name;
}

static std::string WithoutNamespaces(const std::string& name) {
    return name.substr(name.rfind('.', name.find('<')) + 1);  // npos + 1 is 0
}

std::string ShortTypeName(const std::type_info& info) { return WithoutNamespaces(ReadableTypeName(info)); }

template const Type& TypeOf<std::string>();

Attribute::~Attribute() = default;

InjectionPointAttribute::InjectionPointAttribute(bool isLazy) : IsLazy(isLazy) {}
InjectionPointAttribute::~InjectionPointAttribute() = default;

void AttributeList::Add(std::shared_ptr<const Attribute> attribute) { attributes_.push_back(std::move(attribute)); }

void Member::SetField(FieldAddress place) {
    address = place;
    if (!type->CanCopy()) return;
    read = [place, type = type](const void* object, void* value) {
        type->Copy(value, place(const_cast<void*>(object)));
    };
    write = [place, type = type](void* object, const void* value) { type->Copy(place(object), value); };
}

Type::Type(std::string fullName, TypeKind kind)
    : fullName_(std::move(fullName)), name_(WithoutNamespaces(fullName_)), kind_(kind) {
    static std::int32_t lastId = 0;
    id_ = ++lastId;
}

Member& Type::AddMember(std::string name, const Type& type, MemberKind kind) {
    // Whoever asks for it would get the other one.
    if (!name.empty() && std::ranges::find(members_, name, &Member::name) != members_.end())
        throw EngineException("'" + fullName_ + "' has two members called '" + name + "'");
    Member& member = members_.emplace_back();
    member.name = std::move(name);
    member.type = &type;
    member.declaringType = this;
    member.kind = kind;
    return member;
}

void Type::AddInterface(const Type& type) { interfaces_.push_back(&type); }

const Type* Type::OfObject(const Tracked& object) {
    const auto found = TypesByInfo().find(typeid(object));
    return found == TypesByInfo().end() ? nullptr : found->second;
}

void TypeFactory::Remember(const std::type_info& info, const Type& type) { TypesByInfo()[info] = &type; }

bool Type::IsAssignableTo(const Type& other) const {
    if (this == &other || std::find(interfaces_.begin(), interfaces_.end(), &other) != interfaces_.end()) return true;
    if (!pointer_ || !other.pointer_) return false;
    // Which pointers convert to which is known to the language alone, and for two types that meet at run time it
    // answers handlers of exceptions only: asked here as they ask.
    const auto [known, isNew] = assignableTo_.try_emplace(&other);
    void* none = nullptr;
    if (isNew) known->second = other.pointer_->__do_catch(pointer_, &none, 1);
    return known->second;
}

const Member* Type::FindMember(std::string_view name) const {
    for (const Type* type = this; type; type = type->base_)
        for (const Member& member : type->members_)
            if (member.name == name) return &member;
    return nullptr;
}

std::shared_ptr<void> Type::MakeDefault() const { return make_ ? Share(make_(), delete_) : nullptr; }

std::shared_ptr<Tracked> TypeFactory::Own(Tracked* made) { return std::shared_ptr<Tracked>(made); }

std::shared_ptr<Tracked> Type::Create() const {
    if (!create_) throw EngineException("'" + fullName_ + "' has no constructor without parameters");
    return create_();
}

namespace {

/// Every object of a scene file asks for its classes.
struct RegisteredNames {
    std::unordered_map<std::string_view, const Type*> full;
    std::unordered_map<std::string_view, const Type*> last;  ///< none where several have the same

    static RegisteredNames& Get() {
        static RegisteredNames names;
        return names;
    }
};

}  // namespace

TypeRegistry& TypeRegistry::Instance() {
    static TypeRegistry registry;
    return registry;
}

void TypeRegistry::Add(const Type& type) {
    if (std::find(types_.begin(), types_.end(), &type) != types_.end()) return;
    types_.push_back(&type);
    RegisteredNames& names = RegisteredNames::Get();
    names.full.emplace(type.FullName(), &type);
    const auto [namesake, isOnly] = names.last.emplace(type.Name(), &type);
    if (!isOnly) namesake->second = nullptr;
}

const Type* TypeRegistry::Find(std::string_view name) const {
    const RegisteredNames& names = RegisteredNames::Get();
    if (const auto type = names.full.find(name); type != names.full.end()) return type->second;
    const auto type = names.last.find(name);
    return type == names.last.end() ? nullptr : type->second;
}

std::vector<const Type*> TypeRegistry::ConcreteClassesOf(const Type& type) const {
    std::vector<const Type*> classes;
    for (const Type* candidate : types_)
        if (candidate->IsConcreteClass() && candidate->IsAssignableTo(type)) classes.push_back(candidate);
    return classes;
}

}  // namespace engine
