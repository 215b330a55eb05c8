#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/data/value.h"

namespace KestrowPlugin {

/// The plug-in that runs beside the game on a phone: static methods of Java classes, called by their names. It answers
/// at once, or later with a text for KWPlugin::OnDataReceive. At a desk DeskPlugin takes its place.
class NativePort {
public:
    /// One object is made of it; its static methods are called through that.
    static constexpr const char* Wrapper = "com.kestrow.kwplugin.engine.KWEngineWrapper";
    static constexpr const char* Utilities = "com.kestrow.kwplugin.utils.KWUtils";
    /// For the name of a plug-in.
    static constexpr const char* Plugin = "com.kestrow.kwplugin.{0}.Plugin";
    /// The object that gets what comes later, and the method that is told.
    static constexpr const char* Receiver = "KWPlugin";
    static constexpr const char* ReceiverMethod = "OnDataReceive";

    static NativePort& Current();
    /// None brings back that of the device.
    static void SetCurrent(std::shared_ptr<NativePort> port);

    virtual ~NativePort() = default;
    /// Nothing for a method that answers nothing.
    virtual engine::Value Call(std::string_view javaClass, std::string_view method,
                               const engine::ValueList& arguments = {}) = 0;
};

}  // namespace KestrowPlugin
