#include "client/shell/guest_account.h"

#include <charconv>
#include <cstdlib>
#include <random>

#include "client/core/neighbours/i_backend_endpoints.h"
#include "client/net/connection/game_server_records.h"
#include "client/net/rest/rest_client.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/files/files.h"

namespace TandrelRudivirod::Application {
namespace {

using engine::Table;
using KestrowLib::GameServerConfiguration;
using KestrowLib::GameServerCredentials;
using KestrowLib::OnRESTRequestCompleted;

constexpr char GameServerSetting[] = "GAME_SERVER";
constexpr char LocalServer[] = "127.0.0.1:9933";

/// The same at every start, as long as the device keeps the file.
std::string DeviceSecret() {
    const std::string file = engine::Application::Current().Settings().data + "/guest_secret";
    engine::FileProblem problem;
    if (const auto known = engine::ReadTextFile(file, &problem); known && !known->empty()) return *known;
    std::string secret;
    for (int i = 0; i < 4; ++i) secret += std::to_string(std::random_device()());
    if (!problem) problem = engine::ReplaceFile(file, secret);
    if (problem) engine::LogWarning("A new guest plays, for this run only: " + *problem);
    return secret;
}

std::shared_ptr<const GameServerConfiguration> ServerAt(const std::string& address) {
    const std::size_t colon = address.rfind(':');
    auto server = std::make_shared<GameServerConfiguration>();
    server->Host = server->Ip = address.substr(0, colon);
    server->Zone = "Rudivirod";
    if (colon != std::string::npos)
        std::from_chars(address.data() + colon + 1, address.data() + address.size(), server->Port);
    return server;
}

/// Others see the name, so it tells nothing of the secret but whether it is the same.
std::shared_ptr<const GameServerCredentials> GuestByName(const std::string& secret) {
    auto guest = std::make_shared<GameServerCredentials>();
    guest->Username = "Guest" + std::to_string(100000 + std::hash<std::string>()(secret) % 900000);
    guest->Password = "guest";  // what the local server lets everybody in with
    return guest;
}

/// The answer to a call, empty for a failure.
template <class Call>
engine::Task<Table> Ask(Call call) {
    engine::CompletionSource<Table> answer;
    call(OnRESTRequestCompleted::Free([answer](const KestrowLib::IRESTClientResponse& response) mutable {
        if (!response.IsSuccess()) engine::LogWarning("The backend doesn't let the guest in: " + response.GetError());
        answer.Complete(response.IsSuccess() ? response.GetResultHash().value_or(Table()) : Table());
    }));
    return answer.Task();
}

template <class Record>
std::shared_ptr<const Record> Read(const Table& table) {
    return std::make_shared<Record>(Record::template CreateOrNull<Record>(table));
}

}  // namespace

GuestAccount::GuestAccount() : secret_(DeviceSecret()) {
    const char* setting = std::getenv(GameServerSetting);
    server_ = ServerAt(setting ? setting : LocalServer);
    credentials_ = GuestByName(secret_);
}

engine::Task<bool> GuestAccount::SignIn() {
    namespace REST = KestrowLib::RESTClient;
    if (std::getenv(GameServerSetting) || KestrowLib::IBackendEndpoints::Current().Endpoints().IsEmpty())
        co_return true;

    const Table login = co_await Ask([this](auto onCompleted) {
        REST::Form("/login/guest/token", {{"secret", secret_}}, {}, KestrowLib::BackendWebService::WebApi, onCompleted);
    });
    const auto* token = login["authToken"].If<std::string>();
    if (!token) co_return false;
    token_ = *token;

    const auto sessionAnswer = Ask([](auto onCompleted) {
        REST::Post("/login/session/new", {}, {}, {}, KestrowLib::BackendWebService::WebApi, onCompleted);
    });
    const auto serverAnswer = Ask([](auto onCompleted) {
        REST::Get("/game/server", {}, {}, KestrowLib::BackendWebService::WebApi, onCompleted);
    });
    const Table session = co_await sessionAnswer;
    const Table server = co_await serverAnswer;
    const auto* credentials = session["gameServerCredentials"].If<Table>();
    if (!credentials || server.IsEmpty()) co_return false;
    credentials_ = Read<GameServerCredentials>(*credentials);
    server_ = Read<GameServerConfiguration>(server);
    co_return true;
}

}  // namespace TandrelRudivirod::Application
