// Players who ask others to play, and those who want the same match again.

#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;

namespace {

constexpr std::int64_t kStakeOfFriends = 100;
/// Bots leave the seats free for so long.
constexpr std::chrono::seconds kTimeForFriends{20};

std::string NameIn(const GameServerObject& params, const char* key) {
    const auto* text = params.Find<std::string>(key);
    return text ? *text : std::string();
}

/// From the results of a match players call friends to a new one.
MatchRoom* UnlessOver(MatchRoom* match) { return match && match->TheMatch().HasEnded() ? nullptr : match; }

}  // namespace

/// The inviter is who asks, whatever the message says.
void GameServer::OnInvite(const Request& request) {
    const auto* names = request.params.Find<std::vector<std::string>>("invitees");
    const Account& inviter = AccountOf(*request.user);
    for (std::size_t i = 0; names && i < names->size(); ++i)
        if (Account* const invited = accounts_.FindByNickname((*names)[i]); invited && !Invite(inviter, *invited))
            return Refuse(request, "Too many invitations");
}

/// To the match that the inviter has had made, else to one for two.
bool GameServer::Invite(const Account& inviter, Account& invited) {
    if (&invited == &inviter || (options_.mayReach && !options_.mayReach(inviter.id, invited.id))) return true;
    if (!invites_.Admits(inviter.id, options_.clock())) return false;
    if (!AskToPlay(inviter, invited) && options_.absentInvited) options_.absentInvited(inviter, invited);
    return true;
}

bool GameServer::AskToPlay(const Account& inviter, const Account& invited) {
    MatchRoom* const match = UnlessOver(FindMatch(inviter));
    if (match && match->Host()) match->Await(kTimeForFriends);
    invitations_[{inviter.nickname, invited.id}] = match ? match->Room()->id : NoRoomYet;
    const GameServerObject server{{"host", "127.0.0.1"}, {"port", network_.Port()}, {"id", std::int16_t(1)}};
    return Tell(invited, "room.invite",
                {{"inviter", inviter.nickname},
                 {"uc", GameServerArray::Of(std::int64_t(0), inviter.avatar, std::uint8_t(0), inviter.id)},
                 {"players", match ? match->Room()->maxUsers : 2},
                 {"coinsl", match ? match->Bet() : kStakeOfFriends},
                 {"server", server}});
}

/// Who waits at a table may be writing to the next friend meanwhile, in another program.
MatchRoom* GameServer::AcceptInvitation(const std::string& name, const Account& invited) {
    const Account* const inviter = accounts_.FindByNickname(name);
    const auto invitation = invitations_.extract({name, invited.id});
    if (!invitation || !inviter) return nullptr;
    if (const MatchRoom* const own = FindMatch(invited); own && own->IsRunning()) return nullptr;  // begun meanwhile
    MatchRoom* const match = UnlessOver(FindMatch(*inviter));
    if (invitation.mapped() != (match ? match->Room()->id : NoRoomYet)) return nullptr;  // the inviter has moved on
    if (!CanPay(invited, match ? match->Bet() : kStakeOfFriends)) return nullptr;
    if (match) return match->HasFreeSeat() ? match : nullptr;
    const auto user = UserOf(*inviter);
    if (!user || inviter->coins < kStakeOfFriends) return nullptr;
    Table table{.seats = 2, .bet = kStakeOfFriends};
    table.hasHost = table.isPrivate = true;
    MatchRoom& made = AddMatch("tandrelRudivirod", std::move(table));
    Sit(user, made);
    return &made;
}

void GameServer::OnInviteResponse(const Request& request) {
    const Account& invited = AccountOf(*request.user);
    const std::string name = NameIn(request.params, "inviter");
    const auto* isAccepted = request.params.Find<bool>("response");
    if (!isAccepted || !*isAccepted) {
        invitations_.erase({name, invited.id});
        return;
    }
    MatchRoom* const match = AcceptInvitation(name, invited);
    match ? Sit(request.user, *match) : Refuse(request, "The invitation doesn't hold any more");
}

bool GameServer::PlayWith(std::int64_t inviter, Account& invited) {
    const Account* const account = accounts_.Find(inviter);
    MatchRoom* const match = account ? AcceptInvitation(account->nickname, invited) : nullptr;
    if (match && !match->FindPlayer(invited.id)) match->Seat(invited);  // else has come as a bot meanwhile
    return match != nullptr;
}

/// At a table of the same sort: the others may have gone. Where friends have met, those who have played there are
/// asked, unless the player has blocked them since.
void GameServer::OnRepeat(const Request& request) {
    const Account& account = AccountOf(*request.user);
    const auto known = lastGames_.find(account.id);
    if (known == lastGames_.end()) return Refuse(request, "There was no match");
    const GameToRepeat game = known->second;
    if (!CanPay(account, game.table.bet)) return Refuse(request, "Not enough coins");
    const MatchRoom* const before = FindMatch(account);
    const auto others = before && game.table.hasHost ? before->People() : std::vector<std::int64_t>();
    Answer(request, {});
    SitAgain(request.user, game);
    const MatchRoom* const now = FindMatch(account);
    for (const std::int64_t other : others) {
        const bool isWelcome = !options_.mayReach || options_.mayReach(other, account.id);
        Account* const invited = isWelcome ? FindPerson(other) : nullptr;
        if (invited && now && !now->FindPlayer(other)) Invite(account, *invited);
    }
}

void GameServer::SitAgain(const engine::GameServerUserPtr& user, const GameToRepeat& game) {
    MatchRoom* const waiting = FindFreeTable(game.mode, game.token);
    Sit(user, waiting ? *waiting : AddMatch(game.mode, game.table, game.token));
}

/// Testers type the code that a link has.
void GameServer::OnMatch(const Request& request) {
    MatchRoom* const match = FindTableForFriends(FindHost(NameIn(request.params, "kwMatch")));
    if (!match) return Refuse(request, "There is no such match");
    if (!CanPay(AccountOf(*request.user), match->Bet())) return Refuse(request, "Not enough coins");
    Answer(request, {});
    Sit(request.user, *match);
}

void GameServer::OnPlaceUnknown(const Request& request) { Refuse(request, "There is no such match"); }

}  // namespace sandbox
