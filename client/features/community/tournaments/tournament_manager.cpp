#include "client/features/community/tournaments/tournament_manager.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_server_events.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/community/tournaments/tournament_widgets.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/app/application.h"

namespace KestrowLib::Tournaments {
namespace {

/// Seconds: without an answer, and at most between two questions about a round that is late, or about the next cup.
constexpr float NoAnswer = 10, LastPause = 60;
/// The server's clock isn't known more exactly.
constexpr float ClockError = 0.5f;

constexpr const char* Pages[] = {"PopupTournamentInfo", "PopupTournamentWinners"};

}  // namespace

TournamentManager& TournamentManager::Get() { return engine::Application::Current().Get<TournamentManager>(); }

void TournamentManager::Start() {
    ICup::SetCurrent(this);
    using Handler = ServerExtensionHandler;
    const std::pair<const char*, Handler> handlers[] = {
        {"tournament.next", Handler::Of<&TournamentManager::OnTournamentNext>(this)},
        {"tournament.info", Handler::Of<&TournamentManager::OnTournamentInfo>(this)},
        {"tournament.join", Handler::Of<&TournamentManager::OnTournamentJoin>(this)},
        {"tournament.loseRound", {*this, [this](const Params&) { OnResult(Result::LoseRound, -1); }}},
        {"tournament.winRound",
         {*this,
          [this](const Params& params) { OnResult(Result::WinRound, ServerObject(params).GetLong("nextRound", -1)); }}},
        {"tournament.winTournament", {*this, [this](const Params&) { OnResult(Result::WinTournament, -1); }}}};
    const auto events = IOC::ActiveContainer::Resolve<IServerEvents>();
    for (const auto& [name, handler] : handlers) events->SubscribeToServerExtension(*this, name, handler);
    ConnectionEvents::OnLoginComplete.AddListener<&TournamentManager::OnLogin>(this);
    ConnectionEvents::OnPlayerGone.AddListener({*this, [this] {
                                                    announced_ = -1;
                                                    ++questions_;  // the next login asks
                                                }});
}

/// It may be another player. Who only comes back has been told of the round.
void TournamentManager::OnLogin() {
    tournament_.reset();
    games_.clear();
    standing_ = {};
    hasNext_ = false;
    joinUntil_ = 0;
    RequestTournamentData();
}

// What there is

std::int32_t TournamentManager::NextRound() const {
    return tournament_ ? tournament_->NextRound(TimeUtils::CurrentAdjustedServerTimeMillis()) : -1;
}

const TournamentRound* TournamentManager::CurrentRound() const {
    const std::int32_t next = NextRound();
    const bool isThere = tournament_ && Extensions::MiscExt::InRange(tournament_->Rounds, next);
    return isThere ? &tournament_->Rounds[std::size_t(next)] : nullptr;
}

std::int64_t TournamentManager::SecondsLeft() const {
    const TournamentRound* const round = HasNext() ? CurrentRound() : nullptr;
    const std::int64_t left = round ? round->Target() - TimeUtils::CurrentAdjustedServerTimeMillis() : -1;
    return left < 0 ? -1 : left / 1'000;
}

bool TournamentManager::CanPlay() const {
    const TournamentRound* const round = HasNext() ? CurrentRound() : nullptr;
    return round && round->Active && standing_.joined && standing_.playing && !standing_.winner;
}

const std::vector<TournamentGame>& TournamentManager::GamesOf(std::int32_t round) const {
    static const std::vector<TournamentGame> None;
    const auto found = games_.find(round);
    return found == games_.end() ? None : found->second;
}

// What the server says

void TournamentManager::RequestTournamentData() {
    gamesKnownOf_ = 0;
    Ask();
}

void TournamentManager::Ask() {
    GameRequests::RequestTournamentNext();
    GameRequests::RequestTournamentInfo();
    AskIn(NoAnswer);
}

void TournamentManager::OnTournamentNext(const Params& params) {
    const ServerObject answer(params);
    hasNext_ = answer.ContainsKey("tournament");
    if (hasNext_) {
        tournament_ = Tournament::CreateOrEmpty(answer.GetObject("tournament"));
        standing_ = {answer.GetBool("joined", false), answer.GetBool("playing", false), answer.GetBool("winner", false),
                     answer.GetBool("free", false)};
        PlanQuestion();
    }
    Tell();
}

/// With the matches of one round it may come without the rest, which stays as it is.
void TournamentManager::OnTournamentInfo(const Params& params) {
    const ServerObject answer(params);
    const std::int32_t round = answer.GetInt("idRound", -1);
    if (answer.ContainsKey("tournament"))
        tournament_ = Tournament::CreateOrEmpty(answer.GetObject("tournament"));
    else if (round < 0)
        tournament_.reset();
    if (round >= 0) {
        answer.Read("games", games_[round]);
        return Show();  // asks nothing more: answers that contradict each other would never end
    }
    Tell();
    PlanQuestion();
}

void TournamentManager::OnTournamentJoin(const Params& params) {
    const ServerObject answer(params);
    joinUntil_ = 0;
    if (answer.ContainsKey("tournament")) tournament_ = Tournament::CreateOrEmpty(answer.GetObject("tournament"));
    standing_.joined = answer.GetBool("joined", false);
    standing_.playing = answer.GetBool("playing", false);
    Tell();
    PlanQuestion();
}

/// Others may still play the same round, or the next one is known already.
void TournamentManager::OnResult(Result result, std::int64_t nextRound) {
    const TournamentRound* const round = CurrentRound();
    standing_.playing = result != Result::LoseRound;
    standing_.winner = result == Result::WinTournament || (round && round->Start < nextRound);
    IPopups::Current().Open({.popup = "PopupTournamentResult",
                             .data = {{"result", std::int32_t(result)}, {"nextRound", nextRound}},
                             .moment = ScreenMoment::InLobby});
    if (result != Result::WinTournament) return RequestTournamentData();
    Tell();  // nothing more to ask for
}

void TournamentManager::Tell() {
    RequestGames();
    Show();
}

void TournamentManager::Show() {
    Doors::Current().SetBadge("cup", CanPlay() ? 1 : 0);
    AnnounceRound();
    OnChanged.InvokeSafe();
}

/// Whoever has paid may have gone on to another match meanwhile. On the cup's page it is seen.
void TournamentManager::AnnounceRound() {
    const std::int32_t round = CanPlay() ? CurrentRound()->Id : -1;
    if (std::exchange(announced_, round) == round || round < 0) return;
    if (std::ranges::any_of(Pages, [](const char* page) { return IPopups::Current().IsOpen(page); })) return;
    SayThatRoundBegan(ScreenMoment::InLobbyOrMatch);
}

/// Whoever hears it at another table can follow only after that match, and is told once more then.
void TournamentManager::SayThatRoundBegan(ScreenMoment moment) {
    const auto say = [this] {
        if (SayIfMatchWaits() && ICurrentScene::Current().IsGame()) SayThatRoundBegan(ScreenMoment::InLobby);
        return engine::Task<>::Done();
    };
    // The queue would wait for as long as the player waits for others at an own table.
    if (moment == ScreenMoment::InLobbyOrMatch && ICurrentScene::Current().IsGame()) return void(say());
    Kestrow::SDK::Views::ScreenQueue::Current().Add(*this, say, moment);
}

/// Once for each round that begins or ends, and for each look at the cup.
void TournamentManager::RequestGames() {
    const TournamentRound* const round = CurrentRound();
    const std::int64_t state = round ? 2 * std::int64_t(round->Id) + int(round->Active) : -1;
    if (!tournament_ || !IsFollowed() || std::exchange(gamesKnownOf_, state) == state) return;
    for (const TournamentRound& each : tournament_->Rounds) GameRequests::RequestTournamentInfo(each.Id);
}

void TournamentManager::PlanQuestion() {
    const std::int64_t left = SecondsLeft();
    if (left >= 0) patience_ = FirstPause;
    AskIn(left >= 0 ? float(left) + ClockError : patience_);  // less and less often: a late round may be very late
}

bool TournamentManager::IsFollowed() const {
    return (HasNext() && standing_.joined) ||
           std::ranges::any_of(Pages, [](const char* page) { return IPopups::Current().IsOpen(page); });
}

engine::Task<> TournamentManager::AskIn(float seconds) {
    const int own = ++questions_;
    co_await engine::Delay(seconds);
    if (own != questions_ || !(IsAwaited() || IsFollowed())) co_return;
    patience_ = std::min(2 * patience_, LastPause);
    Ask();
}

// What the player does

bool TournamentManager::IsJoining() const { return engine::RealSeconds() < joinUntil_; }

void TournamentManager::JoinTournament() {
    if (!tournament_ || IsJoining()) return;
    const CurrencyType currency = tournament_->Config.InscriptionCurrency;
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    const bool canPay = standing_.free || (player && player->HasEnoughCurrency(currency, tournament_->InscriptionCost));
    if (!canPay) return IStore::Current().OpenWithCurrency(currency);
    joinUntil_ = engine::RealSeconds() + NoAnswer;
    GameRequests::RequestTournamentJoin();
    AskIn(NoAnswer);
}

void TournamentManager::PlayTournamentRound() {
    if (GameClient* const client = GameClient::Get()) client->Rooms().RequestRoomPlayTournament();
}

// The match of a round

bool TournamentManager::IsPlaying() const {
    const GameClient* const client = GameClient::Get();
    return client && client->Rooms().IsAtTableBy("room.playTournament");
}

std::int64_t TournamentManager::Prize() const {
    std::int64_t coins = 0;
    if (tournament_)
        for (const Core::Benefit& prize : tournament_->Prizes)
            if (prize.IsCoins()) coins += prize.IntValue();
    return coins;
}

bool TournamentManager::SayIfMatchWaits() {
    if (!CanPlay() || IsPlaying()) return false;
    IToasts::Current().FireInfoToast(TextOf(tournament_->Title),
                                     ILocales::Current().Get("PopupTournamentInfo.YourTurn"));
    return true;
}

void TournamentManager::ShowInLobby() {
    IPopups::Current().Open({.popup = Pages[0], .unique = true, .moment = ScreenMoment::InLobby});
}

}  // namespace KestrowLib::Tournaments
