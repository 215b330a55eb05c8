#include "client/shell/guest_account.h"

#include <random>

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

std::string SecretFile() { return engine::Application::Current().Settings().data + "/guest_secret"; }

/// Kept before the backend hears of it: an account whose secret is lost can't be entered again. A file that can't be
/// read today may hold the secret of another guest, and stays as it is.
std::string MakeSecret(engine::FileProblem problem) {
    std::string secret;
    for (int i = 0; i < 4; ++i) secret += std::to_string(std::random_device()());
    if (!problem) problem = engine::ReplaceFile(SecretFile(), secret);
    if (problem) engine::LogWarning("A new guest plays, for this run only: " + *problem);
    return secret;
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

GuestAccount::GuestAccount() : secret_(engine::ReadTextFile(SecretFile(), &problem_).value_or("")) {}

engine::Task<bool> GuestAccount::SignIn() {
    namespace REST = KestrowLib::RESTClient;
    if (secret_.empty()) secret_ = MakeSecret(problem_);
    token_.clear();  // the old one is nobody's business any more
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
