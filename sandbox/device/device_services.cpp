#include "sandbox/device/device_services.h"

#include "sandbox/backend/backend_services.h"

namespace sandbox {
namespace {

using Request = httplib::Request;
using Response = httplib::Response;

/// What came of it, for pages and tests that want to see what they have sent.
void Echo(const Request& request, Response& response) {
    std::string page = "<!DOCTYPE html><meta charset=utf-8><pre id=echo>" + request.method + "\n";
    for (const auto& [name, value] : request.params) page += EscapeHtml(name + "=" + value) + "\n";
    page += "token: " + EscapeHtml(request.get_header_value("X-Token")) + "</pre>";
    response.set_content(page, "text/html;charset=utf-8");
}

}  // namespace

void AddDeviceServices(BackendServices& services) {
    const std::pair<const char*, const char*> pages[] = {
        {"/en-gb/page/terms-and-conditions", "/content/pages/terms.html?lang=en"},
        {"/es-es/pagina/terminos-y-condiciones", "/content/pages/terms.html?lang=es"},
        {"/home/game/[^/]+/redirect", "/content/pages/howto.html"}};
    for (const auto& [path, page] : pages)
        services.Get(path, [page = page](const Request&, Response& response) { response.set_redirect(page); });
    services.Get("/home/game/otherGames", [](const Request&, Response& response) {
        response.set_content(R"([{"gameName": "rudivirod", "android": "com.kestrow.rudivirod"},
                                 {"gameName": "checkers", "android": "com.kestrow.checkers"},
                                 {"gameName": "dominoes", "android": "com.kestrow.dominoes"}])",
                             "application/json;charset=utf-8");
    });
    services.Get("/sandbox/address",
                 [](const Request&, Response& response) { response.set_content("127.0.0.1\n", "text/plain"); });
    // As the makers list their test servers.
    services.Get("/sandbox/servers", [](const Request& request, Response& response) {
        response.set_content(R"([{"name": "sandbox demo", "description": " this computer ", "web": "http://)" +
                                 request.get_header_value("Host") + R"("}])",
                             "application/json");
    });
    services.Get("/sandbox/echo", Echo);
    services.Post("/sandbox/echo", Echo);
    services.AddForPlayer("POST", "/web/user/tos/[^/]+/[^/]+/accept",
                          [](PlayerRecord&, const Request&) { return BackendReply(); });
}

}  // namespace sandbox
