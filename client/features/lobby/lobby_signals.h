#pragma once

#include <string>

#include "client/base/core/react/i_signal_bus.h"

namespace TandrelRudivirod::Presentation {

/// The tabs of the lobby, from left to right.
enum class LobbyTab { Shop, Pets, Home, Inventory, Social };
inline std::vector<engine::EnumValue> EnumNames(LobbyTab*) {
    return {{"Shop", 0}, {"Pets", 1}, {"Home", 2}, {"Inventory", 3}, {"Social", 4}};
}

// How the parts of the lobby speak with each other, and others with them.

/// Somebody wants the player to see this tab:  signals_->Publish(OpenTabSignal{.TabType = LobbyTab::Shop});
struct OpenTabSignal : Kestrow::SDK::React::Signal {
    LobbyTab TabType{};
};
/// The footer has changed to it.
struct SelectLobbyTabSignal : Kestrow::SDK::React::Signal {
    LobbyTab TabType{};
};
struct TabIntroFinished : Kestrow::SDK::React::Signal {
    LobbyTab TabType{};
};
struct TabOutroFinished : Kestrow::SDK::React::Signal {
    LobbyTab TabType{};
};

/// The player wants a table of this size: "TWO", "FOUR" or "PAIRS".
struct SelectModeSignal : Kestrow::SDK::React::Signal {
    std::string GameMode;
};
/// The rooms have slid in.
struct RoomsLoadedSignal : Kestrow::SDK::React::Signal {};
struct BackToModesSignal : Kestrow::SDK::React::Signal {};

}  // namespace TandrelRudivirod::Presentation
