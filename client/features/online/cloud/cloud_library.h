#pragma once

#include <string>

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/event.h"
#include "engine/data/value.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Services::OnlineSystem::Cloud {

/// A push message as it reaches the device. The data are texts.
struct CloudMessage {
    std::string Id;
    engine::Table Data;
    /// The player tapped its notification.
    bool NotificationOpened = false;
};

/// The outside library that carries push messages and takes measurements and crash reports, as far as the game uses it.
/// Everything happens on the main thread.
class ICloudLibrary : public KestrowLib::IOC::IService {
public:
    /// Whether it works on this device. May take long, or never answer.
    virtual engine::Task<bool> CheckDependencies() = 0;

    // Push messages.

    virtual engine::Task<> RequestPermission() = 0;
    /// The device gets the messages for everybody who follows the topic.
    virtual engine::Task<> Subscribe(const std::string& topic) = 0;
    virtual engine::Task<> UnSubscribe(const std::string& topic) = 0;
    /// The device's address for messages, also whenever it changes.
    React::Event<const std::string&> OnTokenReceived;
    React::Event<const CloudMessage&> OnMessageReceived;

    // Measurements and crash reports.

    virtual void EnableCollection() = 0;
    /// For both.
    virtual void SetUserId(const std::string& id) = 0;
    /// Goes along with each report of a crash.
    virtual void SetCrashReportData(const std::string& key, const std::string& value) = 0;
    /// The parameters are texts and whole numbers.
    virtual void LogEvent(const std::string& name, const engine::Table& parameters) = 0;
    /// By which the measurements know this installation.
    virtual engine::Task<std::string> GetInstanceId() = 0;
};

}  // namespace Kestrow::SDK::Services::OnlineSystem::Cloud
