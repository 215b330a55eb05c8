#include "engine/net/multiplayer_request.h"

namespace engine {

namespace {

std::string Describe(const ExtensionRequest& request) { return "command '" + request.command + "'"; }
std::string Describe(const LoginRequest& request) { return "login to '" + request.zone + "'"; }
std::string Describe(const LogoutRequest&) { return "logout"; }
std::string Describe(const SubscribeRoomGroupRequest& request) { return "subscription to '" + request.groupId + "'"; }
std::string Describe(const UnsubscribeRoomGroupRequest& request) { return "end of '" + request.groupId + "'"; }

}  // namespace

std::string NameOf(const MultiplayerRequest& request) {
    return std::visit([](const auto& sort) { return Describe(sort); }, request);
}

}  // namespace engine
