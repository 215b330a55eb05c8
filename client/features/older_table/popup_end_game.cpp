/*
 * Fills the popups that close a match or a round with the outcome texts, the prize and a row for
 * each player or pair. SetPlayers collects the active seats, orders them, picks the container that
 * fits and has a row template copied into its places. AddPlayer and Row read finalPoints_,
 * hasPoints_ and endGame_, so these must be set before it runs. players_ is only appended to, so
 * each filling needs a fresh popup. The round popup adds points per round and a countdown that
 * closes it.
 */
#include "client/features/older_table/popup_end_game.h"

#include <algorithm>
#include <cstdio>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/app/application.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;
using Extensions::MiscExt::ToStringLocale;

namespace {

constexpr std::size_t MostRows = 4;
// A child label and the tail of its text key: after a win "LabelTitle" shows the text of
// "PopupEndGame.Win.TitleLabel".
constexpr std::pair<const char*, const char*> TextsOfOutcome[] = {
    {"LabelContinue", "ContinueLabel"}, {"LabelShare", "ShareLabel"}, {"LabelTitle", "TitleLabel"}};

std::string PlaceOfRow(const char* group, std::size_t index) {
    return std::string(group) + "/VirtualPlayerPosition" + std::to_string(index + 1);
}

}  // namespace

void PopupEndGame::Describe(engine::ClassBuilder<PopupEndGame>& type) {
    type.Base<PopupEndGameBase>()
        .Field("widgetEndGamePlayer", &PopupEndGame::widgetEndGamePlayer_)
        .Field("widgetEndGameDoublePlayer", &PopupEndGame::widgetEndGameDoublePlayer_);
}

void PopupEndGame::OnAwake() {
    PopupEndGameBase::OnAwake();
    DismissManualAbsent();
    if (Button* const close = GetChildButton("ButtonClose"))
        close->OnTouched += Button::Callback::Of<&PopupEndGame::ExitGame>(this);
    buttonContinue_ = GetChildButton("ButtonContinue");
    if (buttonContinue_) buttonContinue_->OnTouched += Button::Callback::Of<&PopupEndGame::RepeatGame>(this);
    labelTitle_ = GetChildLabel("LabelTitle");
}

void PopupEndGame::Init(const EndOfTable& end) {
    finalPoints_ = end.finalPoints;
    hasPoints_ = end.hasPoints;
    endGame_ = true;
    const std::string outcome = end.imWinner ? "PopupEndGame.Win." : "PopupEndGame.Lose.";
    for (const auto& [name, key] : TextsOfOutcome)
        if (auto* const label = GetChildLabel(name)) label->SetText(ILocales::Current().Get(outcome + key));
    ShowPrize(end);
    SetPlayers(end);
    InitCommon(end.imWinner);
    if (IsCreditsPaidGame()) HideButtonContinue();
}

void PopupEndGame::ShowPrize(const EndOfTable& end) {
    // A pair splits the bag, rounded down: of 1001 the winner sees +500. A loser sees the bet with
    // a minus.
    const std::int64_t won = end.pairs ? end.bag / 2 : end.bag;
    const std::int64_t points = GetPoints(end.imWinner, end.points, end.bet, GetNumPlayers(end.playerBoxes));
    if (auto* const label = GetChildLabel("LabelCoins"))
        label->SetText(end.imWinner ? "+" + ToStringLocale(won) : "-" + ToStringLocale(end.bet));
    if (auto* const label = GetChildLabel("LabelPoints")) label->SetText("+" + ToStringLocale(points));
}

// The rows

