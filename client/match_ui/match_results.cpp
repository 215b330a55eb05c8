#include "client/match_ui/match_results.h"

#include "client/core/extensions/misc_ext.h"
#include "client/core/neighbours/i_shouter.h"
#include "client/match_ui/seat_look.h"
#include "engine/anim/particles.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

using Domain::Models::MatchResult;

void MatchResults::Describe(ClassBuilder<MatchResults>& type) {
    type.Base<Actor>()
        .Inject(&MatchResults::signals_)
        .Inject(&MatchResults::game_)
        .Inject(&MatchResults::sounds_)
        .Inject(&MatchResults::seats_)
        .Inject(&MatchResults::exit_)
        .Field("panel", &MatchResults::panel_)
        .Field("title", &MatchResults::title_)
        .Field("list", &MatchResults::list_)
        .Field("reward", &MatchResults::reward_)
        .Field("leave", &MatchResults::leave_)
        .Field("winner", &MatchResults::winner_)
        .Field("laurels", &MatchResults::laurels_)
        .Field("confetti", &MatchResults::confetti_);
}

void MatchResults::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&MatchResults::OnWinners>(this);
    signals_->Subscribe<&MatchResults::OnFinished>(this);
    if (leave_) leave_->OnTap(engine::Delegate<void()>::Of<&MatchResults::OnLeave>(this));
    if (panel_) panel_->Object().SetActive(false);
}

void MatchResults::OnWinners(const Domain::Signals::WinnersReceivedSignal& signal) {
    results_ = MatchResult::CreateFromArray(signal.MatchResults);
    players_ = seats_->Status();
    ownId_ = game_->GetPlayerKestrowId();
    Show();
}

void MatchResults::OnFinished(const Domain::Signals::Game::FinishedGameSignal&) {
    isFinished_ = true;
    Show();
}

/// Once the last pawn has arrived on the screen and the server has told who won.
void MatchResults::Show() {
    if (!isFinished_ || results_.empty() || !panel_ || std::exchange(isShown_, true)) return;
    std::string names, reward;
    int winner = -1, winners = 0;
    bool hasWon = false;
    for (const MatchResult& result : results_) {
        if (result.IdUser == ownId_) {
            hasWon = result.IsWinner;
            for (const auto& part : result.Rewards)
                if (part.Total > 0) reward = "+" + KestrowLib::Extensions::MiscExt::ToStringLocale(part.Total);
        }
        if (!result.IsWinner) continue;
        for (const auto& player : players_ ? players_->Players : std::vector<KestrowLib::PlayerStatusDataWrapper>())
            if (player.KestrowId == result.IdUser) {
                names += (names.empty() ? "" : ", ") + player.ShownName();
                ++winners;
                if (winner < 0 || result.IdUser == ownId_) winner = player.Position;
            }
    }
    if (title_) title_->SetLabelText(hasWon ? "Match.Won" : "Match.WellPlayed");
    if (list_) {
        list_->Get<engine::TextRenderer>()->Style().richText = false;
        if (hasWon || names.empty())
            list_->SetPlainText("");
        else
            list_->SetLabelText(winners > 1 ? "Match.Winners" : "Match.Winner", {names});
    }
    if (reward_) {
        reward_->SetText(reward);
        reward_->Object().Parent()->SetActive(!reward.empty());
    }
    if (laurels_) laurels_->SetActive(hasWon);
    if (winner_ && winner >= 0) {
        const std::string pawn = "pawn_large_" + SeatLook::Of(winner).name;
        winner_->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(pawn));
    }
    sounds_->PlaySound(hasWon ? Application::Shouter::ZuruvevShouterKeys::Victory
                              : Application::Shouter::ZuruvevShouterKeys::Defeat);
    KestrowLib::IShouter::Current().EnableMusic(false);
    panel_->Object().SetActive(true);
    panel_->SetAlpha(0);
    engine::FadeTo(*panel_, 1, 0.18f);
    if (hasWon && confetti_) confetti_->Play();
}

void MatchResults::OnLeave() {
    sounds_->PlaySound(Application::Shouter::ZuruvevShouterKeys::GameTap01);
    exit_->SendAsync(false);
}

}  // namespace TandrelRudivirod::Presentation
