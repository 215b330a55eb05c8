/*
 * Ties the fields of a message from the device, and of the error nested in it, to their JSON keys.
 */
#include "client/servers/native/native_plugin.h"

namespace KestrowPlugin {

void NativeError::Describe(ClassBuilder<NativeError>& type) {
    type.Field("code", &NativeError::Code).Field("message", &NativeError::Message);
}

void NativeMessage::Describe(ClassBuilder<NativeMessage>& type) {
    type.Field("name", &NativeMessage::Name).Field("data", &NativeMessage::Data).Field("error", &NativeMessage::Error);
}

}  // namespace KestrowPlugin
