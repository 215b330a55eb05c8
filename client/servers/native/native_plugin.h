#pragma once

#include <optional>
#include <string>

#include "client/base/core/serialization/hashable.h"
#include "client/base/util/json/json_extensions.h"

// What comes from the plug-in beside the game, and who gets it.

namespace KestrowPlugin {

using Kestrow::SDK::Serialization::Record;

struct NativeError : Record<NativeError> {
    std::string Code, Message;

    bool HasError() const { return !Code.empty() || !Message.empty(); }
    static void Describe(ClassBuilder<NativeError>& type);
};

struct NativeMessage : Record<NativeMessage> {
    std::string Name;  ///< of the plug-in that it is for
    std::string Data;  ///< that plug-in's own record as JSON
    NativeError Error;

    bool HasError() const { return Error.HasError(); }
    static void Describe(ClassBuilder<NativeMessage>& type);
};

/// The game's side of one of the things that the plug-in does. KWPlugin makes one of each class that the type registry
/// knows and is done with it when it ends.
class INativePlugin : public virtual engine::Tracked {
public:
    /// Messages name it so.
    virtual std::string Name() const = 0;
    virtual void Awake() = 0;
    virtual void Destroy() = 0;
    virtual void OnPause(bool pauseStatus) = 0;
    virtual void OnFocus(bool focusStatus) = 0;
    virtual void OnData(const NativeMessage& message) = 0;
    virtual void OnError(const NativeError& error) = 0;
};

/// Reads its messages as records of one class; what can't be read is a new record.
template <class T>
class BasePlugin : public INativePlugin {
public:
    void OnData(const NativeMessage& message) final {
        const auto table = Kestrow::SDK::Extensions::JSONExtensions::FromJSONString(message.Data);
        OnData(T::template CreateOrNull<T>(table.value_or(engine::Table()), true));
    }
    virtual void OnData(const T& data) = 0;

protected:
    // What it is working on.
    std::optional<T> data_;
    std::optional<NativeError> error_;
};

}  // namespace KestrowPlugin
