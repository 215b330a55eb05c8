#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/tracked.h"
#include "engine/culture/number_text.h"
#include "engine/types/type_of.h"

namespace KestrowLib::IOC {

/// Base of every service interface. A new service is its interface, its class and one line in a bucket:
///   class IDice : public IService { public: virtual int Roll() = 0; };
///   class Dice : public IDice { … };
///   builder.Add<IDice, Dice>();
/// Its users hold a ServiceBridge<IDice>.
class IService : public virtual engine::Tracked {
public:
    ~IService() override;

protected:
    IService() = default;
    IService(const IService&) = default;
    IService& operator=(const IService&) = default;
};

/// A service interface that derives from this as well gives each user an instance of its own, which the user keeps.
class IComponent : public virtual engine::Tracked {};

/// For implementations that are made anew at each resolution and may hold plain references to services.
class IServiceWrapper : public virtual engine::Tracked {};

/// Called around the filling of an object's injection points.
class IPreInjectionHook : public virtual engine::Tracked {
public:
    virtual void PreInjection() = 0;
};
class IPostInjectionHook : public virtual engine::Tracked {
public:
    virtual void PostInjection() = 0;
};

/// Called on the components of an object that ActiveContainer::Instantiate has copied and placed.
class ISpawnable : public virtual engine::Tracked {
public:
    virtual void OnSpawned() = 0;
};

/// Tells several implementations of one service apart. On an implementation: what it is registered under; on an
/// injection point or constructor parameter: which one is asked for.
///   type.With(ServiceQualifierAttribute("Facebook"));
///   type.Inject(&Login::facebook_, ServiceQualifierAttribute("Facebook"));
struct ServiceQualifierAttribute : engine::Attribute {
    /// The text by which a value takes part: that of a named enumeration is its name.
    class Text {
    public:
        Text(std::nullptr_t) {}
        Text(std::string text) : text_(std::move(text)) {}
        Text(std::string_view text) : text_(text) {}
        Text(const char* text) {
            if (text) text_ = text;
        }
        template <class T>
        requires std::is_arithmetic_v<T> Text(T value) {
            if constexpr (std::is_same_v<T, bool>)
                text_ = value ? "true" : "false";
            else if constexpr (std::is_floating_point_v<T>)
                text_ = engine::ToText(value);
            else
                text_ = std::to_string(value);
        }
        template <engine::NamedEnum T>
        Text(T value) : text_(std::to_string(std::int64_t(value))) {
            for (const engine::EnumValue& named : EnumNames(static_cast<T*>(nullptr)))
                if (named.number == std::int64_t(value)) text_ = named.name;
        }
        const std::optional<std::string>& Get() const { return text_; }

    private:
        std::optional<std::string> text_;
    };

    template <class... Values>
    explicit ServiceQualifierAttribute(const Values&... qualifiers)
        : QualifierHashCode(Qualify({Text(qualifiers)...})) {}

    /// The number for a resolution at run time: Resolve<ILogin>(Qualify({platform})). Case and order don't matter.
    static std::int32_t Qualify(const std::vector<Text>& qualifiers);

    std::int32_t QualifierHashCode;
};

/// On a service interface; its description belongs into a source file, where the other types are known:
///   type.With(ServiceAttribute().Null<NullAds>().DependsOn<ISignalBus>());
struct ServiceAttribute : engine::Attribute {
    template <class Implementation>
    ServiceAttribute& Null() {
        NullService = &engine::TypeOf<Implementation>();
        return *this;
    }
    template <class... Services>
    ServiceAttribute& DependsOn() {
        (Dependencies.push_back(&engine::TypeOf<Services>()), ...);
        return *this;
    }

    /// Used when nothing is registered for the service.
    const engine::Type* NullService = nullptr;
    /// Every implementation must declare an injection point for each of these.
    std::vector<const engine::Type*> Dependencies;
};

inline bool IsService(const engine::Type& type) { return type.IsAssignableTo(engine::TypeOf<IService>()); }
inline bool IsComponent(const engine::Type& type) { return type.IsAssignableTo(engine::TypeOf<IComponent>()); }
inline bool IsServiceWrapper(const engine::Type& type) {
    return type.IsAssignableTo(engine::TypeOf<IServiceWrapper>());
}

}  // namespace KestrowLib::IOC

template <class T>
requires(std::is_base_of_v<KestrowLib::IOC::IService, T> || std::is_base_of_v<KestrowLib::IOC::IComponent, T> ||
         std::is_base_of_v<KestrowLib::IOC::IServiceWrapper, T>) struct engine::ImpliedInterfaces<T> {
    static void Declare(ClassBuilder<T>& type) {
        DeclareIfBase<KestrowLib::IOC::IService>(type);
        DeclareIfBase<KestrowLib::IOC::IComponent>(type);
        DeclareIfBase<KestrowLib::IOC::IServiceWrapper>(type);
    }

private:
    template <class Marker>
    static void DeclareIfBase(ClassBuilder<T>& type) {
        if constexpr (std::is_base_of_v<Marker, T> && !std::is_same_v<Marker, T>) type.template Implements<Marker>();
    }
};

extern template const engine::Type& engine::TypeOf<KestrowLib::IOC::IService>();
