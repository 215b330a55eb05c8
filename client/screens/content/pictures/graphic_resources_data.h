#pragma once

#include <cstdint>
#include <string>

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// Where the server says that a picture of the content server is to be shown: "graphicResources" of a lobby button, a
/// collection or a sticker, "graphic" of a benefit or a gift.
struct GraphicResourcesData : ServerObjectWrapper<GraphicResourcesData, engine::Tracked> {
    std::int32_t Id = -1;
    std::string Name;
    std::string Path;  ///< for a RemoteImage; variants add "-disabled" or "-premium"
    std::int32_t TriggerTime = -1, Duration = -1;
    bool Animation = false;

    void UpdateObject(const ServerObject& source);
    std::string ToString() const;
};

}  // namespace KestrowLib
