#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Names under which others know this installation. Empty ones stay away from the backend.
class IOutsideIds : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IOutsideIds>& type);
    ~IOutsideIds() override = 0;

    virtual std::string InstallId() const { return {}; }
    virtual engine::Task<std::string> AppInstanceId() { return engine::Task<std::string>::Done(std::string()); }
    /// Empty when the player doesn't want to be known to advertisers.
    virtual engine::Task<std::string> AdvertisingId() { return engine::Task<std::string>::Done(std::string()); }
};

/// Who this device is: to itself, by a name that it makes up once, and to the backend.
class IDeviceIdentification : public IOC::IService {
public:
    /// Whoever knows it can play as this device's guest: it goes nowhere but into a digest. Empty while it can't be
    /// read.
    virtual std::string NativeId() = 0;
    /// A short name of the device for reports and analytics, from which the native id can't be found.
    virtual std::string PublicTag() = 0;
    /// The backend's name for it; asked for until there is one. Empty when the backend doesn't answer now.
    virtual engine::Task<std::string> KestrowDeviceId() = 0;
    /// As far as it is known already.
    virtual const std::string& CachedKestrowDeviceId() const = 0;
    /// Tells the backend the names that others have for the device. Once the server settings are there.
    virtual void InitializeIds() = 0;

    /// In which of so many groups of a trial this player is; 0 before the login.
    virtual int GetTestANIndex(int groups) const = 0;
    /// What a list, or a part of it, has for the player's group; the type's default when it has nothing.
    template <class T>
    T GetTestANValue(const std::vector<T>& list, int start, int end) const {
        if (start < 0 || start > end || end >= int(list.size())) return T();
        return list[std::size_t(start + GetTestANIndex(end - start + 1))];
    }
    template <class T>
    T GetTestANValue(const std::vector<T>& list) const {
        return GetTestANValue(list, 0, int(list.size()) - 1);
    }
};

class DeviceIdentification : public IDeviceIdentification {
public:
    static void Describe(engine::ClassBuilder<DeviceIdentification>& type);

    std::string NativeId() override;
    std::string PublicTag() override;
    engine::Task<std::string> KestrowDeviceId() override;
    const std::string& CachedKestrowDeviceId() const override { return kestrowDeviceId_; }
    void InitializeIds() override { SendOutsideIds(); }
    int GetTestANIndex(int groups) const override;

private:
    /// Whether the backend has taken all names.
    engine::Task<bool> RefreshDeviceId();
    engine::Task<> SendOutsideIds();

    IOC::ServiceBridge<IOutsideIds> outside_;
    std::string nativeId_, kestrowDeviceId_;
    std::string advertisingId_, appInstanceId_;
};

}  // namespace KestrowLib
