#pragma once

#include "client/features/community/profile/profile_record.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// The buttons of the player's own card: money, a new face, a new name, the link to the game. Guests are told how to
/// get an account.
class OwnProfileActions : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<OwnProfileActions>& type);

    void Show(const ProfileRecord& profile);
    /// Others are to be seen now; or another screen comes.
    Kestrow::SDK::React::Event<> OnChanged, OnDone;

private:
    void ChangeAvatar();
    void ChangeNick();
    void InviteFriends();
    void Connect();
    void BuyCoins();
    void BuyCredits();
    void AskForItems();
    void OnInventory(const engine::GameServerObject& params);

    engine::Ref<engine::TextRenderer> currentCoins_, credits_;
    engine::Ref<engine::SceneObject> buttonChangeAvatar_, buttonChangeNick_, buttonInviteFriends_, buttonConnectWithFB_;
    std::int32_t account_ = 0;    ///< marks the question for the items
    std::int32_t nickUses_ = -1;  ///< below 0: the popup looks for the item itself
    AskAgain again_{engine::Delegate<void()>::Of<&OwnProfileActions::AskForItems>(this)};
};

}  // namespace KestrowLib
