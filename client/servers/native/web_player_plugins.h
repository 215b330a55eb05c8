#pragma once

#include <cstdint>

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/servers/native/native_plugin.h"

// Only a build for web players has the other side of these.

namespace KestrowPlugin::WebGL {

struct KWWebLocalStorageMessage : Record<KWWebLocalStorageMessage> {
    std::string Key, Value;

    static void Describe(ClassBuilder<KWWebLocalStorageMessage>& type);
};

/// Hears what changes in the browser's storage.
class KWWebLocalStoragePlugin : public BasePlugin<KWWebLocalStorageMessage> {
public:
    static void Describe(engine::ClassBuilder<KWWebLocalStoragePlugin>& type);

    static inline engine::Delegate<void(const KWWebLocalStorageMessage&)> OnMessageReceived;

    std::string Name() const override { return "kwweblocalstorageplugin"; }
    void Awake() override {}
    void Destroy() override {}
    void OnPause(bool) override {}
    void OnFocus(bool) override {}
    using BasePlugin::OnData;
    void OnData(const KWWebLocalStorageMessage& data) override;
    void OnError(const NativeError& error) override;
};

/// In bytes, as the web player has them; 0 elsewhere.
class KWWebGLMemoryStats : public Kestrow::SDK::Behaviour::ActorSingleton<KWWebGLMemoryStats> {
public:
    static std::uint32_t GetFreeMemorySize() { return 0; }
    static std::uint32_t GetTotalMemorySize() { return 0; }
    static std::uint32_t GetTotalStackSize() { return 0; }
    static std::uint32_t GetStaticMemorySize() { return 0; }
    static std::uint32_t GetDynamicMemorySize() { return 0; }
};

}  // namespace KestrowPlugin::WebGL
