#include "client/servers/settings/settings_constants.h"

#include "client/base/core/neighbours/i_redirector.h"
#include "client/base/util/json/json_extensions.h"
#include "engine/assets/packaged_files.h"

namespace KestrowLib {

std::optional<engine::Table> SettingsConstants::LoadHash(const std::string& path) {
    const auto text = engine::ReadPackagedFile(IRedirector::Current().Redirect(path) + ".json");
    return Kestrow::SDK::Extensions::JSONExtensions::FromJSONString(text.value_or(""));
}

}  // namespace KestrowLib
