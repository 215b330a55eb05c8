#include "client/features/game_client/room_requests.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/currency_helper.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;

/// In seconds.
constexpr double LongestSilence = 5;
/// The errors of the server that refuse a seat, by their numbers.
constexpr std::int32_t FirstJoinError = 5, LastJoinError = 8;

/// Which command has led to which table: the next start of the game asks, too.
constexpr char WayToTable[] = "rooms.wayToTable";
std::string Way(const std::string& command, const std::string& table) { return command + " " + table; }
/// A seat that comes after the end of its trip is at a table that nobody could note.
constexpr char UnknownTable[] = "?";

constexpr std::int32_t CampaignPlayers = 2;
constexpr std::int64_t CampaignStake = 6000;

GameServerObject NamedRoom(const std::string& name, const std::string& password) {
    constexpr GameRequest<std::string, std::string> room{"", {"nameRoom", IfAny("password")}};
    return room.Params(name, password);
}

}  // namespace

void RoomRequests::Describe(engine::ClassBuilder<RoomRequests>& type) {
    type.Inject(&RoomRequests::server_).Inject(&RoomRequests::connection_);
}

/// Only while somebody is on the way: elsewhere these are for scenes, also for one that still loads.
void RoomRequests::Listen() {
    using Handler = ServerCommandHandler;
    server_->SubscribeToServerEvent(*this, "roomJoin", Handler::Of<&RoomRequests::OnRoomJoin>(this));
    server_->SubscribeToServerEvent(*this, "roomJoinError", Handler::Of<&RoomRequests::OnRefused>(this));
    server_->SubscribeToServerEvent(*this, "error", Handler::Of<&RoomRequests::OnError>(this));
}

// A trip

RoomRequests::Trip RoomRequests::TakeToRoom(std::string command, GameServerObject parameters, Sending sending) {
    if (isUnderWay_) co_return RoomTrip{};
    if (!connection_->IsConnectedAndLoggedIn() && !server_->IsPauseInProgress()) {
        IGameController::Current().HintConnectionLost();
        co_return RoomTrip{};
    }
    isUnderWay_ = true;
    ++trips_;
    trip_.reset();
    isSent_ = false;
    hasWaited_ = RoomInfo::IsWaiting();
    Listen();
    engine::CompletionSource<> covered;
    const auto onCovered = [covered]() mutable { covered.Complete(); };
    ITraveler::Current().PerformIntro(engine::Delegate<void()>::Free(onCovered));
    if (sending == Sending::OnceCovered) co_await covered.Task();
    isSent_ = !trip_;  // the server may have moved the player meanwhile
    if (isSent_) Send(command, parameters);
    const double latest = engine::GameSeconds() + LongestSilence;
    co_await engine::Until([this, latest] { return trip_ || engine::GameSeconds() >= latest; });
    const RoomTrip trip = trip_.value_or(RoomTrip{.end = RoomTrip::End::NoAnswer});
    isUnderWay_ = false;
    const auto room = server_->GetLastJoinedRoom();
    if (trip.IsInMatch() || trip.end == RoomTrip::End::NoAnswer)
        Prefs::Set(WayToTable, Way(command, trip.IsInMatch() && room ? room->name : UnknownTable));
    server_->UnsubscribeFromServerEvent(*this);
    // Whoever follows the player into the match has begun to travel, and keeps the cover.
    ITraveler::Current().ReleaseScreen();
    Tell(command, trip);
    co_return trip;
}

/// A good answer says little: the seat itself tells that it worked. When the answer to an earlier trip never came, that
/// one still waits for it, and gets the answer to this one.
engine::Task<> RoomRequests::Send(std::string command, GameServerObject parameters) {
    const int own = trips_;
    const auto answer = co_await server_->Ask(command, parameters);
    if (answer.Error == AsyncExtensionRequestResult::Repeated) {
        answeredToEarlier_ = own;
        server_->SendRequest(command, parameters);
        co_return;
    }
    if (own != trips_ && answeredToEarlier_ != trips_) co_return;  // it comes after the end of that trip
    const GameServerObject error =
        answer.Success() ? Read::GetObject(answer.Result->Params(), "error", nullptr) : nullptr;
    if (!error) co_return;
    const bool isMet = HasMet(Read::GetString(parameters, "inviter", ""));
    End(isMet ? RoomTrip::End::InMatch : RoomTrip::End::Refused, Read::GetString(error, "message", ""));
}

