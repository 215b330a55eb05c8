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
    // Messages also come while nobody is logged in.
    services.Add("POST", R"(/web/fcm/\w+/\w+/stat/(PROCESSED|IGNORED|CTA|EXPIRED))",
                 [](const Request&, httplib::Response& response) { response.set_content("{}", "application/json"); });
    for (const bool isOpened : {false, true})
        services.AddOrder(
            isOpened ? "open" : "push", [this, isOpened](const Account& account, const Fields& data) -> std::string {
                Fields message = data;
                if (!message.Contains("idUser")) message.Set("idUser", std::to_string(account.id));
                if (!message.Contains("showOnOpen")) message.Set("showOnOpen", "true");  // games drop all others
                // Devices keep letters longer than these servers run.
                const std::string id =
                    "push-" + std::to_string(game_.Options().UnixTime()) + "-" + std::to_string(++lastId_);
                waiting_.push_back({account.id, id, *engine::WriteJson(message), isOpened});
                return {};
            });
}

void PushMessages::Update() {
    std::erase_if(waiting_, [this](const Message& message) {
        return game_.Tell(*game_.People().Find(message.account), "sandbox.push",
                          {{"id", message.id}, {"data", message.data}, {"opened", message.isOpened}});
    });
}

}  // namespace sandbox
