#include "client/features/community/panel/match_details.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/community/friends/friend_presence.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Friends {
namespace {

std::string TitleOf(const Model::Match::Game& match) {
    if (match.HasNamedTable()) return match.RoomName;
    return match.VideoGame == IGameClient::Current().IdVideoGame() ? "" : NameOfGame(match.VideoGame);
}

}  // namespace

void MatchDetails::Describe(engine::ClassBuilder<MatchDetails>& type) {
    type.Base<Actor>()
        .Field("popOver", &MatchDetails::popOver_)
        .Field("lines", &MatchDetails::lines_)
        .Field("labelConfigTitle", &MatchDetails::labelConfigTitle_)
        .Field("labelPairs", &MatchDetails::labelPairs_)
        .Field("labelTurbo", &MatchDetails::labelTurbo_)
        .Field("labelNumPlayers", &MatchDetails::labelNumPlayers_)
        .Field("labelBetAmount", &MatchDetails::labelBetAmount_)
        .Field("labelRounds", &MatchDetails::labelRounds_)
        .Field("labelGameId", &MatchDetails::labelGameId_);
}

void MatchDetails::Open(const Model::Match::Game& match, engine::SceneObject& row, engine::SceneObject& button) {
    if (popOver_->IsOpen()) return popOver_->Close();
    popOver_->Object().SetActive(true);
    const auto* const own = match.LocalPlayer();
    const std::string title = TitleOf(match);
    labelConfigTitle_->Object().SetActive(!title.empty());
    labelConfigTitle_->SetText(title);
    labelPairs_->SetActive(match.Pairs);
    labelTurbo_->SetActive(match.Fast);
    labelNumPlayers_->SetLabelText("Friends.Match.NumPlayers", {std::int64_t(match.UserGameCoinsList.size())});
    labelBetAmount_->Object().SetActive(own != nullptr);
    if (own)
        labelBetAmount_->SetLabelText("Friends.Match.BetAmount", {Extensions::MiscExt::ToStringLocale(own->Coins)});
    labelRounds_->Object().SetActive(match.Rounds > 1);
    labelRounds_->SetLabelText("Friends.Match.Rounds", {match.Rounds});
    labelGameId_->SetLabelText("Friends.Match.GameId", {match.Id});
    lines_->Rebuild();
    popOver_->ShowContent(dynamic_cast<engine::RectTransform&>(lines_->Transform()));
    popOver_->Open(row, button);
}

}  // namespace KestrowLib::UI::Friends
