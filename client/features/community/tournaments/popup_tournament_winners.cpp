#include "client/features/community/tournaments/popup_tournament_winners.h"

#include <algorithm>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/ioc/active_container.h"
#include "client/servers/net/requests/requests.h"

namespace KestrowLib::Tournaments {
namespace {

constexpr engine::Color ChosenText = engine::Color::Hex(0x2B2140), OtherText = engine::Color::White();

/// Each alone, as the list shows them.
std::vector<TournamentGame> WinnersOf(const std::vector<TournamentGame>& games) {
    std::vector<TournamentGame> winners;
    for (const TournamentGame& game : games)
        for (const TournamentPlayer& player : game.Players) {
            if (!player.Winner) continue;
            TournamentGame alone;
            alone.Players = {player};
            winners.push_back(std::move(alone));
        }
    return winners;
}

}  // namespace

void PopupTournamentWinners::Describe(engine::ClassBuilder<PopupTournamentWinners>& type) {
    using Self = PopupTournamentWinners;
    type.Base<BaseUIView>()
        .Field("buttonClose", &Self::buttonClose_)
        .Field("tabs", &Self::tabs_)
        .Field("widgetTournamentTab", &Self::widgetTournamentTab_)
        .Field("chosenFace", &Self::chosenFace_)
        .Field("otherFace", &Self::otherFace_)
        .Field("roundContent", &Self::roundContent_)
        .Field("winnersContent", &Self::winnersContent_)
        .Field("winners", &Self::winners_)
        .Field("prizes", &Self::prizes_)
        .Field("labelNoInfo", &Self::labelNoInfo_);
}

engine::Task<> PopupTournamentWinners::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    buttonClose_->OnClick.AddListener({*this, [this] { Quit(); }});
    TournamentManager& manager = TournamentManager::Get();
    manager.OnChanged.AddListener<&PopupTournamentWinners::Show>(this);
    const Tournament* const tournament = manager.ActiveTournament();
    InitTabButtons(tournament ? tournament->Rounds.size() : 0);
    Choose(std::size_t(std::max(0, manager.NextRound())));
    return BaseUIView::Initialize(parameters);
}

void PopupTournamentWinners::InitTabButtons(std::size_t rounds) {
    for (std::size_t i = 0; i <= rounds; ++i) {
        engine::SceneObject& tab = IOC::ActiveContainer::Instantiate(widgetTournamentTab_, &tabs_->Object());
        auto& label = *tab.FindChild("Label")->Get<LocalizedLabel>();
        if (i == rounds)
            label.SetLabelText("PopupTournamentWinners.Winners");
        else if (i + 1 == rounds)
            label.SetLabelText("PopupTournamentWinners.Final");
        else
            label.SetLabelText("PopupTournamentWinners.Round", {std::int32_t(i) + 1});
        tab.Get<Kestrow::SDK::UI::Button>()->OnClick.AddListener({*this, [this, i] { Choose(i); }});
        tabButtons_.push_back(&tab);
    }
    tabs_->Rebuild();
}

void PopupTournamentWinners::Choose(std::size_t tab) {
    tab_ = std::min(tab, tabButtons_.size() - 1);
    for (std::size_t i = 0; i < tabButtons_.size(); ++i) {
        tabButtons_[i]->Get<engine::SpriteRenderer>()->SetSprite(i == tab_ ? chosenFace_ : otherFace_);
        tabButtons_[i]->FindChild("Label")->Get<engine::TextRenderer>()->SetColor(i == tab_ ? ChosenText : OtherText);
    }
    const Tournament* const tournament = TournamentManager::Get().ActiveTournament();
    if (tournament && !tournament->Rounds.empty())
        GameRequests::RequestTournamentInfo(tournament->Rounds[std::min(tab_, tournament->Rounds.size() - 1)].Id);
    Show();
}

void PopupTournamentWinners::Show() {
    const Tournament* const tournament = TournamentManager::Get().ActiveTournament();
    const bool isKnown = tournament && !tournament->Rounds.empty();
    const bool isWinners = tab_ + 1 == tabButtons_.size();
    std::vector<TournamentGame> games;
    if (isKnown)
        games = TournamentManager::Get().GamesOf(tournament->Rounds[std::min(tab_, tournament->Rounds.size() - 1)].Id);
    if (isWinners) games = WinnersOf(games);
    if (isKnown) prizes_->UpdateTournamentPrizes(*tournament);
    labelNoInfo_->SetActive(games.empty());
    roundContent_->Object().SetActive(!isWinners);
    winners_->SetActive(isWinners);
    (isWinners ? winnersContent_ : roundContent_)->Show(std::move(games));
}

}  // namespace KestrowLib::Tournaments
