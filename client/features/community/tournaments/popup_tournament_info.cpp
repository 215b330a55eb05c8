#include "client/features/community/tournaments/popup_tournament_info.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/views/generic_popup.h"

namespace KestrowLib::Tournaments {
namespace {

std::string Ordinal(std::int32_t number) {
    return ILocales::Current().Get("Generic.Ordinal." + std::to_string(number));
}

const TournamentPlayer* FindPlayer(const std::vector<TournamentGame>& games, std::size_t place) {
    if (place / 2 >= games.size() || place % 2 >= games[place / 2].Players.size()) return nullptr;
    return &games[place / 2].Players[place % 2];
}

/// A clock for the last day; before that a rough number is enough.
std::string TimeText(std::int64_t seconds) {
    using enum TimeUtils::DisplayType;
    return TimeUtils::ParseTime(seconds, seconds < 86'400 ? HoursMinutesSecondsSpecial : OneDataLocalized);
}

bool IsDecided(const TournamentGame& game) { return std::ranges::any_of(game.Players, &TournamentPlayer::Winner); }

}  // namespace

void PopupTournamentInfo::Describe(engine::ClassBuilder<PopupTournamentInfo>& type) {
    using Self = PopupTournamentInfo;
    type.Base<BaseUIView>()
        .Field("buttonClose", &Self::buttonClose_)
        .Field("buttonRegister", &Self::buttonRegister_)
        .Field("buttonPlay", &Self::buttonPlay_)
        .Field("buttonTournamentBases", &Self::buttonTournamentBases_)
        .Field("buttonTournamentWinners", &Self::buttonTournamentWinners_)
        .Field("labelTitle", &Self::labelTitle_)
        .Field("labelAvailablePlayers", &Self::labelAvailablePlayers_)
        .Field("labelStatus", &Self::labelStatus_)
        .Field("labelPlayNumRound", &Self::labelPlayNumRound_)
        .Field("labelPrice", &Self::labelPrice_)
        .Field("labelTimeRemaining", &Self::labelTimeRemaining_)
        .Field("spritePrice", &Self::spritePrice_)
        .Field("coins", &Self::coins_)
        .Field("credits", &Self::credits_)
        .Field("prizes", &Self::prizes_)
        .Field("tree", &Self::tree_)
        .Field("duel", &Self::duel_)
        .Field("places", &Self::places_)
        .Field("player1", &Self::player1_)
        .Field("player2", &Self::player2_);
}

engine::Task<> PopupTournamentInfo::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    TournamentManager& manager = TournamentManager::Get();
    buttonClose_->OnClick.AddListener({*this, [this] { Quit(); }});
    buttonRegister_->OnClick.AddListener<&TournamentManager::JoinTournament>(&manager);
    buttonPlay_->OnClick.AddListener<&TournamentManager::PlayTournamentRound>(&manager);
    buttonTournamentBases_->OnClick.AddListener<&PopupTournamentInfo::ShowTournamentBases>(this);
    buttonTournamentWinners_->OnClick.AddListener(
        {*this, [] { IPopups::Current().Open({.popup = "PopupTournamentWinners", .unique = true}); }});
    manager.OnChanged.AddListener<&PopupTournamentInfo::Init>(this);
    Init();
    manager.RequestTournamentData();
    return BaseUIView::Initialize(parameters);
}

void PopupTournamentInfo::Init() {
    const TournamentManager& manager = TournamentManager::Get();
    const Tournament nothing, &tournament = manager.ActiveTournament() ? *manager.ActiveTournament() : nothing;
    if (manager.HasNext())
        labelTitle_->SetPlainText(TextOf(tournament.Title));
    else
        labelTitle_->SetLabelText("PopupTournamentInfo.Tournaments");
    spritePrice_->SetSprite(tournament.Config.InscriptionCurrency == CurrencyType::Credits ? credits_ : coins_);
    labelPrice_->SetText(manager.OwnStanding().free ? ILocales::Current().Get("Generic.Free")
                                                    : Extensions::MiscExt::ToStringLocale(tournament.InscriptionCost));
    buttonTournamentBases_->Object().SetActive(manager.HasNext());
    buttonTournamentWinners_->Object().SetActive(!tournament.Rounds.empty());
    prizes_->UpdateTournamentPrizes(tournament);
    ShowButtonInfo(tournament);
    ShowTree(tournament);
    ShowDuel();
    shownSeconds_ = -2;
}

/// One thing to do, or why there is none.
void PopupTournamentInfo::ShowButtonInfo(const Tournament& tournament) {
    const TournamentManager& manager = TournamentManager::Get();
    const auto& standing = manager.OwnStanding();
    const std::int32_t next = manager.NextRound();
    const bool isOpen = manager.HasNext() && !standing.joined && next < 1;
    const bool canJoin = isOpen && tournament.CountPlayers < tournament.MaxPlayers;
    const bool canPlay = manager.CanPlay();
    hasTime_ = canJoin || (standing.joined && (standing.playing || standing.winner));
    buttonRegister_->Object().SetActive(canJoin);
    buttonPlay_->Object().SetActive(canPlay);
    if (canPlay) labelPlayNumRound_->SetLabelText("PopupTournamentInfo.Round", {Ordinal(next + 1)});
    labelAvailablePlayers_->Object().SetActive(canJoin);
    if (canJoin)
        labelAvailablePlayers_->SetLabelText("PopupTournamentInfo.AvailablePlayers",
                                             {tournament.MaxPlayers - tournament.CountPlayers, tournament.MaxPlayers});
    if (!manager.HasNext())
        labelStatus_->SetLabelText("PopupTournamentInfo.NoTournamentActive");
    else if (!standing.joined)
        labelStatus_->SetLabelText(canJoin  ? "PopupTournamentInfo.Join"
                                   : isOpen ? "PopupTournamentInfo.Full"
                                            : "PopupTournamentInfo.Closed");
    else if (!standing.playing && !standing.winner)
        labelStatus_->SetLabelText("PopupTournamentInfo.Lose");
    else if (canPlay)
        labelStatus_->SetLabelText("PopupTournamentInfo.YourTurn");
    else if (standing.winner && next + 1 >= std::int32_t(tournament.Rounds.size()))
        labelStatus_->SetLabelText("PopupTournamentResult.TitleWinTournament",
                                   {GameClient::Get()->GetPlayerNickName()});
    else if (next < 1 && !standing.winner)
        labelStatus_->SetLabelText("PopupTournamentInfo.ToStart");
    else
        labelStatus_->SetLabelText("PopupTournamentInfo.ToNextRound", {Ordinal(standing.winner ? next + 2 : next + 1)});
}

/// The way to the cup is drawn for eight.
void PopupTournamentInfo::ShowTree(const Tournament& tournament) {
    std::size_t places = 0;
    for (std::size_t i = 0; i < tournament.Rounds.size(); ++i) places += std::size_t(2) << i;
    tree_->SetActive(places == places_.size());
    if (!tree_->IsActive()) return;
    std::size_t place = 0, size = (places + 2) / 2;
    for (const TournamentRound& round : tournament.Rounds) {
        const auto& games = TournamentManager::Get().GamesOf(round.Id);
        for (std::size_t i = 0; i < size; ++i) {
            const TournamentPlayer* const player = FindPlayer(games, i);
            places_[place++]->Init(player, player && !player->Winner && IsDecided(games[i / 2]));
        }
        size /= 2;
    }
}

/// Whom the player meets in this round. Once that match is won, the next opponent isn't known yet.
void PopupTournamentInfo::ShowDuel() {
    const TournamentManager& manager = TournamentManager::Get();
    const TournamentRound* const round = manager.HasNext() ? manager.CurrentRound() : nullptr;
    const std::int64_t me = IGameClient::Current().GetPlayerKestrowId();
    const TournamentGame* own = nullptr;
    if (round)
        for (const TournamentGame& game : manager.GamesOf(round->Id))
            if (std::ranges::find(game.Players, me, &TournamentPlayer::IdUser) != game.Players.end()) own = &game;
    const auto& standing = manager.OwnStanding();
    const bool isShown = own && own->Players.size() == 2 && standing.playing && !standing.winner;
    duel_->SetActive(isShown);
    prizes_->Object().SetActive(!isShown);
    if (!isShown) return;
    const bool isFirst = own->Players[0].IdUser == me;
    player1_->Init(&own->Players[isFirst ? 0 : 1]);
    player2_->Init(&own->Players[isFirst ? 1 : 0]);
}

void PopupTournamentInfo::Frame() {
    buttonRegister_->ToggleInteractable(!TournamentManager::Get().IsJoining());
    const std::int64_t seconds = hasTime_ ? TournamentManager::Get().SecondsLeft() : -1;
    if (std::exchange(shownSeconds_, seconds) == seconds) return;
    labelTimeRemaining_->SetText(seconds < 0 ? "" : TimeText(seconds));
}

void PopupTournamentInfo::ShowTournamentBases() {
    using Kestrow::SDK::Views::GenericPopup;
    const Tournament* const tournament = TournamentManager::Get().ActiveTournament();
    if (!tournament) return;
    GenericPopup::GenericPopupParams dialog;
    dialog.Title = "PopupTournamentInfo.Info";
    dialog.Message = tournament->Description;
    const auto request = viewService_->CreateViewRequest<GenericPopup>();
    request->AddViewParameter(GenericPopup::PARAMS_KEY, dialog);
    viewService_->OpenView(request);
}

}  // namespace KestrowLib::Tournaments
