/*
 * Connects the game with the native side. KWPlugin passes questions and the events of its life to
 * the current NativePort, and hands each message that comes in to the INativePlugin it names. The
 * port is the one given to SetCurrent(), or else the application's DeskPlugin. OnAwake() has to
 * run before messages can arrive, as it fills plugins_ and gives the object the name by which
 * DeskPlugin finds it.
 */
#include "client/servers/native/kw_plugin.h"

#include "client/servers/native/desk_plugin.h"
#include "client/servers/native/native_logger.h"
#include "engine/app/application.h"
#include "engine/types/type.h"

namespace KestrowPlugin {
namespace {

// Null until SetCurrent() is called. Being local to the function, it is made at first use and
// doesn't depend on the order in which files are initialized.
std::shared_ptr<NativePort>& ReplacedPort() {
    static std::shared_ptr<NativePort> port;
    return port;
}

// An answer that is no string, such as the empty Value for an unknown method, becomes an empty
// string.
std::string AskForText(const char* method) {
    const engine::Value answer = NativePort::Current().Call(NativePort::Wrapper, method);
    const auto* text = answer.If<std::string>();
    return text ? *text : std::string();
}

}  // namespace

NativeLogger::NativeLogger() = default;
NativeLogger::~NativeLogger() = default;

NativePort& NativePort::Current() {
    return ReplacedPort() ? *ReplacedPort() : engine::Application::Current().Get<DeskPlugin>();
}

// Null brings back the DeskPlugin. A reference from an earlier Current() doesn't keep the replaced
// port alive, so ask anew for each use.
void NativePort::SetCurrent(std::shared_ptr<NativePort> port) { ReplacedPort() = std::move(port); }

// Questions

std::string KWPlugin::GetDeviceLocale() { return AskForText("GetDeviceLocale"); }
std::string KWPlugin::GetNativeVersion() { return AskForText("GetNativeVersion"); }
bool KWPlugin::CheckPlayServices() {
    return NativePort::Current().Call(NativePort::Wrapper, "CheckPlayServices") == engine::Value(true);
}
void KWPlugin::KeepScreenAlwaysOn() { NativePort::Current().Call(NativePort::Wrapper, "KeepScreenAlwaysOn"); }
std::string KWPlugin::GetPendingPush() { return AskForText("GetPendingPush"); }

std::string KWPlugin::GetSdCardPath(const std::string& gameName) {
    return engine::Application::Current().Settings().data + "/.kestrow/" + gameName;
}

std::string KWPlugin::TAG() {
    // Falls back to a fixed name while there is no instance.
    const KWPlugin* const instance = Instance();
    return instance ? instance->Object().Name() : "KWPLUGIN";
}

// Its life

void KWPlugin::OnAwake() {
    ActorSingleton::OnAwake();
    NativePort& port = NativePort::Current();
    port.Call(NativePort::Wrapper, "Initialize");
    const bool isVerbose = NativeLogger::Instance().GetLevel() == Kestrow::SDK::Diagnostics::LogLevels::Debug;
    port.Call(NativePort::Utilities, "SetVerbose", {isVerbose});
    Object().SetName(NativePort::Receiver);
    // Creates one object of each concrete class registered as an INativePlugin, so a new plug-in
    // needs no line here.
    for (const engine::Type* const type :
         engine::TypeRegistry::Instance().ConcreteClassesOf(engine::TypeOf<INativePlugin>())) {
        const auto plugin = std::dynamic_pointer_cast<INativePlugin>(type->Create());
        // Names have to differ, as a second plug-in of the same name takes the place of the first.
        // It is filed before Awake(), so it can be found by name from then on.
        plugins_[plugin->Name()] = plugin;
        plugin->Awake();
    }
    NativeLogger::Native().Info()("Native plugins initialized");
}

void KWPlugin::OnPauseChanged(bool paused) {
    ActorSingleton::OnPauseChanged(paused);
    NativePort::Current().Call(NativePort::Wrapper, paused ? "onPause" : "onResume");
    for (const auto& [name, plugin] : plugins_) plugin->OnPause(paused);
}

void KWPlugin::OnFocusChanged(bool focused) {
    ActorSingleton::OnFocusChanged(focused);
    for (const auto& [name, plugin] : plugins_) plugin->OnFocus(focused);
}

void KWPlugin::OnDie() {
    ActorSingleton::OnDie();
    for (const auto& [name, plugin] : plugins_) plugin->Destroy();
    // A message that still arrives after this finds no plug-in and is only logged as an error.
    plugins_.clear();
}

void KWPlugin::OnDataReceive(const std::string& json) {
    // Logs the size alone; the data can contain what the player types into a text box.
    NativeLogger::Native().Info()("KWPlugin received data: {0} bytes", json.size());
    // Whatever a plug-in throws while it handles the message ends here in the log and doesn't
    // reach the caller, such as the scheduled task of DeskPlugin::Reply().
    try {
        const auto table = Kestrow::SDK::Extensions::JSONExtensions::FromJSONString(json);
        const auto message = NativeMessage::CreateOrNull<NativeMessage>(table.value_or(engine::Table()), true);
        const auto found = plugins_.find(message.Name);
        if (found == plugins_.end())
            NativeLogger::Native().Error()("Failed to find plugin for message: {0}, {1} bytes", message.Name,
                                           json.size());
        else if (message.HasError())
            found->second->OnError(message.Error);
        else
            found->second->OnData(message);
    } catch (...) {
        NativeLogger::Native().Fatal(std::current_exception())("Failed to process plugin message");
    }
}

}  // namespace KestrowPlugin
