#pragma once

#include <concepts>

#include "client/base/core/neighbours/i_game_controller.h"

namespace KestrowLib::Extensions::ClassExt {

/// Runs the action with the scene that is on, when it is of this class. Answers what the action answers, or that it
/// ran:
///   ClassExt::WithScene<BaseLobbyScene>([](BaseLobbyScene& lobby) { lobby.ShowShop(); });
template <class Scene, std::invocable<Scene&> Action>
bool WithScene(Action action) {
    auto* scene = dynamic_cast<Scene*>(IGameController::Current().GetCurrentScene());
    if (!scene) return false;
    if constexpr (std::is_void_v<std::invoke_result_t<Action, Scene&>>) {
        action(*scene);
        return true;
    } else {
        return action(*scene);
    }
}

}  // namespace KestrowLib::Extensions::ClassExt
