#pragma once

#include <concepts>
#include <deque>
#include <map>
#include <string>
#include <typeinfo>

#include "engine/base/errors.h"
#include "engine/base/ref.h"
#include "engine/data/value.h"
#include "engine/math/rotation.h"
#include "engine/math/vec.h"
#include "engine/types/type.h"

namespace engine {

template <class T>
const Type& TypeOf();

/// Made in one source file: nearly every other one mentions it.
extern template const Type& TypeOf<std::string>();

template <class T>
class ClassBuilder;

template <class T>
concept DescribedClass = requires(ClassBuilder<T>& type) {
    T::Describe(type);
};

/// Names an enumeration's members for scene files, records and logs:
///   inline auto EnumNames(Suit*) { return std::vector<EnumValue>{{"Hearts", 0}, {"Spades", 1}}; }
/// beside the enumeration, in its namespace.
template <class T>
concept NamedEnum = std::is_enum_v<T> && requires {
    EnumNames(static_cast<T*>(nullptr));
};

/// A handle to a service declares `using ServiceType = …;` (its interface) to be recognised as a bridge.
template <class T>
concept BridgeLike = requires {
    typename T::ServiceType;
};

/// For marker interfaces that a class may inherit several times over: their header specialises it to declare them on
/// all descendants. Everything else that a class derives from is known anyway.
template <class T>
struct ImpliedInterfaces {
    static void Declare(ClassBuilder<T>&) {}
};

/// The class whose description another one without its own inherits.
template <class Parent>
const Type& OwnerOfDescription(void (*)(ClassBuilder<Parent>&)) {
    return TypeOf<Parent>();
}

std::string ReadableTypeName(const std::type_info& info);
/// The same without namespaces and outer classes.
std::string ShortTypeName(const std::type_info& info);

/// Builds the one Type of each class. Only TypeOf uses it.
struct TypeFactory {
    template <class T>
    static constexpr TypeKind KindOf() {
        if constexpr (std::is_same_v<T, bool>)
            return TypeKind::Bool;
        else if constexpr (std::is_enum_v<T>)
            return TypeKind::Enum;
        else if constexpr (std::is_integral_v<T>) {
            constexpr int width = sizeof(T) == 1 ? 0 : sizeof(T) == 2 ? 2 : sizeof(T) == 4 ? 4 : 6;
            return TypeKind(int(TypeKind::Int8) + width + (std::is_unsigned_v<T> ? 1 : 0));
        } else if constexpr (std::is_same_v<T, float>)
            return TypeKind::Float;
        else if constexpr (std::is_same_v<T, double>)
            return TypeKind::Double;
        else if constexpr (std::is_same_v<T, std::string>)
            return TypeKind::Text;
        else if constexpr (std::is_same_v<T, Color>)
            return TypeKind::Color;
        else if constexpr (std::is_same_v<T, Vec2>)
            return TypeKind::Vec2;
        else if constexpr (std::is_same_v<T, Vec3>)
            return TypeKind::Vec3;
        else if constexpr (std::is_same_v<T, Rotation>)
            return TypeKind::Rotation;
        else if constexpr (std::is_same_v<T, Value>)
            return TypeKind::Value;
        else if constexpr (std::is_same_v<T, Table>)
            return TypeKind::Table;
        else if constexpr (BridgeLike<T>)
            return TypeKind::Bridge;
        else if constexpr (std::is_class_v<T>)
            return TypeKind::Class;
        else
            return TypeKind::Other;
    }

    template <class T>
    static Type& Storage() {
        static Type& type = Make<T>();
        return type;
    }

    template <class T>
    static void Fill(Type& type, T*);
    template <class T>
    static void Fill(Type& type, std::vector<T>*) {
        FillList<std::vector<T>>(type);
    }
    template <class T>
    static void Fill(Type& type, std::deque<T>*) {
        FillList<std::deque<T>>(type);
    }
    template <class List>
    static void FillList(Type& type);
    template <class T>
    static void Fill(Type& type, std::map<std::string, T>*);
    template <class T>
    static void Fill(Type& type, Ref<T>*);
    template <class T>
    static void Fill(Type& type, std::shared_ptr<T>*);

    template <class T>
    static const Type& Described() {
        Type& type = Storage<T>();
        if (type.described_) return type;
        type.described_ = true;  // first, so that classes may mention one another
        Fill(type, static_cast<T*>(nullptr));
        return type;
    }