void PopupEndGame::SetPlayers(const EndOfTable& end) {
    // Counts active seats only, as finalPoints has no entry for the others: with seats 0, 2 and 3
    // active, they get positions 0, 1 and 2.
    std::size_t pos = 0;
    for (const auto& box : end.playerBoxes) {
        if (!box || !box->IsActive()) continue;
        const UserVariables& player = box->UserVars();
        AddPlayer(player.KestrowId(), IGameClient::Current().GetNickname(player.PlayerId), pos++);
    }
    // Stable, so players who compare equal stay in seat order. Pairs are left as they sit;
    // GetOrderedPairPlayerList gets them in that order, with inverseSort.
    if (!end.pairs)
        std::stable_sort(players_.begin(), players_.end(), [&](const PlayerPoints& a, const PlayerPoints& b) {
            return (end.inverseSort ? a.ReverseCompareTo(&b) : a.CompareTo(&b)) < 0;
        });
    // One of the three containers ends up active. InitAsNonPairGame must split at the same limit,
    // more than two players, or its rows would land in a hidden container.
    SetActive(GetChildSceneObject("PairsPlayersPositions"), end.pairs);
    SetActive(GetChildSceneObject("2PlayersPositions"), !end.pairs && players_.size() <= 2);
    SetActive(GetChildSceneObject("4PlayersPositions"), !end.pairs && players_.size() > 2);
    end.pairs ? InitAsPairGame(end.inverseSort) : InitAsNonPairGame();
}

void PopupEndGame::AddPlayer(std::int64_t kestrowId, const std::string& nickname, std::size_t pos) {
    // Positions past the end take the last entry: with two entries, position 3 reads index 1. The
    // test for an empty list keeps size() - 1 from wrapping round.
    const std::size_t last = finalPoints_.empty() ? 0 : finalPoints_.size() - 1;
    players_.push_back(
        {kestrowId, nickname, GetPlayerPointsPerRound(pos), PointsAt(finalPoints_, std::min(pos, last))});
}

void PopupEndGame::InitAsNonPairGame() {
    const char* const group = players_.size() > 2 ? "4PlayersPositions" : "2PlayersPositions";
    // Players beyond the fourth get no row. The number of rounds is the length of RoundPoints,
    // which is 0 in a plain PopupEndGame.
    for (std::size_t i = 0; i < std::min(players_.size(), MostRows); ++i)
        CreatePlayer(GetChildSceneObject(PlaceOfRow(group, i)), players_[i], int(players_[i].RoundPoints.size()),
                     int(i) + 1);
}

void PopupEndGame::InitAsPairGame(bool inverseSort) {
    const auto pairs = GetOrderedPairPlayerList(players_, inverseSort);
    for (std::size_t i = 0; i < pairs.size(); ++i)
        CreateDoublePlayer(GetChildSceneObject(PlaceOfRow("PairsPlayersPositions", i)), pairs[i],
                           int(pairs[i].first.RoundPoints.size()), int(i) + 1);
}

void PopupEndGame::CreatePlayer(engine::SceneObject* parent, const PlayerPoints& player, int numRound, int position) {
    if (!widgetEndGamePlayer_) return;
    auto* const row = AddRow(*this, *widgetEndGamePlayer_, parent).Get<WidgetEndGamePlayer>();
    if (row) row->Init(player, Row(numRound, position), false);
}

void PopupEndGame::CreateDoublePlayer(engine::SceneObject* parent, const PlayerPair& pair, int numRound, int position) {
    if (!widgetEndGameDoublePlayer_) return;
    auto* const row = AddRow(*this, *widgetEndGameDoublePlayer_, parent).Get<WidgetEndGameDoublePlayer>();
    if (row) row->Init(pair, Row(numRound, position));
}

/// The other button moves towards its place.
void PopupEndGame::HideButtonContinue() {
    if (!buttonContinue_) return;
    buttonContinue_->Object().SetActive(false);
    Button* const close = GetChildButton("ButtonClose");
    if (!close) return;
    // With bounds 200 wide and a scale of 0.5, the close button lands 100 below the continue
    // button's x. The positions are local, so both buttons need the same parent.
    const float width = Extensions::MiscExt::GetLocalBounds(close).size.x * close->Transform().LocalScale().x;
    close->Transform().SetLocalPosition(buttonContinue_->Transform().LocalPosition() - engine::Vec3(width, 0, 0));
}

