#pragma once

#include <functional>
#include <map>
#include <memory>

#include "client/base/core/react/event.h"
#include "client/screens/legacy_ui/scenes/room_invitation.h"
#include "engine/net/game_server_object.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// Friends who ask each other to play. Once the other agrees, the game server seats both at a table of their own.
class GameInvitations : public virtual engine::Tracked {
public:
    static GameInvitations& Get();
    /// Once the services are there.
    void Start();

    /// In an older lobby the player chooses the table first.
    void Invite(std::int64_t account, const std::string& nickname, bool isFriend = true);

    /// Who is in the middle of a match can neither ask nor agree. Who waits for one asks those who aren't there yet.
    static bool CanInvite(std::int64_t account);
    /// Beside each friend. Not in games whose players meet at named tables.
    static bool AreOfferedInLists();
    /// The stake of the table that is made, unless an older lobby lets the player choose it, or they sit at one.
    static void ShowPrice(engine::TextRenderer& label);
    /// Somebody whom the player has invited, and who may still agree.
    bool IsAsked(std::int64_t account) const { return asked_.contains(account); }
    Kestrow::SDK::React::Event<> OnChanged;

private:
    void Forget();
    engine::Task<> WaitForAnswer(std::int64_t account);
    void OnInvited(const engine::GameServerObject& params);
    static engine::Task<> OnArrival(std::function<void()> tell);
    void Ask(const RoomInvitation& invitation);
    engine::Task<> TakeBack(RoomInvitation invitation);
    void OnLinkAnswered(const engine::GameServerObject& params);

    std::map<std::int64_t, int> asked_;  ///< by account: which question was the last
    int count_ = 0;
    std::map<std::int64_t, std::unique_ptr<engine::Tracked>> questions_;  ///< to the player, by who asks
};

}  // namespace KestrowLib
