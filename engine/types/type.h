#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <vector>

namespace engine {

class Tracked;
class Type;

/// A declaration that a class, member or constructor parameter carries. Derive a plain record from it.
struct Attribute {
    Attribute() = default;
    Attribute(const Attribute&) = default;
    Attribute& operator=(const Attribute&) = default;
    virtual ~Attribute();
};

/// Marks a member or a constructor that the service container fills.
struct InjectionPointAttribute : Attribute {
    explicit InjectionPointAttribute(bool isLazy = true);
    InjectionPointAttribute(const InjectionPointAttribute&) = default;
    ~InjectionPointAttribute() override;
    /// False makes the services at once, together with the object.
    bool IsLazy;
};
/// For .Inject(&Shop::wallet_, NotLazy).
inline const InjectionPointAttribute NotLazy{false};

class AttributeList {
public:
    void Add(std::shared_ptr<const Attribute> attribute);

    /// The first declaration of this kind or derived from it.
    template <class T>
    const T* Find() const {
        for (const auto& attribute : attributes_)
            if (const auto* found = dynamic_cast<const T*>(attribute.get())) return found;
        return nullptr;
    }

private:
    std::vector<std::shared_ptr<const Attribute>> attributes_;
};

enum class TypeKind {
    Bool,
    Int8,
    UInt8,
    Int16,
    UInt16,
    Int32,
    UInt32,
    Int64,
    UInt64,
    Float,
    Double,
    Text,
    Color,
    Vec2,
    Vec3,
    Rotation,
    Enum,
    Value,  ///< any dynamic value
    Table,
    List,        ///< std::vector<element> or std::deque<element>
    Dictionary,  ///< std::map<std::string, element>
    Ref,         ///< Ref<element>: observes an object of the scene
    Shared,      ///< std::shared_ptr<element>: an asset or a record
    Bridge,      ///< a lazy handle to the service `element`
    Class,
    Interface,
    Other
};

enum class MemberKind { Field, Property, Operation };

/// Where a field lies in an object: a pointer to member whose types are forgotten.
class FieldAddress {
public:
    FieldAddress() = default;
    template <class T, class Held>
    explicit FieldAddress(Held T::*field) {
        static_assert(sizeof field <= sizeof field_);
        std::memcpy(field_, &field, sizeof field);
        find_ = [](const std::byte* stored, void* object) -> void* {
            Held T::*known;
            std::memcpy(&known, stored, sizeof known);
            return &(static_cast<T*>(object)->*known);
        };
    }

    explicit operator bool() const { return find_ != nullptr; }
    void* operator()(void* object) const { return find_(field_, object); }

private:
    std::byte field_[2 * sizeof(void*)] = {};
    void* (*find_)(const std::byte*, void*) = nullptr;
};

/// One declared member. A field is reached by its address; a property through its accessors.
struct Member {
    std::string name;
    const Type* type = nullptr;
    const Type* declaringType = nullptr;
    MemberKind kind = MemberKind::Field;
    AttributeList attributes;

    /// `object` is what `declaringType->Cast(...)` gave. Null for properties.
    FieldAddress address;
    /// Copy the value to or from a variable of the member's own type. Empty when the member can't be read or written.
    /// An operation has the type void and is written without a value.
    std::function<void(const void* object, void* value)> read;
    std::function<void(void* object, const void* value)> write;

    /// Makes it a field at that place.
    void SetField(FieldAddress place);
};

struct Parameter {
    std::string name;
    const Type* type = nullptr;
    AttributeList attributes;
};

struct Constructor {
    std::vector<Parameter> parameters;
    AttributeList attributes;
    /// Each argument points to a value of its parameter's type.
    std::function<std::shared_ptr<Tracked>(std::span<const std::shared_ptr<void>> arguments)> create;
};

struct EnumValue {
    std::string name;
    std::int64_t number = 0;
};

/// What the program knows of one of its classes at run time. There is one for each type; compare by address.
/// Get it with TypeOf<T>(), declared in type_of.h. Main thread only.
class Type {
public:
    const std::string& FullName() const { return fullName_; }
    /// Without namespaces and outer classes.
    const std::string& Name() const { return name_; }
    /// Different for each type, the same throughout one run.
    std::int32_t Id() const { return id_; }
    TypeKind Kind() const { return kind_; }
    bool IsInterface() const { return kind_ == TypeKind::Interface; }
    bool IsConcreteClass() const { return kind_ == TypeKind::Class && !isAbstract_; }
    /// Item type of a list, value type of a dictionary, target of a reference, service of a bridge; else none.
    const Type* Element() const { return element_; }

    /// The declared base class, or none; interfaces aside.
    const Type* Base() const { return base_; }
    /// True for the type itself and for everything that it derives from, declared or not.
    bool IsAssignableTo(const Type& other) const;
    template <class Visitor>
    void ForEachBaseFirst(Visitor visit) const {
        if (base_) base_->ForEachBaseFirst(visit);
        visit(*this);
    }

    /// The description of the object's own class; none when nobody has asked TypeOf for that class yet.
    static const Type* OfObject(const Tracked& object);

