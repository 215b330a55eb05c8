#include "sandbox/push/push_messages.h"

#include <algorithm>

#include "engine/data/json.h"
#include "engine/net/game_server_object.h"
#include "sandbox/backend/backend_services.h"

namespace sandbox {
namespace {

using Fields = engine::Table;
using httplib::Request;

}  // namespace

PushMessages::PushMessages(BackendServices& services, GameServer& game) : game_(game) {
    services.AddForPlayer("POST", R"(/web/fcm/\w+/\w+/token)", [](PlayerRecord&, const Request& request) {
        return BackendReply{.status = BackendServices::Field(request, "token").empty() ? 400 : 200};
    });
    services.AddForPlayer("POST", R"(/web/fcm/\w+/\w+/stat/(PROCESSED|IGNORED|CTA|EXPIRED))",
                          [](PlayerRecord&, const Request&) { return BackendReply(); });
    services.AddForPlayer(
        "POST", R"(/web/game/\d+/promo/([^/]+))", [this](PlayerRecord& player, const Request& request) {
            const std::string uid = request.matches[1];
            if (!openedGifts_.emplace(player.account, uid).second)
                return BackendReply{.body = Fields{{"status", "KO_ALREADY_GRANTED"}}};
            game_.People().Find(player.account)->coins += GiftCoins;
            return BackendReply{.body = Fields{{"status", "OK"}, {"fastPromo", Fields{{"uid", uid}}}}};
        });
    services.Post("/sandbox/push", [this](const Request& request, httplib::Response& response) {
        const Fields message = engine::ParseJsonTable(request.body).value_or(Fields());
        const auto* account = message["account"].If<std::int64_t>();
        const auto* data = message["data"].If<Fields>();
        const bool* const isOpened = message["opened"].If<bool>();
        if (!account || !data || !game_.People().Find(*account)) {
            response.status = 400;
            return;
        }
        waiting_.push_back(
            {*account, "push-" + std::to_string(++lastId_), *engine::WriteJson(*data), isOpened && *isOpened});
    });
}

void PushMessages::Update() {
    std::erase_if(waiting_, [this](const Message& message) {
        return game_.Tell(*game_.People().Find(message.account), "sandbox.push",
                          {{"id", message.id}, {"data", message.data}, {"opened", message.isOpened}});
    });
}

std::string SendPush(int backendPort, const std::string& account, const std::string& data, bool isOpened) {
    const Fields message{{"account", std::int64_t(std::atoll(account.c_str()))},
                         {"data", engine::ParseJsonTable(data).value_or(Fields())},
                         {"opened", isOpened}};
    httplib::Client backend("127.0.0.1", backendPort);
    const auto result = backend.Post("/sandbox/push", *engine::WriteJson(message), "application/json");
    if (!result) return "No backend answers at port " + std::to_string(backendPort) + ".";
    return result->status == 200 ? "" : "There is no such account, or the message is no JSON object.";
}

}  // namespace sandbox
