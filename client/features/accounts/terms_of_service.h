#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/base/core/neighbours/i_online_system_analytics.h"
#include "client/shell/neighbours/i_device_services.h"

namespace KestrowLib {

/// Asks the player to agree to the terms before the first login on this device. They are accepted by a tap on that, and
/// by nothing else; the backend hears of it with a login, at each one until it has heard.
class TermsOfService : public ITermsOfService, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<TermsOfService>& type);
    void PostInjection() override;

    void Check(const std::string&, Callback onFinished) override { onFinished(); }
    void Show(Callback onFinished) override;
    void Accept(Callback onFinished) override;

private:
    void Ask(Callback onFinished);
    void OnAccepted();
    void Log(const char* event);
    /// If it isn't done.
    void TellBackend();
    engine::Task<> Send();

    IOC::ServiceBridge<INativeDialogs> dialogs_;
    IOC::ServiceBridge<IOnlineSystemAnalytics> analytics_;
    bool isSending_ = false;
};

}  // namespace KestrowLib
