#pragma once

#include <concepts>
#include <optional>

#include "client/base/core/neighbours/i_game_controller.h"

/// What is done only with an object that is there. Objects are pointers or a Ref, which tells when its object died.
namespace KestrowLib::Extensions::ClassExt {

/// What the function makes of the object; the default value without one:
///   const float speed = ClassExt::NullChain(pawn, [](Pawn& it) { return it.Speed(); });
template <class Data, class Function>
auto NullChain(const Data& data, Function func) -> std::decay_t<decltype(func(*data))> {
    if (!data) return {};
    return func(*data);
}
/// The same, but tells "none" from what the function answers. An action that answers nothing gives the object back.
template <class Data, class Function>
auto Map(const Data& data, Function func) {
    if constexpr (std::is_void_v<decltype(func(*data))>) {
        if (data) func(*data);
        return data;
    } else {
        return data ? std::optional(func(*data)) : std::nullopt;
    }
}
/// Goes on from a number that may be missing to another value that may be.
template <class Function>
auto Then(const std::optional<int>& data, Function func) {
    return NullChain(data, std::move(func));
}

/// Runs the action with an object of this class. Answers what the action answers, or that it ran; false for an object
/// of another class.
template <class T, std::invocable<T&> Action>
bool With(engine::Tracked* sourceObject, Action action) {
    auto* object = dynamic_cast<T*>(sourceObject);
    if (!object) return false;
    if constexpr (std::is_void_v<std::invoke_result_t<Action, T&>>) {
        action(*object);
        return true;
    } else {
        return action(*object);
    }
}
/// The same with the scene that is on:
///   ClassExt::WithScene<BaseLobbyScene>([](BaseLobbyScene& lobby) { lobby.ShowShop(); });
template <class Scene, std::invocable<Scene&> Action>
bool WithScene(Action action) {
    return With<Scene>(IGameController::Current().GetCurrentScene(), std::move(action));
}

}  // namespace KestrowLib::Extensions::ClassExt
