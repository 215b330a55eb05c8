#include "client/screens/legacy_ui/scenes/room_invitation.h"

#include <map>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/shell/currency_helper.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

/// What each inviter has asked the player last.
struct OpenQuestions {
    struct Question {
        std::string text;
        double until = 0;
        std::weak_ptr<const void> shown{};
    };
    std::map<std::int64_t, Question> all;

    static Question& Of(std::int64_t inviter) {
        return engine::Application::Current().Get<OpenQuestions>().all[inviter];
    }
};

}  // namespace

std::int64_t RoomInvitation::InviterId() const {
    return Read::GetLong(Read::GetArray(params_, "uc", {}), std::size_t(3), 0);
}
std::string RoomInvitation::Inviter() const { return Read::GetString(params_, "inviter", ""); }
bool RoomInvitation::IsWelcome() const { return !IFriends::Current().IsBlocked(InviterId()); }

bool RoomInvitation::AsksAnew(const engine::Tracked& shown) const {
    const double now = engine::RealSeconds();
    auto& asked = OpenQuestions::Of(InviterId());
    if (now < asked.until && !asked.shown.expired() && asked.text == Text()) return false;
    asked = {Text(), now + AnswerSeconds, shown.Watch()};
    return true;
}

std::int64_t RoomInvitation::Stake() const { return Read::GetLong(params_, "coinsl", 0); }

std::string RoomInvitation::Text() const {
    const engine::ValueList words{Inviter(), Read::GetInt(params_, "players", 0), Stake()};
    return ILocales::Current().Get("PopupGeneric.ChallengeReceiveDesc", words);
}

void RoomInvitation::Answer(bool accepts) const {
    OpenQuestions::Of(InviterId()) = {};
    ILobbyClient::Current().RequestInviteResponse(Inviter(), accepts);
}

void RoomInvitation::Accept(engine::Delegate<void()> onGone) const {
    // Whoever only waits at a table takes the stake along.
    const std::int64_t missing = Stake() - (RoomInfo::IsWaiting() ? RoomInfo::Current().BetCoins : 0);
    if (!TandrelRudivirod::Presentation::Helpers::CurrencyHelper::CheckForCoins(missing, true)) return Decline();
    const auto answer = [invitation = *this, onGone](bool isThere) { isThere ? invitation.Answer(true) : onGone(); };
    CheckOrChangeServer(Host(), engine::Delegate<void(bool)>::Free(answer));
}

void RoomInvitation::CheckOrChangeServer(const std::optional<HostItem>& host, engine::Delegate<void(bool)> onChanged) {
    if (!host) return onChanged(false);
    if (host->IsCurrentHost()) return onChanged(true);
    // Without a connection the migration is refused without a word.
    if (!IGameServerClient::Current().GetPlayerClientUser()) return onChanged(false);
    IConnectionStateService::Current().MigrateHost(host->Id, std::move(onChanged));
}

/// The server's data, or what stands there itself.
std::optional<HostItem> RoomInvitation::Host() const {
    const engine::GameServerObject server = Read::GetObject(params_, "server", params_);
    if (!server.ContainsKey("host") || !server.ContainsKey("port") || !server.ContainsKey("id")) return {};
    HostItem host{.Id = Read::GetShort(server, "id", -1)};
    host.Name = ILocales::Current().Get("Generic.Room", {host.Id});
    host.Host = Read::GetString(server, "host", "");
    host.Port = Read::GetInt(server, "port", 0);
    return host;
}

}  // namespace KestrowLib
