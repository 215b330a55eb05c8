// Players who ask others to play, and those who want the same match again.

#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;

namespace {

constexpr std::int64_t kStakeOfFriends = 100;

std::string NameIn(const GameServerObject& params, const char* key) {
    const auto* text = params.Find<std::string>(key);
    return text ? *text : std::string();
}

}  // namespace

/// To the match that the inviter has had made, else to one for two. The inviter is who asks, whatever the message says.
void GameServer::OnInvite(const Request& request) {
    const auto* names = request.params.Find<std::vector<std::string>>("invitees");
    const Account& inviter = AccountOf(*request.user);
    const MatchRoom* const match = FindMatch(inviter);
    const GameServerObject server{{"host", "127.0.0.1"}, {"port", network_.Port()}, {"id", std::int16_t(1)}};
    for (std::size_t i = 0; names && i < names->size(); ++i) {
        Account* const invited = accounts_.FindByNickname((*names)[i]);
        if (!invited || invited == &inviter) continue;
        if (options_.mayReach && !options_.mayReach(inviter.id, invited->id)) continue;
        if (!invites_.Admits(inviter.id, options_.clock())) return Refuse(request, "Too many invitations");
        invitations_[{inviter.nickname, invited->id}] = match ? match->Room()->id : NoRoomYet;
        const bool isHere =
            Tell(*invited, "room.invite",
                 {{"inviter", inviter.nickname},
                  {"uc", GameServerArray::Of(std::int64_t(0), inviter.avatar, std::uint8_t(0), inviter.id)},
                  {"players", match ? match->Room()->maxUsers : 2},
                  {"coinsl", match ? match->Bet() : kStakeOfFriends},
                  {"server", server}});
        if (!isHere && options_.absentInvited) options_.absentInvited(inviter, *invited);
    }
}

MatchRoom* GameServer::AcceptInvitation(const std::string& name, const Account& invited) {
    const Account* const inviter = accounts_.FindByNickname(name);
    const auto user = inviter ? UserOf(*inviter) : nullptr;
    const auto invitation = invitations_.extract({name, invited.id});
    if (!invitation || !user) return nullptr;
    MatchRoom* const match = FindMatch(*inviter);
    if (invitation.mapped() != (match ? match->Room()->id : NoRoomYet)) return nullptr;  // the inviter has moved on
    if (invited.coins < (match ? match->Bet() : kStakeOfFriends)) return nullptr;
    if (match) return match->HasFreeSeat() ? match : nullptr;
    if (inviter->coins < kStakeOfFriends) return nullptr;
    Table table{.seats = 2, .bet = kStakeOfFriends};
    table.isPrivate = true;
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
    if (match) match->Seat(invited);
    return match != nullptr;
}

/// At a table of the same sort: the others may have gone.
void GameServer::OnRepeat(const Request& request) {
    const auto known = lastGames_.find(AccountOf(*request.user).id);
    if (known == lastGames_.end()) return Refuse(request, "There was no match");
    const GameToRepeat game = known->second;
    if (AccountOf(*request.user).coins < game.table.bet) return Refuse(request, "Not enough coins");
    Answer(request, {});
    MatchRoom* const waiting = FindFreeTable(game.mode, game.token);
    Sit(request.user, waiting ? *waiting : AddMatch(game.mode, game.table, game.token));
}

void GameServer::OnPlaceUnknown(const Request& request) { Refuse(request, "There is no such match"); }

}  // namespace sandbox
