#include "client/shell/guest_connection_data.h"

#include <charconv>
#include <cstdlib>
#include <random>

#include "client/net/connection/game_server_records.h"
#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/files/files.h"

namespace TandrelRudivirod::Application {
namespace {

constexpr char LocalServer[] = "127.0.0.1:9933";

/// The same guest at every start, as long as the device keeps the file.
std::string GuestName() {
    const std::string file = engine::Application::Current().Settings().data + "/guest";
    if (const auto known = engine::ReadTextFile(file); known && !known->empty()) return *known;
    const std::string name = "Guest" + std::to_string(100000 + std::random_device()() % 900000);
    if (const auto problem = engine::ReplaceFile(file, name)) engine::LogWarning("The guest is forgotten: " + *problem);
    return name;
}

}  // namespace

GuestConnectionData::GuestConnectionData() {
    const char* setting = std::getenv("GAME_SERVER");
    const std::string address = setting ? setting : LocalServer;
    const std::size_t colon = address.rfind(':');
    auto server = std::make_shared<KestrowLib::GameServerConfiguration>();
    server->Host = server->Ip = address.substr(0, colon);
    server->Zone = "Rudivirod";
    if (colon != std::string::npos)
        std::from_chars(address.data() + colon + 1, address.data() + address.size(), server->Port);
    server_ = server;

    auto guest = std::make_shared<KestrowLib::GameServerCredentials>();
    guest->Username = GuestName();
    guest->Password = "guest";  // what the local server lets everybody in with
    guest_ = guest;
}

}  // namespace TandrelRudivirod::Application