    /// Of a member or a parameter. Only there are tracked objects copied: others needn't have the code for it.
    template <class T>
    static const Type& DescribedValue() {
        const Type& type = TypeOf<T>();
        if constexpr (std::is_base_of_v<Tracked, T>)
            if (!type.copy_) AddCopying<T>(Storage<T>());
        return type;
    }

private:
    template <class T>
    static Type& Make() {
        auto* type = new Type(ReadableTypeName(typeid(T)), KindOf<T>());  // lives as long as the program
        if constexpr (!std::is_base_of_v<Tracked, T>) AddCopying<T>(*type);
        Remember(typeid(T), *type);
        return *type;
    }
    template <class T>
    static void AddCopying(Type& type) {
        if constexpr (std::is_copy_assignable_v<T> && std::is_copy_constructible_v<T> &&
                      std::is_default_constructible_v<T>) {
            type.copy_ = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
            type.make_ = []() -> void* { return new T(); };
            type.delete_ = [](void* value) { delete static_cast<T*>(value); };
        }
    }
    static void Remember(const std::type_info& info, const Type& type);
    /// Compiled once, while std::make_shared is compiled for each class.
    static std::shared_ptr<Tracked> Own(Tracked* made);
};

template <class T>
const Type& TypeOf() {
    return TypeFactory::Described<std::remove_cv_t<T>>();
}

/// Describes a class once for the type registry, the injection, the records and the scene files:
///   static void Describe(ClassBuilder<Pet>& type) { type.Base<Actor>().Field("delay", &Pet::delay_); }
template <class T>
class ClassBuilder {
public:
    explicit ClassBuilder(Type& type) : type_(type) {}

    template <class Parent>
    ClassBuilder& Base() {
        static_assert(std::is_base_of_v<Parent, T>);
        type_.base_ = &TypeOf<Parent>();
        return *this;
    }

    /// Hardly ever needed: what a class derives from is known. See ImpliedInterfaces.
    template <class... Interfaces>
    ClassBuilder& Implements() {
        static_assert((std::is_base_of_v<Interfaces, T> && ...));
        (type_.AddInterface(TypeOf<Interfaces>()), ...);
        return *this;
    }

    /// Marks an interface whose own operations don't show that it is one.
    ClassBuilder& Interface() {
        type_.kind_ = TypeKind::Interface;
        return *this;
    }

    template <std::derived_from<Attribute> A>
    ClassBuilder& With(A attribute) {
        type_.attributes_.Add(std::make_shared<A>(std::move(attribute)));
        return *this;
    }

    template <class Owner, class Held, std::derived_from<Attribute>... Attributes>
    ClassBuilder& Field(std::string name, Held Owner::*field, Attributes... attributes) {
        Member& member = Add<Held>(std::move(name), MemberKind::Field, std::move(attributes)...);
        member.SetField(FieldAddress(static_cast<Held T::*>(field)));
        return *this;
    }

    /// A member that the service container fills: a service bridge, or a component service of the object's own.
    template <class Owner, class Held, std::derived_from<Attribute>... Attributes>
    ClassBuilder& Inject(Held Owner::*field, Attributes... attributes) {
        static_assert(
            BridgeLike<Held> || requires(Held held) { held.get(); } || requires(Held held) { held.Get(); },
            "only a bridge or a pointer to a service can be filled");
        if constexpr ((std::is_same_v<Attributes, InjectionPointAttribute> || ...))
            return Field({}, field, std::move(attributes)...);
        else
            return Field({}, field, InjectionPointAttribute(), std::move(attributes)...);
    }

    /// Either accessor may be null.
    template <class Getter, class Setter, std::derived_from<Attribute>... Attributes>
    ClassBuilder& Property(std::string name, Getter getter, Setter setter, Attributes... attributes) {
        using Held = typename PropertyType<Getter, Setter>::Type;
        Member& member = Add<Held>(std::move(name), MemberKind::Property, std::move(attributes)...);
        if constexpr (!std::is_null_pointer_v<Getter>)
            member.read = [getter](const void* object, void* value) {
                *static_cast<Held*>(value) = std::invoke(getter, *static_cast<const T*>(object));
            };
        if constexpr (!std::is_null_pointer_v<Setter>)
            member.write = [setter](void* object, const void* value) {
                std::invoke(setter, *static_cast<T*>(object), *static_cast<const Held*>(value));
            };
        return *this;
    }

