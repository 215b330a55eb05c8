#pragma once

#include <optional>
#include <string>

#include "engine/data/value.h"
#include "engine/types/type_of.h"

/// Tables that come with the game as JSON, where its resources are redirected to.
namespace KestrowLib::SettingsConstants {

/// "settings/project" for the file "settings/project.json". Nothing when there is no such file or it holds no object.
std::optional<engine::Table> LoadHash(const std::string& path);

/// What was packaged for a class: "settings/BundleInventory.json".
template <class T>
std::optional<engine::Table> LoadHashForType() {
    return LoadHash("settings/" + engine::TypeOf<T>().Name());
}

}  // namespace KestrowLib::SettingsConstants
