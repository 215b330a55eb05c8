#include "sandbox/backend/orders.h"

#include "engine/data/json.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

/// A page of the web in the player's browser can post anything to this server, but can't say that it is JSON.
void BackendServices::TakeOrders(const std::string& name, Handler take) {
    Post("/sandbox/" + name, [take = std::move(take)](const Request& request, Response& response) {
        const std::string kind = request.get_header_value("Content-Type");
        if (kind.substr(0, kind.find(';')) == "application/json") return take(request, response);
        response.status = 415;
        response.set_content("Orders are JSON, and say so: Content-Type: application/json\n", "text/plain");
    });
}

void BackendServices::AddOrder(const std::string& name, Order order) {
    TakeOrders(name, [this, order = std::move(order)](const Request& request, Response& response) {
        const engine::Table told = engine::ParseJsonTable(request.body).value_or(engine::Table());
        const auto* const account = told["account"].If<std::string>();
        const auto* const content = told["content"].If<engine::Table>();
        Account* const meant = account ? game_.People().FindByAnyName(*account) : nullptr;
        const std::string problem =
            meant ? order(*meant, content ? *content : engine::Table()) : "There is no such account.";
        if (problem.empty()) return;
        response.status = 400;
        response.set_content(problem, "text/plain");
    });
}

std::string SendOrder(int backendPort, const std::string& order, const std::string& account,
                      const engine::Table& content) {
    httplib::Client backend("127.0.0.1", backendPort);
    const engine::Table told{{"account", account}, {"content", content}};
    const auto result = backend.Post("/sandbox/" + order, engine::WriteJson(told).value(), "application/json");
    if (!result) return "No backend answers at port " + std::to_string(backendPort) + ".";
    return result->status == 200 ? "" : result->status == 400 ? result->body : "There is no such order.";
}

}  // namespace sandbox
