/*
 * Hands each storage record, once BasePlugin has read it from JSON, to the subscribers of the
 * static OnMessageReceived, and logs errors that come instead.
 */
#include "client/servers/native/web_player_plugins.h"

#include "client/servers/native/native_logger.h"

namespace KestrowPlugin::WebGL {

void KWWebLocalStoragePlugin::Describe(engine::ClassBuilder<KWWebLocalStoragePlugin>& type) {
    type.Implements<INativePlugin>();
}

void KWWebLocalStoragePlugin::OnData(const KWWebLocalStorageMessage& data) {
    data_ = data;
    try {
        // The key is logged in full, the value only by its length.
        NativeLogger::WebGL().Info()("KWWebLocalStorageMessage received: {0}, {1} bytes", data.Key, data.Value.size());
        OnMessageReceived(data);
    } catch (...) {
        NativeLogger::WebGL().Fatal(std::current_exception())("{0} plugin OnData exception", "KWWebLocalStoragePlugin");
    }
    // Reached after a throw too, so unlike in MobileInput no record is kept for another try.
    data_.reset();
}

void KWWebLocalStoragePlugin::OnError(const NativeError& error) {
    if (error.HasError()) NativeLogger::WebGL().Error()("Error processing input: [{0}] {1}", error.Code, error.Message);
}

void KWWebLocalStorageMessage::Describe(ClassBuilder<KWWebLocalStorageMessage>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("key", &KWWebLocalStorageMessage::Key)
        .Field("value", &KWWebLocalStorageMessage::Value);
}

}  // namespace KestrowPlugin::WebGL
