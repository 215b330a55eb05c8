#include "client/features/older_table/table_scene.h"

#include <algorithm>

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/match/model/model/game_status.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr int SecondsBetweenRounds = 10;
constexpr float SecondsBetweenClaims = 2;

}  // namespace

void TableScene::Describe(engine::ClassBuilder<TableScene>& type) { type.Base<GameScene>(); }

void TableScene::OnAwake() {
    GameScene::OnAwake();
    INoticePlace::SetCurrent(this);
    tableTop_ = Node::GetChildSceneObject("TableTop");
    topMenu_ = Node::GetChildWidget<NewTopMenu>("TopMenu");
    timer_ = Node::GetChildWidget<TimerMecha>("TimerMecha");
    localPlayerBox_ = Node::GetChildWidget<WidgetBigPlayerBox>("LocalPlayerBox");
    if (localPlayerBox_) localPlayerBox_->Init(this);
    OnPlayerUserVariables.AddListener<&TableScene::OnSeatTold>(this);
    FollowPlayer(Patience::UntilShown);
}

/// A popup covers the middle of the table, too. On a screen that lies it leaves the corner beside it free, else the one
/// above it.
std::optional<engine::Rect> TableScene::Room() const {
    constexpr engine::Vec2 Notice{486, 128};
    const engine::Rect screen = ScreenUtils::GetScreenRect();
    if (Kestrow::SDK::Views::IsSceneCovered()) {
        constexpr float HalfOfPopup = 0.36f;  // in parts of the height
        const float beside = screen.width / 2 - HalfOfPopup * screen.height;
        if (screen.width <= screen.height || beside <= 0) return {};
        return engine::Rect::FromMinMax(screen.Max() - Notice * (beside / Notice.x), screen.Max());
    }
    if (!tableTop_) return {};
    return engine::Rect::FromCenter(tableTop_->Transform().Position().Xy() + engine::Vec2(0, Notice.y), Notice);
}

/// The player joined the room before this scene was there.
void TableScene::OnStart() {
    if (const auto room = IGameServerClient::Current().GetLastJoinedRoom(); room && room->isGame)
        InitGame(MaxPlayersInRoom());
    GameScene::OnStart();
    TellReady();
}

/// Another one, when the player plays again.
void TableScene::OnRoomJoin() {
    GameScene::OnRoomJoin();
    TellReady();
}

void TableScene::TellReady() {
    IGameServerClient::Current().SendRoomRequest("game.clientReady",
                                                 {{"id", IGameClient::Current().GetPlayerKestrowId()}});
    StartWhenReady();
    if (gameStarted_) TakeUpTurn();
}

void TableScene::TakeUpTurn() {
    auto& server = IGameServerClient::Current();
    currentTurn_ = std::uint8_t(Read::GetInt(server.GetRoomVariables("status"), "playerTurnZone", 0));
    const auto timer =
        TandrelRudivirod::Domain::Models::TurnTimer::CreateOrEmpty(server.GetRoomVariables("lastTurnTimer"));
    const std::int64_t left = timer.TimeLeft(TimeUtils::CurrentAdjustedServerTimeMillis());
    BeginTurn(float((left + 999) / 1000));  // all that count it down show whole seconds
}

void TableScene::RegisterServerCommands() {
    GameScene::RegisterServerCommands();
    SubscribeToServerExtension("winners", ServerExtensionHandler::Of<&TableScene::OnWinners>(this));
}

// The match

void TableScene::OnRoomChangedVariable(const engine::GameServerValue& variable, const std::string& name) {
    GameScene::OnRoomChangedVariable(variable, name);
    const auto* const object = variable.If<engine::GameServerObject>();
    if (name == "$GS") StartWhenReady();
    if (name == "r" && topMenu_) topMenu_->UpdateBag(RoomInfo::Current().BagCoins);
    if (name == "status" && object) currentTurn_ = std::uint8_t(Read::GetInt(*object, "playerTurnZone", 0));
    if (name == "lastTurnTimer" && object) OnTurnTimer(*object);
    if (name == "roundResults") OnRoundResults();
}

