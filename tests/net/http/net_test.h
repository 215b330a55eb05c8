#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_backend_endpoints.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/net/http/http_client.h"
#include "tests/support/console_capture.h"
#include "tests/support/scripted_web_server.h"
#include "tests/support/services.h"
#include "tests/support/web_steps.h"

namespace test_support {

/// A player's identity that a test can change.
class ConnectionData : public KestrowLib::IConnectionDataProvider {
public:
    std::string SessionId() const override { return session; }
    std::string CountryCode() const override { return country; }
    std::string KestrowDeviceId() const override { return device; }
    std::string GetCachedAuthTokenString() const override { return token; }

    std::string session, country, device, token;
};

/// A game with a service container that talks to servers on the test's own thread.
class NetTest : public testing::Test, public KestrowLib::IBackendEndpoints, public KestrowLib::IProjectSettings {
protected:
    using WebResponse = KestrowLib::WebResponse;

    NetTest() {
        KestrowLib::IBackendEndpoints::SetCurrent(this);
        KestrowLib::IProjectSettings::SetCurrent(this);
        StartServices({&Subsystems::Net});
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(connection);
    }
    ~NetTest() override { KestrowLib::IOC::ActiveContainer::RemoveAll(); }

    engine::Table Endpoints() const override { return endpoints; }
    std::string GetGameName() const override { return "rudivirod"; }
    std::int32_t GetGameVersion() const override { return 1203; }

    bool StepUntil(const std::function<bool()>& condition) {
        const auto update = [this] {
            for (ScriptedWebServer* server : servers) server->Update();
        };
        return test_support::StepUntil(app, update, condition);
    }

    /// Keeps all that it is told.
    KestrowLib::HTTPClient::Completion Keep() {
        return {*this, [this](const WebResponse& response) { responses.push_back(response); }};
    }

    ConsoleCapture console;
    TestApplication app;
    std::vector<ScriptedWebServer*> servers;
    engine::Table endpoints;
    std::shared_ptr<ConnectionData> connection = std::make_shared<ConnectionData>();
    std::vector<WebResponse> responses;
};

}  // namespace test_support
