/*
 * Names CommandService as the null implementation in the service attribute of ICommandService.
 */
#include "client/core/events/command_service.h"

namespace KestrowLib::Events {

void ICommandService::Describe(engine::ClassBuilder<ICommandService>& type) {
    type.With(IOC::ServiceAttribute().Null<CommandService>());
}

}  // namespace KestrowLib::Events