    const AttributeList& Attributes() const { return attributes_; }
    /// Own declaration first, then that of the nearest base.
    template <class T>
    const T* FindAttribute() const {
        for (const Type* type = this; type; type = type->base_)
            if (const T* found = type->attributes_.Find<T>()) return found;
        return nullptr;
    }

    /// Declared on this class itself, in order.
    const std::vector<Member>& Members() const { return members_; }
    /// Own, then inherited; none when unknown.
    const Member* FindMember(std::string_view name) const;
    const std::vector<Constructor>& Constructors() const { return constructors_; }

    /// Makes an object with the constructor that takes nothing. Throws when there is none.
    std::shared_ptr<Tracked> Create() const;
    bool CanCreate() const { return bool(create_); }
    /// The part of the object that is of this type, or none: members are read from it.
    void* Cast(Tracked* object) const { return object && cast_ ? cast_(object) : nullptr; }

    const std::vector<EnumValue>& EnumValues() const { return enumValues_; }

    // Values of this type in memory that somebody else owns.
    /// A new one, or none when values of this type aren't copied.
    std::shared_ptr<void> MakeDefault() const;
    std::int64_t ReadEnum(const void* value) const { return readEnum_(value); }
    void WriteEnum(void* value, std::int64_t number) const { writeEnum_(value, number); }
    void Copy(void* to, const void* from) const { copy_(to, from); }
    bool CanCopy() const { return bool(copy_); }

    // Lists, dictionaries and references, by the kind of this type.
    std::size_t ListSize(const void* list) const { return listSize_(list); }
    void ListResize(void* list, std::size_t size) const { listResize_(list, size); }
    void* ListItem(void* list, std::size_t index) const { return listItem_(list, index); }
    void* DictionaryItem(void* dictionary, const std::string& key) const { return dictionaryItem_(dictionary, key); }
    void ForEachDictionaryItem(const void* dictionary,
                               const std::function<void(const std::string&, const void*)>& visit) const {
        dictionaryWalk_(dictionary, visit);
    }
    void DictionaryClear(void* dictionary) const { dictionaryClear_(dictionary); }
    /// The referenced object of a Ref or a Shared, or none; of a class, the object itself when it is tracked.
    Tracked* ReadObject(const void* reference) const { return readObject_ ? readObject_(reference) : nullptr; }
    /// False when the object is not of the element's type. A Shared takes ownership through `owner`.
    bool WriteObject(void* reference, Tracked* object, std::shared_ptr<Tracked> owner = nullptr) const {
        return writeObject_(reference, object, std::move(owner));
    }

    Type(const Type&) = delete;
    Type& operator=(const Type&) = delete;

private:
    template <class T>
    friend class ClassBuilder;
    friend struct TypeFactory;

    Type(std::string fullName, TypeKind kind);
    Member& AddMember(std::string name, const Type& type, MemberKind kind);
    void AddInterface(const Type& type);

    std::string fullName_;
    std::string name_;
    std::int32_t id_;
    TypeKind kind_;
    bool isAbstract_ = false;
    bool described_ = false;
    const Type* element_ = nullptr;
    const Type* base_ = nullptr;
    const std::type_info* pointer_ = nullptr;  ///< that of T*, for tracked classes
    std::vector<const Type*> interfaces_;
    mutable std::unordered_map<const Type*, bool> assignableTo_;
    AttributeList attributes_;
    std::vector<Member> members_;
    std::vector<Constructor> constructors_;
    std::vector<EnumValue> enumValues_;

    // Plain functions, not std::function: there are some for every type that is mentioned anywhere.
    std::shared_ptr<Tracked> (*create_)() = nullptr;
    void* (*cast_)(Tracked*) = nullptr;
    void* (*make_)() = nullptr;
    void (*delete_)(void*) = nullptr;
    std::int64_t (*readEnum_)(const void*) = nullptr;
    void (*writeEnum_)(void*, std::int64_t) = nullptr;
    void (*copy_)(void*, const void*) = nullptr;
    std::size_t (*listSize_)(const void*) = nullptr;
    void (*listResize_)(void*, std::size_t) = nullptr;
    void* (*listItem_)(void*, std::size_t) = nullptr;
    void* (*dictionaryItem_)(void*, const std::string&) = nullptr;
    void (*dictionaryWalk_)(const void*, const std::function<void(const std::string&, const void*)>&) = nullptr;
    void (*dictionaryClear_)(void*) = nullptr;
    Tracked* (*readObject_)(const void*) = nullptr;
    bool (*writeObject_)(void*, Tracked*, std::shared_ptr<Tracked>) = nullptr;
};

/// The classes that can be found by name: components of scene files, loaders and states named by settings.
/// Each folder lists its own in one register_types.cpp.
class TypeRegistry {
public:
    static TypeRegistry& Instance();

    void Add(const Type& type);
    template <class... Classes>
    void Add();
    /// By full name, or by short name while that is unique; none when unknown.
    const Type* Find(std::string_view name) const;
    /// All that can be made and are assignable to the type, in order of registration.
    std::vector<const Type*> ConcreteClassesOf(const Type& type) const;

private:
    std::vector<const Type*> types_;
};

}  // namespace engine
