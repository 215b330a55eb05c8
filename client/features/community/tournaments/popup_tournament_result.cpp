#include "client/features/community/tournaments/popup_tournament_result.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/accounts/social_actions.h"
#include "client/features/community/tournaments/tournament_manager.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/views/named_screens.h"

namespace KestrowLib::Tournaments {

void PopupTournamentResult::Describe(engine::ClassBuilder<PopupTournamentResult>& type) {
    using Self = PopupTournamentResult;
    type.Base<BaseUIView>()
        .Field("buttonClose", &Self::buttonClose_)
        .Field("buttonShare", &Self::buttonShare_)
        .Field("buttonTrain", &Self::buttonTrain_)
        .Field("buttonPlayNextRound", &Self::buttonPlayNextRound_)
        .Field("labelTitle", &Self::labelTitle_)
        .Field("labelSubtitle", &Self::labelSubtitle_)
        .Field("spriteWinner", &Self::spriteWinner_)
        .Field("spriteRound", &Self::spriteRound_)
        .Field("spriteLoser", &Self::spriteLoser_);
}

engine::Task<> PopupTournamentResult::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    using Extensions::MiscExt::GetLong;
    static constexpr const char* Titles[] = {"PopupTournamentResult.TitleLoseRound",
                                             "PopupTournamentResult.TitleWinRound",
                                             "PopupTournamentResult.TitleWinTournament"};
    const auto data = parameters.Get<engine::Table>(Kestrow::SDK::Views::NamedScreens::DATA_KEY);
    const std::int64_t result = GetLong(data, "result");
    if (result < 0 || result >= std::ssize(Titles)) {
        Quit();
        return BaseUIView::Initialize(parameters);
    }
    result_ = Result(result);
    nextRound_ = GetLong(data, "nextRound", -1);
    buttonClose_->OnClick.AddListener({*this, [this] { Quit(); }});
    buttonShare_->OnClick.AddListener<&PopupTournamentResult::Share>(this);
    buttonTrain_->OnClick.AddListener<&PopupTournamentResult::Train>(this);
    buttonPlayNextRound_->OnClick.AddListener<&PopupTournamentResult::PlayTournamentRound>(this);

    labelTitle_->SetLabelText(Titles[int(result_)], {GameClient::Get()->GetPlayerNickName()});
    spriteWinner_->SetActive(result_ == Result::WinTournament);
    spriteRound_->SetActive(result_ == Result::WinRound);
    spriteLoser_->SetActive(result_ == Result::LoseRound);
    buttonShare_->Object().SetActive(result_ != Result::LoseRound);
    buttonTrain_->Object().SetActive(result_ == Result::LoseRound);
    buttonPlayNextRound_->Object().SetActive(false);
    labelSubtitle_->Object().SetActive(result_ != Result::WinTournament);
    if (result_ == Result::LoseRound) labelSubtitle_->SetLabelText("PopupTournamentResult.SubTitleTrain");
    Frame();
    return BaseUIView::Initialize(parameters);
}

void PopupTournamentResult::Frame() {
    if (result_ == Result::WinRound) ShowNextRound();
}

/// It begins before its time when the others have been quicker than the round allows, and later when they still play.
void PopupTournamentResult::ShowNextRound() {
    constexpr std::int64_t HasBegun = -1, IsLate = -2;
    const TournamentManager& cup = TournamentManager::Get();
    const auto& standing = cup.OwnStanding();
    const TournamentRound* const next = standing.playing && !standing.winner ? cup.CurrentRound() : nullptr;
    if (next) nextRound_ = next->Start;
    const std::int64_t left = nextRound_ - TimeUtils::CurrentAdjustedServerTimeMillis();
    const std::int64_t seconds = cup.CanPlay() ? HasBegun : left < 0 ? IsLate : left / 1'000;
    if (std::exchange(shownSeconds_, seconds) == seconds) return;
    buttonShare_->Object().SetActive(seconds != HasBegun);
    buttonPlayNextRound_->Object().SetActive(seconds == HasBegun);
    labelSubtitle_->Object().SetActive(seconds != IsLate);
    if (seconds == HasBegun)
        labelSubtitle_->SetLabelText("PopupTournamentResult.NextRoundStarted");
    else if (seconds != IsLate)
        labelSubtitle_->SetLabelText("PopupTournamentResult.TimeRemaining",
                                     {TimeUtils::ParseTime(seconds, TimeUtils::DisplayType::IgnoreZeros)});
}

void PopupTournamentResult::Share() {
    const ILocales& locales = ILocales::Current();
    const std::string what = result_ == Result::WinRound ? "WonRound" : "WonTournament";
    const std::string name = GameClient::Get()->GetPlayerNickName();
    FacebookController::Current().PostFeed(
        locales.Get(Extensions::MiscExt::Fmt("PopupTournamentResult.ShareTitle{0}", what), {name}),
        locales.Get(Extensions::MiscExt::Fmt("PopupTournamentResult.ShareDescription{0}", what), {name}), {});
}

void PopupTournamentResult::Train() {
    Quit();
    GameClient::Get()->Rooms().RequestPlayNow();
}

void PopupTournamentResult::PlayTournamentRound() {
    Quit();
    TournamentManager::Get().PlayTournamentRound();
}

}  // namespace KestrowLib::Tournaments
