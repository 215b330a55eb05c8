#pragma once

#include <cstdint>
#include <string>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The player's talks with single others.
class IPrivateChats : public Neighbour<IPrivateChats> {
public:
    /// Since when this device has what was said with that account, in the server's time; -1 for nothing.
    virtual std::int64_t CachedSince(std::int64_t /*userId*/) const { return -1; }
    /// Brings so many of the last lines, back to that time: from this device if it has them.
    virtual void RequestHistory(std::int64_t /*userId*/, int /*limit*/, std::int64_t /*until*/) {}
    /// Opens the talk.
    virtual void StartPrivateChat(std::int64_t /*userId*/, const std::string& /*nickname*/) {}
};

}  // namespace KestrowLib