void TableScene::StartWhenReady() {
    if (!gameStarted_ && !gameEnded_ && !IsNewGame()) StartGame();
}

void TableScene::StartGame() {
    GameScene::StartGame();
    const RoomInfo room = RoomInfo::Current();
    if (!topMenu_) return;
    topMenu_->Init({.numPlayersGame = MaxPlayers(),
                    .descendentRanking = HasInvertedRankingSort,
                    .communityBoard = true,
                    .fast = room.Fast,
                    .pairs = room.Pairs,
                    .bagCoins = room.BagCoins});
    ShowPoints();
}

void TableScene::ShowPoints() {
    if (topMenu_) topMenu_->UpdatePoints(RoomInfo::Current().Pairs ? PairPoints() : FinalPoints);
}

void TableScene::OnSeatTold(const UserVariables& player, int seat) {
    if (topMenu_) topMenu_->UpdatePlayerBoxes(player, seat);
    if (localPlayerBox_ && seat == PlayerPosition()) localPlayerBox_->UpdateUserVariables(player, false, 0);
}

void TableScene::OnPlayerChanged(const UserVariables& player, bool) {
    if (localPlayerBox_) localPlayerBox_->ShowBalance(player);
}

/// Also comes when the player on turn has done a part of it.
void TableScene::OnTurnTimer(const engine::GameServerObject& timer) {
    if (!gameStarted_ || gameEnded_) return;
    const bool isTold = timer.ContainsKey("timerDuration");
    BeginTurn(isTold ? float(TandrelRudivirod::Domain::Models::TurnTimer::CreateOrEmpty(timer).TimerDuration) / 1000
                     : roomTimeTurn_);
}

void TableScene::BeginTurn(float seconds) {
    roomTimeTurn_ = seconds;
    PerformTurn();
    RestartCounter();
    if (topMenu_) topMenu_->ShowTurnFeedback(currentTurn_);
}

void TableScene::StartCounter() {
    GameScene::StartCounter();
    if (localPlayerBox_ && IsLocalPlayerTurn()) localPlayerBox_->StartCountdown(true);
    if (timer_) timer_->StartCountdown(float((TurnTimeProgressLeft() + 999) / 1000), ToTablePosition(currentTurn_));
}

void TableScene::StopAllPlayerCounters(bool isInitial) {
    GameScene::StopAllPlayerCounters(isInitial);
    if (localPlayerBox_) localPlayerBox_->StopCountdown(isInitial);
}

// Points

PopupEndRound::Rounds TableScene::RoundResults() const {
    PopupEndRound::Rounds rounds;
    const auto room = IGameServerClient::Current().GetLastJoinedRoom();
    const auto* const ended = room ? room->variables.Find<engine::GameServerArray>("roundResults") : nullptr;
    for (std::size_t i = 0; ended && i < ended->Size(); ++i) {
        rounds.push_back(Read::GetIntArray(*ended, i, {}));
        const auto* const points = ended->Find<engine::GameServerArray>(i);
        for (std::size_t seat = 0; points && seat < points->Size(); ++seat)
            rounds.back().push_back(Read::GetInt(*points, seat, 0));
    }
    return rounds;
}

std::vector<std::int32_t> TableScene::SetRoundPoints() {
    std::vector<std::int32_t> sums(std::size_t(std::max(MaxPlayers(), 0)));
    for (const auto& round : RoundResults())
        for (std::size_t seat = 0; seat < sums.size(); ++seat) sums[seat] += PointsAt(round, seat);
    return sums;
}

