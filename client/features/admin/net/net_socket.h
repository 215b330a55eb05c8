#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/delegate.h"

namespace KestrowLib {

/// Has a name for its lines in the log: "[KestrowLib.NetSocketAdmin:Client_1] Keep Alife".
class NetNamed : public virtual engine::Tracked {
public:
    explicit NetNamed(std::string name) : Name(std::move(name)) {}

    const std::string Name;

protected:
    void Log(const std::string& message) const;
    void Warn(const std::string& message) const;

private:
    std::string Line(const std::string& message) const;
};

/// One end of a line between the game and a program of administrators. Its owner sets the callbacks, and holds it by a
/// shared pointer. It has no thread: once a frame it looks at what has come, and tells it.
class NetSocket : public NetNamed, public std::enable_shared_from_this<NetSocket> {
public:
    using NetNamed::NetNamed;

    engine::Delegate<void(NetSocket&)> OnDisconnect;  ///< it is closed, and of no more use
    engine::Delegate<void(NetSocket&, const std::vector<std::uint8_t>& bytes)> OnReceiveData;
    engine::Delegate<void(NetSocket&, int bytesSent)> OnSendData;
    engine::Delegate<void(NetSocket&, const std::exception&)> OnReveiceError, OnSendError;

    /// Without a word to anybody.
    virtual void CloseSafe() = 0;
    /// From now on only OnDisconnect is told, once.
    virtual void Disconnect();
    /// Leaves OnDisconnect.
    virtual void CleanupDelegates();
};

}  // namespace KestrowLib
