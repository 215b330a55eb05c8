#pragma once

#include <optional>

#include "client/shell/neighbours/i_device_services.h"
#include "engine/ports/system_port.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Asks the device for the number by which advertisers know it, once in a run, whoever wants it first. Whoever doesn't
/// want to be followed has "0".
class AdvertisingIdService : public IAdvertisingIdService {
public:
    static void Describe(engine::ClassBuilder<AdvertisingIdService>&) {}

    std::string IDFA() const override { return found_ && found_->Task().IsDone() ? found_->Task().Result() : "0"; }
    bool IsRequestEnabledForZone(const std::string&) const override { return true; }
    engine::Task<std::string> RequestAdvertisingIdentifier(std::string zone) override;

private:
    std::optional<engine::CompletionSource<std::string>> found_;
};

}  // namespace KestrowLib