EndOfTable TableScene::Standings() const {
    const RoomInfo room = RoomInfo::Current();
    EndOfTable standings{.finalPoints = FinalPoints,
                         .bet = room.BetCoins,
                         .bag = room.BagCoins,
                         .pairs = room.Pairs,
                         .inverseSort = !HasInvertedRankingSort,
                         .hasPoints = FeaturesGameRanking};
    for (const auto& box : PlayerBoxes()) standings.playerBoxes.emplace_back(dynamic_cast<WidgetPlayerBox*>(box.Get()));
    return standings;
}

void TableScene::OnRoundResults() {
    FinalPoints = SetRoundPoints();
    ShowPoints();
    const auto rounds = RoundResults();
    const int played = int(rounds.size());
    if (!gameStarted_ || gameEnded_ || played == 0 || played >= RoomInfo::Current().Rounds) return;
    const auto show = [standings = Standings(), rounds, played](PopupEndRound& popup) {
        popup.InitEndRound(standings, played, rounds, SecondsBetweenRounds);
    };
    OpenPopupUnique<PopupEndRound>(PopupLoaded<PopupEndRound>::Free(show));
}

// The end

void TableScene::OnReceivedPlayerStatus(const ServerCommand& command) {
    GameScene::OnReceivedPlayerStatus(command);
    const auto seats = TandrelRudivirod::Domain::Models::PlayerStatus::CreateOrEmpty(command.Params());
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const bool canWin = std::ranges::any_of(
        seats.Players, [player](const auto& seat) { return seat.KestrowId == player && seat.CanAcceptWin; });
    if (canWin && !std::exchange(acceptsWin_, true)) AcceptWin();
}

/// A server that has just gone on with the match refuses, and is asked again.
engine::Task<> TableScene::AcceptWin() {
    while (!gameEnded_) {
        const auto room = IGameServerClient::Current().GetLastJoinedRoom();
        const int step = room ? Read::GetInt(room->variables, "step", 0) : 0;
        const auto answer = co_await GameRequests::RequestAcceptWin.Ask(true, step);
        if (answer.Success() && !answer.Result->Params().ContainsKey("error")) break;
        co_await engine::Delay(SecondsBetweenClaims);
    }
    acceptsWin_ = false;
}

void TableScene::OnWinners(const engine::GameServerObject& params) {
    if (std::exchange(gameEnded_, true)) return;
    ForgetBetRaise();
    StopAllPlayerCounters(false);
    if (timer_) timer_->StopCountdown();
    if (topMenu_) topMenu_->ShowTurnFeedback(-1);
    const auto results = MatchResult::CreateFromArray(ServerObject(params).GetCollection("matchResult"));
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    const auto own = std::find_if(results.begin(), results.end(),
                                  [player](const MatchResult& result) { return result.IdUser == player; });
    EndOfTable end = Standings();
    end.imWinner = own != results.end() && own->IsWinner;
    end.points = own == results.end() ? 0 : own->Points;
    ClosePopup<PopupEndRound>();
    StopQueuingPopups();                  // a step of the guide that keeps them back may wait for the match to go on
    Kestrow::SDK::Views::CloseScreens();  // the next match may begin below them
    if (RoomInfo::Current().IsRoundsGame()) {
        const auto show = [end, rounds = RoundResults()](PopupEndRound& popup) { popup.InitEndGame(end, rounds); };
        OpenPopup<PopupEndRound>(PopupLoaded<PopupEndRound>::Free(show), {}, {}, "PopupEndOfRounds");
    } else if (end.hasPoints && std::any_of(FinalPoints.begin(), FinalPoints.end(), [](int sum) { return sum != 0; })) {
        OpenPopup<PopupEndGame>(PopupLoaded<PopupEndGame>::Free([end](PopupEndGame& popup) { popup.Init(end); }));
    } else {
        const auto show = [results](PopupBasicEndGame& popup) { popup.Init(results); };
        OpenPopup<PopupBasicEndGame>(PopupLoaded<PopupBasicEndGame>::Free(show));
    }
}

}  // namespace KestrowLib