// The end of a round

void PopupEndRound::Describe(engine::ClassBuilder<PopupEndRound>& type) { type.Base<PopupEndGame>(); }

void PopupEndRound::OnAwake() {
    PopupEndGame::OnAwake();
    buttonClose_ = GetChildButton("ButtonClose");
    if (buttonClose_) buttonClose_->OnTouched += {*this, [this](Button&) { Close(); }};
    labelSubTitle_ = GetChildLabel("LabelSubtitle");
}

void PopupEndRound::InitEndRound(const EndOfTable& standings, int numRound, const Rounds& finalPointsPerRound,
                                 int inBetweenRoundsTime) {
    // Init is bypassed, since it would mark the end of the match and show outcome and prize. The
    // fields that it sets are therefore set here, before SetPlayers.
    finalPoints_ = standings.finalPoints;
    finalPointsPerRound_ = finalPointsPerRound;
    endGame_ = false;
    hasPoints_ = standings.hasPoints;
    remainingTime_ = float(inBetweenRoundsTime);
    if (LabelTitle()) LabelTitle()->SetText(ILocales::Current().Get("PopupEndRound.NumTitle", {numRound}));
    ShowSubtitle(std::to_string(inBetweenRoundsTime));
    for (const char* const name : {"ButtonContinue", "ButtonShare", "ButtonClose", "Prize"})
        SetActive(GetChildSceneObject(name), false);
    SetPlayers(standings);
    ShowRoundMarkers(numRound);
}

void PopupEndRound::InitEndGame(const EndOfTable& end, const Rounds& finalPointsPerRound) {
    SetActive(labelSubTitle_, false);
    // Must precede Init, which reaches GetPlayerPointsPerRound through SetPlayers and AddPlayer.
    // The negative time below keeps OnUpdate from closing the popup.
    finalPointsPerRound_ = finalPointsPerRound;
    remainingTime_ = -1;
    Init(end);
    ShowRoundMarkers(int(finalPointsPerRound.size()));
}

void PopupEndRound::ShowRoundMarkers(int numRound) {
    for (int index = 1; index <= 3; ++index)
        if (auto* const round = GetChildWidget<EndRoundRoundWidget>("WidgetRound" + std::to_string(index)))
            round->Init(numRound, index);
}

// Picks one player's column out of the rounds: {{5, 3}, {2, 7}} gives {3, 7} for position 1.
std::vector<std::int32_t> PopupEndRound::GetPlayerPointsPerRound(std::size_t posPlayer) const {
    std::vector<std::int32_t> points;
    for (const auto& round : finalPointsPerRound_) points.push_back(PointsAt(round, posPlayer));
    return points;
}

void PopupEndRound::OnUpdate() {
    PopupEndGame::OnUpdate();
    // A missing or hidden subtitle stops the countdown itself, not just its display. Once the time
    // has run out this also keeps Close from being called again.
    if (remainingTime_ <= 0 || !labelSubTitle_ || !labelSubTitle_->Object().IsActive()) return;
    remainingTime_ -= engine::Application::Current().Clock().Delta();
    // Fractions are cut off, so 74.9 seconds show as 01:14. A long frame can overshoot zero, hence
    // the lower bound.
    const int seconds = std::max(int(remainingTime_), 0);
    char time[24];
    std::snprintf(time, sizeof time, " %02d:%02d", seconds / 60, seconds % 60);
    ShowSubtitle(time);
    if (remainingTime_ <= 0) Close();
}

void PopupEndRound::ShowSubtitle(const std::string& time) {
    if (labelSubTitle_) labelSubTitle_->SetText(ILocales::Current().Get("PopupEndRound.NumSubTitle", {time}));
}

}  // namespace KestrowLib
