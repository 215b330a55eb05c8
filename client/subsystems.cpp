/*
 * Walks the one list of subsystems for types, services and start steps, in the order of
 * EACH_SUBSYSTEM. A subsystem may leave out any of the three functions.
 */
#include "client/subsystems.h"

#include "engine/register_types.h"
#include "engine/types/type.h"

namespace {

constexpr const Subsystem* All[] = {
#define ADDRESS_OF_SUBSYSTEM(Name) &Subsystems::Name,
    EACH_SUBSYSTEM(ADDRESS_OF_SUBSYSTEM)
#undef ADDRESS_OF_SUBSYSTEM
};

}  // namespace

void RegisterTypes() {
    // A static local is initialised once, even with several threads, so later calls register
    // nothing. The engine's types come before those of the subsystems.
    static const bool done = [] {
        engine::RegisterEngineTypes();
        for (const Subsystem* subsystem : All)
            if (subsystem->addTypes) subsystem->addTypes(engine::TypeRegistry::Instance());
        return true;
    }();
    static_cast<void>(done);
}

void AddAllServices(KestrowLib::IOC::BucketBuilder& services) {
    for (const Subsystem* subsystem : All)
        if (subsystem->addServices) subsystem->addServices(services);
}

void StartAllServices() {
    for (const Subsystem* subsystem : All)
        if (subsystem->startServices) subsystem->startServices();
}
