/*
 * Writes log lines that name the class and the object, and ends a socket in a fixed order.
 */
#include "client/features/admin/net/net_socket.h"

#include "engine/console/console.h"
#include "engine/types/type_of.h"

namespace KestrowLib {

std::string NetNamed::Line(const std::string& message) const {
    return "[" + engine::ReadableTypeName(typeid(*this)) + ":" + Name + "] " + message;
}
void NetNamed::Log(const std::string& message) const { engine::Log(Line(message)); }
void NetNamed::Warn(const std::string& message) const { engine::LogWarning(Line(message)); }

void NetSocket::Disconnect() {
    CleanupDelegates();
    CloseSafe();
    // The delegate is taken out before it is called, so a Disconnect from within it finds none
    // left to tell.
    engine::Take(OnDisconnect)(*this);
}

void NetSocket::CleanupDelegates() {
    OnReceiveData = {};
    OnSendData = {};
    OnReveiceError = OnSendError = {};
}

}  // namespace KestrowLib