/// Two who wait for each other at tables of their own may both agree: one has come before the other could leave, and
/// their match may have begun.
bool RoomRequests::HasMet(const std::string& nickname) const {
    const auto room = server_->GetLastJoinedRoom();
    const auto isMeant = [&](const auto& user) { return user.second->name == nickname; };
    return room && room->isGame && hasWaited_ && std::ranges::any_of(room->users, isMeant);
}

/// After a login the player comes to the lobby by themselves: that is no answer before there was a question.
void RoomRequests::OnRoomJoin(const ServerCommand& command) {
    const auto room = command.Room();
    if (room && (isSent_ || room->isGame)) End(room->isGame ? RoomTrip::End::InMatch : RoomTrip::End::InLobby);
}

void RoomRequests::OnRefused(const ServerCommand& command) {
    End(RoomTrip::End::Refused, Read::GetString(command.ClientEvent()->parameters, "errorMessage", ""));
}

void RoomRequests::OnError(const ServerCommand& command) {
    const std::int32_t number = Read::GetInt(command.Params(), "idMessage", 0);
    if (number >= FirstJoinError && number <= LastJoinError)
        End(RoomTrip::End::Refused, "error " + std::to_string(number));
}

/// The first end counts.
void RoomRequests::End(RoomTrip::End end, const std::string& reason) {
    if (isUnderWay_ && !trip_) trip_ = {end, reason};
}

bool RoomRequests::IsAtTableBy(const std::string& command) const {
    const auto room = server_->GetLastJoinedRoom();
    const std::string way = Prefs::Get(WayToTable, "");
    return room && room->isGame && (way == Way(command, room->name) || way == Way(command, UnknownTable));
}

void RoomRequests::Tell(const std::string& command, const RoomTrip& trip) {
    const bool isRefused = trip.end == RoomTrip::End::Refused;
    if (!isRefused && trip.end != RoomTrip::End::NoAnswer) return;
    KWLog::W(CommonLogCategories::GameClient)("{0} led nowhere: {1}", command, isRefused ? trip.reason : "no answer");
    IToasts::Current().FireErrorToast("", ILocales::Current().Get(isRefused ? "Rooms.Refused" : "Rooms.NoAnswer"));
}

// Where to

GameServerObject RoomRequests::GetNewRoomParams(const NewRoom& room) {
    const GameClient* const client = GameClient::Get();
    GameServerObject parameters;
    if (room.numUsers > 0) parameters.Put("numUsers", room.numUsers);
    if (room.coins > 0) parameters.Put("coinsl", room.coins);
    if (room.isPrivate) parameters.Put("private", *room.isPrivate);
    parameters.Put("guest", true);
    if (!room.invitees.empty()) parameters.Put("invitees", room.invitees);
    if (room.rounds) parameters.Put("rounds", client ? client->MaxRounds : 0);
    if (room.pairs) parameters.Put("pairs", *room.pairs);
    if (room.fast) parameters.Put("fast", *room.fast);
    if (!room.gameMode.empty()) parameters.Put("gameMode", room.gameMode);
    const std::string locale =
        client && client->FeaturesLocalizedRooms() ? client->GetPreferedRoomLocale() : std::string();
    if (!locale.empty()) parameters.Put("lang", locale);
    return parameters;
}

RoomRequests::Trip RoomRequests::PlayAtTable(TandrelRudivirod::Domain::Requests::PlayGameRequestData table) {
    return TakeToRoom("room.play", ParametersOf(table), Sending::AtOnce);
}

RoomRequests::Trip RoomRequests::RequestPlayNow(const std::string& gameMode, std::int32_t numUsers,
                                                std::optional<bool> pairs) {
    return TakeToRoom("room.play", GetNewRoomParams({.numUsers = numUsers, .pairs = pairs, .gameMode = gameMode}));
}

