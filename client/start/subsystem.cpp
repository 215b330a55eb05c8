/*
 * Makes both loader classes known as types; this subsystem has no services and no start step of
 * its own.
 */
#include "client/start/subsystem_loader.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types
        .Add<KestrowLib::IOC::DefaultSubsystemLoader, TandrelRudivirod::Application::TandrelRudivirodSubsystemLoader>();
}

}  // namespace

const Subsystem Subsystems::Start{.addTypes = AddTypes};
