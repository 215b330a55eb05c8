// The game server's common commands, which every scene answers.

#include "client/shell/scenes/base_scene.h"

namespace KestrowLib::Core::ScenesLogic {

void BaseScene::RegisterRoomJoinCommands() {
    scene_.SubscribeToServerEvent("roomJoin", ServerCommandHandler::Of<&IScene::OnReceivedRoomJoin>(&scene_));
    scene_.SubscribeToServerEvent("roomJoinError", ServerCommandHandler::Of<&IScene::OnRoomJoinError>(&scene_));
}

void BaseScene::RegisterUserVariablesInitializedCommand() {}

void BaseScene::RegisterCommonCommands() {
    const std::pair<const char*, ServerCommandHandler> events[] = {
        {"adminMessage", ServerCommandHandler::Of<&IScene::OnAdminMessage>(&scene_)},
        {"moderatorMessage", ServerCommandHandler::Of<&IScene::OnModeratorMessage>(&scene_)},
        {"error", ServerCommandHandler::Of<&IScene::OnReceivedError>(&scene_)},
        {"roomVariablesUpdate", ServerCommandHandler::Of<&IScene::OnRoomVariablesUpdate>(&scene_)},
    };
    RegisterRoomJoinCommands();
    for (const auto& [name, handler] : events) scene_.SubscribeToServerEvent(name, handler);
}

}  // namespace KestrowLib::Core::ScenesLogic