RoomRequests::Trip RoomRequests::RequestPlayNow(const GameMode& mode) {
    constexpr std::int32_t TwoPairs = 4;
    return RequestPlayNow(mode.Name, mode.ForcePairs ? TwoPairs : 0, mode.ForcePairs);
}

RoomRequests::Trip RoomRequests::RoomPlay(const engine::Table& campaign) {
    using namespace Kestrow::SDK::Extensions;
    if (!campaign.Contains("turnGame")) return Trip::Done(RoomTrip{});
    const engine::Table game = HashtableExtensions::GetHash(campaign, "turnGame");
    const auto flag = [&game](const char* key) {
        return game.Contains(key) ? std::optional(HashtableExtensions::Get(game, key, false)) : std::nullopt;
    };
    GameServerObject parameters = GetNewRoomParams(
        {.numUsers = game.Contains("numUsers") ? HashtableExtensions::Get(game, "numUsers", CampaignPlayers) : 0,
         .coins = game.Contains("coinsl") ? HashtableExtensions::Get(game, "coinsl", CampaignStake) : 0,
         .isPrivate = flag("private"),
         .pairs = flag("pairs"),
         .fast = flag("fast"),
         .rounds = flag("rounds").value_or(false),
         .gameMode = HashtableExtensions::Get(game, "gameMode", "")});
    if (game.Contains("extraParams"))
        parameters.Put("extraParams", ServerObjectHelpers::FromHash(HashtableExtensions::GetHash(game, "extraParams")));
    return TakeToRoom("room.play", parameters);
}

RoomRequests::Trip RoomRequests::CampaignLobbyPlayFallback() {
    const engine::Table game{
        {"numUsers", CampaignPlayers}, {"coinsl", CampaignStake}, {"extraParams", engine::Table{{"special", "vip"}}}};
    return RoomPlay({{"call", "room.play"}, {"turnGame", game}});
}

RoomRequests::Trip RoomRequests::RequestRoomJoin(const std::string& roomName, const std::string& password) {
    return TakeToRoom("room.join", NamedRoom(roomName, password));
}

RoomRequests::Trip RoomRequests::RequestRoomJoinAsSpectator(const std::string& roomName, const std::string& password) {
    return TakeToRoom("room.guest", NamedRoom(roomName, password));
}

RoomRequests::Trip RoomRequests::RequestGuestRoom(const std::string& roomName, const std::string& password) {
    constexpr GameRequest<std::string, std::string> room{"room.guest", {"roomName", IfAny("password")}};
    return TakeToRoom(room.command, room.Params(roomName, password));
}

RoomRequests::Trip RoomRequests::RequestRepeat() {
    const Trip trip = TakeToRoom("room.repeat");
    if (const GameClient* const client = GameClient::Get()) client->OnRequestRepeat.InvokeSafe();
    return trip;
}

bool RoomRequests::RequestInvite(const std::vector<std::string>& invitees, const std::string& gameMode) {
    namespace Wallet = TandrelRudivirod::Presentation::Helpers::CurrencyHelper;
    const GameClient* const client = GameClient::Get();
    if (client && !Wallet::CheckForCoins(client->MinCoinsGame(), true)) return false;
    return SendGameRequest("room.invite", GetNewRoomParams({.invitees = invitees, .gameMode = gameMode}));
}

bool RoomRequests::RequestInviteToTable(const std::vector<std::string>& invitees) {
    return SendGameRequest("room.invite", GetNewRoomParams({.invitees = invitees}));
}

RoomRequests::Trip RoomRequests::RequestInviteResponse(const std::string& inviter, bool accept) {
    const GameServerObject parameters{{"inviter", inviter}, {"response", accept}};
    if (accept) return TakeToRoom("room.inviteresponse", parameters);
    SendGameRequest("room.inviteresponse", parameters);
    return Trip::Done(RoomTrip{.end = RoomTrip::End::InLobby});
}

}  // namespace KestrowLib