    /// Something without a value that a scene file can ask for, see EventCall.
    template <class Owner, class Result>
    ClassBuilder& Operation(std::string name, Result (Owner::*method)()) {
        Add<void>(std::move(name), MemberKind::Operation).write = [method](void* object, const void*) {
            (static_cast<T*>(object)->*method)();
        };
        return *this;
    }

    /// A constructor that can be called with values made at run time. Names and attributes belong to the parameters.
    template <class... Arguments, std::derived_from<Attribute>... Attributes>
    ClassBuilder& Constructor(std::vector<std::string> names, Attributes... attributes) {
        engine::Constructor constructor;
        (constructor.attributes.Add(std::make_shared<Attributes>(std::move(attributes))), ...);
        std::size_t index = 0;
        ((constructor.parameters.push_back(
              {index < names.size() ? names[index] : "", &TypeFactory::DescribedValue<std::decay_t<Arguments>>(), {}}),
          ++index),
         ...);
        if constexpr (std::is_base_of_v<Tracked, T> && !std::is_abstract_v<T>)
            constructor.create = [](std::span<const std::shared_ptr<void>> values) {
                return Construct<Arguments...>(values, std::index_sequence_for<Arguments...>());
            };
        type_.constructors_.push_back(std::move(constructor));
        return *this;
    }

    /// The constructor that the service container calls: .InjectConstructor<ServiceBridge<IDice>,
    /// ServiceBridge<IBoard>>()
    template <class... Arguments, std::derived_from<Attribute>... Attributes>
    ClassBuilder& InjectConstructor(std::vector<std::string> names = {}, Attributes... attributes) {
        if constexpr ((std::is_same_v<Attributes, InjectionPointAttribute> || ...))
            return Constructor<Arguments...>(std::move(names), std::move(attributes)...);
        else
            return Constructor<Arguments...>(std::move(names), InjectionPointAttribute(), std::move(attributes)...);
    }

    /// Adds a declaration to the parameter with this name of the constructor declared last.
    template <std::derived_from<Attribute> A>
    ClassBuilder& WithParameter(std::string_view name, A attribute) {
        for (Parameter& parameter : type_.constructors_.back().parameters)
            if (parameter.name == name) parameter.attributes.Add(std::make_shared<A>(std::move(attribute)));
        return *this;
    }

    const Type& Get() const { return type_; }

private:
    template <class Getter, class Setter>
    struct PropertyType {
        using Type = std::decay_t<std::invoke_result_t<Getter, const T&>>;
    };
    template <class Owner, class Result, class Argument>
    struct PropertyType<std::nullptr_t, Result (Owner::*)(Argument)> {
        using Type = std::decay_t<Argument>;
    };

    template <class... Arguments, std::size_t... Index>
    static std::shared_ptr<Tracked> Construct([[maybe_unused]] std::span<const std::shared_ptr<void>> values,
                                              std::index_sequence<Index...>) {
        return std::make_shared<T>(*static_cast<std::decay_t<Arguments>*>(values[Index].get())...);
    }

    template <class Held, class... Attributes>
    Member& Add(std::string name, MemberKind kind, Attributes... attributes) {
        Member& member = type_.AddMember(std::move(name), TypeFactory::DescribedValue<Held>(), kind);
        (member.attributes.Add(std::make_shared<Attributes>(std::move(attributes))), ...);
        return member;
    }

