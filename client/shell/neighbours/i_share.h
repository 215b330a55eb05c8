#pragma once

#include <string>

#include "client/core/neighbours/neighbour.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {

/// Hands something to the player's other apps. Without a share sheet a link is put where it can be pasted from.
class IShare : public Neighbour<IShare> {
public:
    virtual void ShareUrl(const std::string& url, const std::string& /*title*/) {
        engine::SystemPort::Current().SetClipboard(url);
    }
};

}  // namespace KestrowLib
