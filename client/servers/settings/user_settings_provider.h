#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Where the player's settings are kept for all devices. Each call answers once.
class IUserSettingsProvider : public IOC::IService {
public:
    using OnPushed = engine::Delegate<void(bool success)>;
    using OnPulled = engine::Delegate<void(bool success, const engine::Table& answer, const std::string& bucket)>;

    virtual void Push(const std::string& bucket, const engine::Table& settings, OnPushed onFinished) = 0;
    virtual void Pull(const std::string& bucket, OnPulled onFinished) = 0;
};

/// On the backend. Where it has no document under the bucket's name, that of earlier versions is answered.
class DefaultUserSettingsProvider : public IUserSettingsProvider {
public:
    void Push(const std::string& bucket, const engine::Table& settings, OnPushed onFinished) override;
    void Pull(const std::string& bucket, OnPulled onFinished) override;
};

}  // namespace KestrowLib
