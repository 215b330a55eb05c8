#include "client/screens/content/pictures/graphic_resources_data.h"

#include "client/base/core/extensions/misc_ext.h"

namespace KestrowLib {

void GraphicResourcesData::UpdateObject(const ServerObject& source) {
    Id = source.GetInt("id", -1);
    Name = source.GetString("name", "");
    Path = source.GetString("path", "");
    if (Path.ends_with('/')) Path.pop_back();
    TriggerTime = source.GetInt("triggerTime", -1);
    Duration = source.GetInt("duration", -1);
    Animation = source.GetBool("animation", false);
}

std::string GraphicResourcesData::ToString() const {
    return Extensions::MiscExt::Fmt("[id: {0}, name: {1}, path: {2}, triggerTime: {3}, duration: {4}, animation: {5}]",
                                    Id, Name, Path, TriggerTime, Duration, Animation);
}

}  // namespace KestrowLib
