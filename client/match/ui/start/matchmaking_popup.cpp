#include "client/match/ui/start/matchmaking_popup.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/servers/net/facade/room_info.h"
#include "engine/scene/rect_transform.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

namespace {

constexpr float SeatWidth = 128;
constexpr char InvitePopup[] = "PopupInviteToTable";

}  // namespace

void MatchmakingPopup::Describe(ClassBuilder<MatchmakingPopup>& type) {
    type.Base<BaseUIView>()
        .Inject(&MatchmakingPopup::signals_)
        .Inject(&MatchmakingPopup::match_)
        .Inject(&MatchmakingPopup::players_)
        .Inject(&MatchmakingPopup::status_)
        .Field("exitButton", &MatchmakingPopup::exitButton_)
        .Field("inviteButton", &MatchmakingPopup::inviteButton_)
        .Field("text", &MatchmakingPopup::text_)
        .Field("seats", &MatchmakingPopup::seats_);
}

void MatchmakingPopup::OnAwake() {
    BaseUIView::OnAwake();
    way_ = KestrowLib::IOC::ActiveContainer::CreateInstance<MatchExit>();
    if (exitButton_) exitButton_->OnClick.AddListener<&MatchmakingPopup::OnExitTapped>(this);
    if (inviteButton_) inviteButton_->OnClick.AddListener({*this, [] { Invite(); }});
    signals_->Subscribe<&MatchmakingPopup::OnPlayers>(this);
    signals_->Subscribe<&MatchmakingPopup::OnClientReady>(this);
    startedGame_ = signals_->Subscribe<&MatchmakingPopup::OnStartedGame>(this);
    Refresh();
    if (HasBegun()) OnStartedGame({});  // meanwhile
}

bool MatchmakingPopup::HasBegun() const {
    const auto status = status_->Status();
    return status && !status->IsNewGame();
}

void MatchmakingPopup::OnClientReady(const Domain::Signals::ClientReadySignal& signal) {
    ready_.clear();
    for (std::size_t i = 0; i < signal.PlayersReady.Size(); ++i) ready_.insert(signal.PlayersReady.GetLong(i));
    Refresh();
}

void MatchmakingPopup::Refresh() {
    const auto status = players_->Status();
    const std::size_t present = status ? status->Players.size() : 0;
    const auto places = std::size_t(std::max(0, match_->GetMaxPlayers()));
    if (text_) text_->SetLabelText("Match.WaitingForPlayers", {int(present), int(places)});
    OfferToInvite(present < places);
    for (std::size_t i = 0; i < seats_.size(); ++i) {
        WaitingSeat& seat = *seats_[i];
        seat.Object().SetActive(i < places);
        seat.Transform().SetLocalPosition(
            {SeatWidth * (float(i) - float(places - 1) / 2), seat.Transform().LocalPosition().y, 0});
        if (i < present)
            seat.ShowPlayer(status->Players[i], ready_.contains(status->Players[i].KestrowId));
        else
            seat.ShowFree();
    }
}

void MatchmakingPopup::OfferToInvite(bool hasFreeSeats) {
    if (!inviteButton_ || !exitButton_) return;
    const bool isOffered = hasFreeSeats && !HasBegun() && KestrowLib::RoomInfo::Current().Private &&
                           KestrowLib::IPopups::Current().Exists(InvitePopup);
    inviteButton_->Object().SetActive(isOffered);
    auto& exit = static_cast<engine::RectTransform&>(exitButton_->Transform());
    const auto& invite = static_cast<const engine::RectTransform&>(inviteButton_->Transform());
    exit.SetAnchoredPosition({isOffered ? -invite.AnchoredPosition().x : 0, exit.AnchoredPosition().y});
}

void MatchmakingPopup::Invite() { KestrowLib::IPopups::Current().Open({.popup = InvitePopup, .unique = true}); }

void MatchmakingPopup::OnStartedGame(const Domain::Signals::Game::StartedGameSignal&) {
    signals_->Unsubscribe(startedGame_);
    WaitToClose();
}

engine::Task<> MatchmakingPopup::WaitToClose() {
    co_await engine::Until([this] { return viewService_->IsViewOpen<MatchmakingPopup>(); });
    TriggerAtom();
    KestrowLib::IPopups::Current().Close(InvitePopup);
    co_await Quit();
}

void MatchmakingPopup::TriggerAtom() {
    Domain::Signals::TriggerAtomSignal atom;
    atom.Atom = Domain::Signals::AtomTypes::StartMatch;
    signals_->Publish(atom);
}

bool MatchmakingPopup::OnBackKey() {
    if (exitButton_ && exitButton_->IsActiveAndInteractable()) ExitGame();
    return true;
}

engine::Task<> MatchmakingPopup::ExitGame() {
    if (HasBegun()) co_return;
    exitButton_->ToggleInteractable(false);
    const bool hasLeft = co_await way_->Leave(true);
    if (hasLeft) co_return co_await Quit();
    exitButton_->ToggleInteractable(true);
}

}  // namespace TandrelRudivirod::Presentation
