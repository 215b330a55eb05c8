#pragma once

#include "client/base/core/game_names.h"
#include "client/screens/content/pictures/avatar_remote_image.h"
#include "client/servers/net/requests/ask_again.h"
#include "client/servers/net/users/player_follower.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// What the player owns, on screens other than the lobby: the credits, and the coins where they count. "tellsAtOnce" is
/// for those that hold the lobby's counters back while they are open: what is spent there has to be seen there.
class HeaderCommonController : public Actor, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<HeaderCommonController>& type);

protected:
    void OnStart() override;
    void OnPlayerChanged(const KestrowLib::UserVariables& player, bool animate) override;

private:
    bool tellsAtOnce_ = false;
    Ref<engine::TextRenderer> softCurrencyText_, hardCurrencyText_;
    std::int64_t lastSoftCurrencyAmount_ = -1, lastHardCurrencyAmount_ = -1;
};

/// Who plays: name, number, level and face.
class PlayerProfile : public Actor, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<PlayerProfile>& type);

protected:
    void OnStart() override;
    void OnPlayerChanged(const KestrowLib::UserVariables& player, bool animate) override;

private:
    void ShowFace();

    ServiceBridge<Domain::ILobbyMode> lobbyMode_;
    Ref<engine::TextRenderer> userName_, userID_, userLevel_;
    Ref<KestrowLib::AvatarRemoteImage> userAvatar_;
    std::string lastNickname_;
    std::int64_t shownAccount_ = -1;
    KestrowLib::AskAgain again_{engine::Delegate<void()>::Of<&PlayerProfile::ShowFace>(this)};
};

}  // namespace TandrelRudivirod::Presentation
