#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/servers/net/users/currency_type.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// The game server has something to tell in the lobby, often why a balance has changed: "lobby.window". Each lobby
/// shows it in its own way. The new balance has come before it: it is taken back until the player has read the text.
///   LobbyWindow window(params);
///   if (!window.SaysSomething()) return;
///   window.HoldBack();
///   Show(window.Text(), [window] { window.GiveBack(); });
class LobbyWindow {
public:
    enum class Kind { Message, ExtraCoins, DestroyedCoins, ExtraCredits };

    explicit LobbyWindow(const engine::GameServerObject& params);

    bool SaysSomething() const { return !type_.empty(); }
    /// As the server calls it.
    const std::string& Type() const { return type_; }
    Kind GetKind() const { return kind_; }
    const std::string& Text() const { return text_; }
    std::int64_t Amount() const { return amount_; }

    void HoldBack();
    /// Unless the server has told the balances anew meanwhile, or somebody else plays.
    void GiveBack() const;

private:
    /// Whose balances, and which state of them.
    struct Balances {
        std::int64_t account, version;
        bool operator==(const Balances&) const = default;
    };
    std::optional<CurrencyType> Currency() const;

    std::string type_, text_;
    std::int64_t amount_ = 0;
    Kind kind_ = Kind::Message;
    std::optional<Balances> heldBack_;
};

}  // namespace KestrowLib
