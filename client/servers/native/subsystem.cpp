/*
 * Makes the two plug-in classes known to the type registry through the addTypes hook of the Native
 * subsystem.
 */
#include "client/servers/native/mobile_input.h"
#include "client/servers/native/web_player_plugins.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowPlugin::MobileInput, KestrowPlugin::WebGL::KWWebLocalStoragePlugin>();
}

}  // namespace

const Subsystem Subsystems::Native{.addTypes = AddTypes};