    Type& type_;
};

template <class... Classes>
void TypeRegistry::Add() {
    (Add(TypeOf<Classes>()), ...);
}

template <class T>
void TypeFactory::Fill(Type& type, T*) {
    type.isAbstract_ = std::is_abstract_v<T>;
    if constexpr (std::is_enum_v<T>) {
        type.readEnum_ = [](const void* value) { return std::int64_t(*static_cast<const T*>(value)); };
        type.writeEnum_ = [](void* value, std::int64_t number) { *static_cast<T*>(value) = T(number); };
        if constexpr (NamedEnum<T>) type.enumValues_ = EnumNames(static_cast<T*>(nullptr));
    } else if constexpr (BridgeLike<T>) {
        type.element_ = &TypeOf<typename T::ServiceType>();
        type.writeObject_ = [](void* bridge, Tracked* object, std::shared_ptr<Tracked> owner) {
            return static_cast<T*>(bridge)->Connect(object, std::move(owner));
        };
    } else if constexpr (std::is_class_v<T>) {
        if constexpr (std::is_base_of_v<Tracked, T>) {
            type.pointer_ = &typeid(T*);
            type.cast_ = [](Tracked* object) -> void* { return dynamic_cast<T*>(object); };
            type.readObject_ = [](const void* object) -> Tracked* {
                return const_cast<T*>(static_cast<const T*>(object));
            };
            if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
                type.create_ = []() -> std::shared_ptr<Tracked> {
                    if constexpr (requires { std::declval<T&>().weak_from_this(); })
                        return std::make_shared<T>();
                    else
                        return Own(new T());
                };
        }
        const std::string& name = type.Name();
        const bool namedAsInterface = name.size() > 1 && name[0] == 'I' && name[1] >= 'A' && name[1] <= 'Z';
        if (namedAsInterface && (std::is_abstract_v<T> || !DescribedClass<T>)) type.kind_ = TypeKind::Interface;
        if constexpr (DescribedClass<T>) {
            ClassBuilder<T> builder(type);
            T::Describe(builder);
        } else if constexpr (requires { OwnerOfDescription(&T::Describe); }) {
            type.base_ = &OwnerOfDescription(&T::Describe);
        }
        ClassBuilder<T> builder(type);
        ImpliedInterfaces<T>::Declare(builder);
    }
}

template <class List>
void TypeFactory::FillList(Type& type) {
    using Item = typename List::value_type;
    type.kind_ = TypeKind::List;
    type.element_ = &TypeOf<Item>();
    type.listSize_ = [](const void* list) { return static_cast<const List*>(list)->size(); };
    type.listResize_ = [](void* list, std::size_t size) { static_cast<List*>(list)->resize(size); };
    if constexpr (!std::is_same_v<List, std::vector<bool>>)  // packed bits have no address; those of a deque do
        type.listItem_ = [](void* list, std::size_t i) -> void* { return &(*static_cast<List*>(list))[i]; };
}

template <class T>
void TypeFactory::Fill(Type& type, std::map<std::string, T>*) {
    using Map = std::map<std::string, T>;
    type.kind_ = TypeKind::Dictionary;
    type.element_ = &TypeOf<T>();
    type.dictionaryItem_ = [](void* map, const std::string& key) -> void* { return &(*static_cast<Map*>(map))[key]; };
    type.dictionaryWalk_ = [](const void* map, const std::function<void(const std::string&, const void*)>& visit) {
        for (const auto& [key, value] : *static_cast<const Map*>(map)) visit(key, &value);
    };
    type.dictionaryClear_ = [](void* map) { static_cast<Map*>(map)->clear(); };
}

template <class T>
void TypeFactory::Fill(Type& type, Ref<T>*) {
    type.kind_ = TypeKind::Ref;
    type.element_ = &TypeOf<T>();
    type.readObject_ = [](const void* ref) -> Tracked* { return static_cast<const Ref<T>*>(ref)->Get(); };
    type.writeObject_ = [](void* ref, Tracked* object, std::shared_ptr<Tracked>) {
        T* target = dynamic_cast<T*>(object);
        if (object && !target) return false;
        *static_cast<Ref<T>*>(ref) = target;
        return true;
    };
}

template <class T>
void TypeFactory::Fill(Type& type, std::shared_ptr<T>*) {
    using Plain = std::remove_const_t<T>;
    type.kind_ = TypeKind::Shared;
    type.element_ = &TypeOf<Plain>();
    if constexpr (std::is_base_of_v<Tracked, Plain>) {
        type.readObject_ = [](const void* held) -> Tracked* {
            return const_cast<Plain*>(static_cast<const std::shared_ptr<T>*>(held)->get());
        };
        type.writeObject_ = [](void* held, Tracked* object, std::shared_ptr<Tracked> owner) {
            auto target = std::dynamic_pointer_cast<Plain>(owner);
            if (object && !target) return false;
            *static_cast<std::shared_ptr<T>*>(held) = std::move(target);
            return true;
        };
    }
}

}  // namespace engine
