#pragma once

#include "client/base/core/events/i_command_service.h"

namespace Kestrow::SDK::Services::Command {

/// Nobody hears anything, and nothing is ever answered.
class FakeCommandService : public KestrowLib::Events::ICommandService {
public:
    using ICommandService::Register;
    using ICommandService::Unregister;
    void Register(KestrowLib::Events::ManagedListener) override {}
    void Unregister(const KestrowLib::Events::ManagedListener&) override {}
    void Trigger(const KestrowLib::Events::IManagedEvent&) override {}
    void Trigger(std::shared_ptr<KestrowLib::Events::IEventRequest>) override {}
};

}  // namespace Kestrow::SDK::Services::Command
