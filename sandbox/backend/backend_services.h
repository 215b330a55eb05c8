#pragma once

#include <functional>
#include <optional>
#include <string>

#include "sandbox/backend/backend.h"
#include "sandbox/backend/http_routes.h"
#include "sandbox/backend/social_accounts.h"

namespace sandbox {

/// With JSON, or with a status above 399 and the backend's words for it.
struct BackendReply {
    engine::Value body = engine::Table();
    int status = 200;
};

/// What the backend answers to each of its calls. Backend carries the answers over the line.
class BackendServices : public HttpRoutes {
public:
    /// Hears of each call before it is carried out, and says what happens to it.
    using Receiver = std::function<CallMishap(BackendCall call)>;
    using PlayerService = std::function<BackendReply(PlayerRecord& player, const httplib::Request& request)>;

    /// For the other folders of the sandbox, which add what they answer in Backend's constructor:
    ///   services.AddForPlayer("GET", "/web/items/(\\d+)", [](PlayerRecord& player, const httplib::Request& request) {
    ///       return BackendReply{.body = …request.matches[1]…};
    ///   });
    /// The player is whoever the call's token belongs to; without one the call is refused.
    void AddForPlayer(const std::string& method, const std::string& path, PlayerService service);
    /// The same for calls that need no login. "GET" or "POST".
    void Add(const std::string& method, const std::string& path, Handler answer);
    /// What the command line can make happen to a player, see SendOrder. The order answers what is wrong with it, or
    /// nothing.
    using Order = std::function<std::string(Account& account, const engine::Table& content)>;
    void AddOrder(const std::string& name, Order order);
    /// Of a form, however it is encoded, or of the query.
    static std::string Field(const httplib::Request& request, const std::string& name);
    /// The token with which the caller has logged in; empty without one.
    static std::string TokenOf(const httplib::Request& request);
    /// The language that the caller wants texts in: "es".
    static std::string LanguageOf(const httplib::Request& request) {
        return request.get_header_value("Accept-Language").substr(0, 2);
    }

    BackendServices(GameServer& game, PlayerRecords& players, PathFaults& faults, const BackendOptions& options,
                    std::string address, Receiver receive);

private:
    using Request = httplib::Request;
    using Response = httplib::Response;
    using Service = void (BackendServices::*)(const Request& request, Response& response);

    void GlobalProperties(const Request& request, Response& response);
    void Content(const Request& request, Response& response);
    void TranslationTime(const Request& request, Response& response);
    void Translation(const Request& request, Response& response);
    void Avatar(const Request& request, Response& response);
    void Maintenance(const Request& request, Response& response);
    void Country(const Request& request, Response& response);
    void Now(const Request& request, Response& response);
    void GuestToken(const Request& request, Response& response);
    void SocialToken(const Request& request, Response& response);
    void SocialLogin(const Request& request, Response& response);
    void CancelDeletion(const Request& request, Response& response);
    void Session(const Request& request, Response& response);
    void Server(const Request& request, Response& response);
    void Device(const Request& request, Response& response);
    void ChangeGuestName(const Request& request, Response& response);
    void ReadSettings(const Request& request, Response& response);
    void StoreSettings(const Request& request, Response& response);
    void ButtonsPreferences(const Request& request, Response& response);
    void PeriodicAction(const Request& request, Response& response);

    // For those who play with the sandbox; nothing ever goes wrong with them.
    void TakeOrders(const std::string& name, Handler take);
    void SetFault(const Request& request, Response& response);
    void CountRequests(const Request& request, Response& response);

    /// A client that has heard no answer sends the call again with the same key: the answer is the same, and nothing is
    /// done twice.
    void AnswerOnce(const Handler& answer, const Request& request, Response& response);
    void SendToken(Response& response, const PlayerRecord& player) const;
    /// Whoever the call's token belongs to. Without one the call is refused.
    PlayerRecord* FindPlayer(const Request& request, Response& response);
    /// A data file with this server's address in it; nothing when there is none.
    std::optional<std::string> ReadData(const std::string& path) const;
    std::string WithAddress(std::string text) const;

    GameServer& game_;
    PlayerRecords& players_;
    PathFaults& faults_;
    const BackendOptions& options_;
    std::string address_;
    Receiver receive_;
    SocialAccounts social_;
};

}  // namespace sandbox
