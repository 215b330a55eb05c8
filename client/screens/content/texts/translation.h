#pragma once

#include <string>

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// Texts of the backend in the player's language, "translated" in what they belong to.
struct Translation : ServerObjectWrapper<Translation> {
    std::string ShortDescription, Description;

    void UpdateObject(const ServerObject& source) {
        ShortDescription = source.GetString("shortDescription");
        Description = source.GetString("description");
    }
};

}  // namespace KestrowLib
