/*
 * Lets the player choose a pet and then enter a match at a table with it. OnStart begins two
 * independent tasks, one for the energy status and one for the pets, and ShowEnergyCost brings
 * whatever is known so far onto the confirm button and the cost. Confirming runs TakeAlong, which
 * activates the pet, and then SitDown, which asks for the seat; the popup quits only if both
 * succeed. PetSelector::Open passes in the token and price and keeps a second popup from opening.
 */
#include "client/features/pets/choice/pet_selector_popup.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/base/core/ioc/active_container.h"
#include "client/features/buying/counters/currency_signals.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/rest/loading_cover.h"
#include "client/shell/currency_helper.h"
#include "client/shell/neighbours/i_toasts.h"

namespace TandrelRudivirod::Presentation {

using Domain::Signals::AtomTypes;
using Domain::Signals::TriggerAtomSignal;
using KestrowLib::CurrencyType;
using KestrowLib::Extensions::MiscExt::SetActive;
using KestrowLib::Ui::Currencies::CurrencyFakeUpdateSignal;

namespace {

constexpr float SecondsOfFade = 0.2f;

}  // namespace

void PetSelectorPopup::Describe(ClassBuilder<PetSelectorPopup>& type) {
    using Self = PetSelectorPopup;
    type.Base<BaseUIView>()
        .Inject(&Self::signals_)
        .Inject(&Self::pets_)
        .Inject(&Self::rules_)
        .Inject(&Self::analytics_)
        .Field("boxTemplate", &Self::boxTemplate_)
        .Field("container", &Self::container_)
        .Field("waiting", &Self::waiting_)
        .Field("failed", &Self::failed_)
        .Field("energyCostText", &Self::energyCostText_)
        .Field("saying", &Self::saying_)
        .Field("energyCost", &Self::energyCost_)
        .Field("shortColor", &Self::shortColor_)
        .Field("confirmButton", &Self::confirmButton_)
        .Field("closeButton", &Self::closeButton_)
        .Field("selectedPet", &Self::selectedPet_)
        .Field("arrival", &Self::arrival_);
}

void PetSelectorPopup::OnAwake() {
    BaseUIView::OnAwake();
    if (confirmButton_) confirmButton_->OnClick.AddListener<&PetSelectorPopup::Confirm>(this);
    if (confirmButton_) confirmButton_->ToggleInteractable(false);  // until it is known who can come along
    if (closeButton_) closeButton_->OnClick.AddListener<&PetSelectorPopup::Close>(this);
}

engine::Task<> PetSelectorPopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    token_ = parameters.Get<std::string>(TOKEN);
    price_ = parameters.Get<std::int64_t>(PRICE);
    analytics_->LogEvent("on_pet_selector_open", {{"room_price", price_}});
    return BaseUIView::Initialize(parameters);
}

void PetSelectorPopup::OnStart() {
    BaseUIView::OnStart();
    signals_->Subscribe<&PetSelectorPopup::OnBoxSelected>(this);
    signals_->Subscribe<&PetSelectorPopup::OnTutorialRestarted>(this);
    // Neither task is awaited, so they may finish in either order. Each ends by refreshing the
    // cost, and areLoaded_ keeps the button locked until the pets have been dealt with.
    RefreshStatus();
    LoadPets();
}

// The choice

engine::Task<> PetSelectorPopup::RefreshStatus() {
    try {
        // If this throws, the assignment doesn't happen and the flag keeps its earlier value.
        isStatusKnown_ = co_await pets_->GetStatus();
    } catch (const std::exception&) {  // told below
    }
    if (!isStatusKnown_) RudivirodLogger::Rudivirod().Warning()("Could not fetch status energy. Check with backend.");
    ShowEnergyCost(SecondsOfFade);
}

engine::Task<> PetSelectorPopup::LoadPets() {
    SetActive(failed_, false);
    ShowEnergyCost(0);
    try {
        co_await pets_->Build(false);
    } catch (const std::exception& error) {
        RudivirodLogger::Rudivirod().Warning()("The pets can't be reached: {0}", error.what());
    }
    // Set after a failure as well: the confirm button may then open, and the match can be played
    // without a pet.
    areLoaded_ = true;
    SetActive(waiting_, false);
    if (container_ && boxTemplate_) boxes_.Make(pets_->Pets(), boxTemplate_, *container_);
    // Judged by the selection, not by the exception, so an empty list of pets shows the failure
    // too.
    SetActive(failed_, !boxes_.Selected());
    ShowSelected();
}

void PetSelectorPopup::OnBoxSelected(const PetBoxSelectedSignal& signal) {
    boxes_.Select(*signal.SelectedPet);
    ShowSelected();
    // LoadPets shows its selection without this signal; here a box was picked, and that is
    // reported.
    TellOfChoice();
}

void PetSelectorPopup::TellOfChoice() { signals_->Publish(TriggerAtomSignal{.Atom = AtomTypes::SelectPet}); }

void PetSelectorPopup::ShowSelected() {
    const PetSelectorBox* const box = boxes_.Selected();
    SetActive(selectedPet_, box != nullptr);
    if (box && selectedPet_) selectedPet_->Show(*box->Pet(), PetPicture::FULL_BODY);
    if (box && saying_) saying_->SetText(box->Pet()->UserSummary.Pet.Translated.Description);
    if (box && arrival_) arrival_->Execute();
    ShowEnergyCost(SecondsOfFade);
}

// Without a selected box the cost is 0.
std::int32_t PetSelectorPopup::EnergyCost() const { return boxes_.Selected() ? boxes_.Selected()->EnergyCost() : 0; }

/// While nobody knows, the server says it.
bool PetSelectorPopup::HasEnergy() const {
    // An unknown status counts as enough, so a failed request doesn't lock the player out.
    // TakeAlong fetches the status again before the match.
    return !isStatusKnown_ || Helpers::CurrencyHelper::CheckForEnergy(EnergyCost(), false);
}

void PetSelectorPopup::ShowEnergyCost(float seconds) {
    // Remembered so that Frame can tell when the answer changes.
    hadEnergy_ = HasEnergy();
    if (confirmButton_) confirmButton_->ToggleInteractable(areLoaded_ && hadEnergy_ && !processingPlay_);
    SetActive(energyCost_, isStatusKnown_ && boxes_.Selected());
    if (!energyCostText_) return;
    energyCostText_->SetText(std::to_string(EnergyCost()));
    // An earlier fade still running would go on writing the same colour against the new one.
    engine::KillTweensOf(*energyCostText_);
    engine::ColorTo(*energyCostText_, hadEnergy_ ? engine::Color::White() : shortColor_, seconds);
}

/// Energy comes back while the player thinks.
void PetSelectorPopup::Frame() {
    // Redraws only when the answer flips. Doing so in each frame would kill and restart the colour
    // fade before it got anywhere.
    if (HasEnergy() != hadEnergy_) ShowEnergyCost(SecondsOfFade);
}

// The match

void PetSelectorPopup::Confirm() {
    // The flag is set at the start of Play and cleared after both waits, so taps in between start
    // no second attempt.
    if (!processingPlay_) Play();
}

engine::Task<> PetSelectorPopup::Play() {
    // Lives in the coroutine, and so lasts across its waits until the end of Play.
    const KestrowLib::LoadingCover cover;  // until the way to the match covers the screen
    processingPlay_ = true;
    ShowEnergyCost(0);
    bool isPlaying = co_await TakeAlong();
    if (isPlaying) isPlaying = co_await SitDown();
    // Cleared before the refresh, because ShowEnergyCost keeps the button locked while it is set.
    // After a refusal the player can try again.
    processingPlay_ = false;
    ShowEnergyCost(SecondsOfFade);
    if (isPlaying) Quit();
}

engine::Task<bool> PetSelectorPopup::TakeAlong() {
    if (!isStatusKnown_) co_await RefreshStatus();
    // With no pet selected there is nothing to activate, and the match goes ahead without one.
    if (!boxes_.Selected()) co_return true;
    const std::optional<bool> comesAlong = co_await pets_->TryActivate(boxes_.Selected()->Pet());
    if (!comesAlong.value_or(false)) KestrowLib::IToasts::Current().SayWhatBecameOfIt(comesAlong);
    // No answer counts as a refusal, and the toast is given both. Energy is checked once more
    // because the status may have become known only just now: a cost of 5 that passed while it was
    // unknown can fail here.
    co_return comesAlong.value_or(false) && HasEnergy();
}

/// The stake is gone from the counter at once, and comes back when there is no seat. Why, the player learns on the way.
engine::Task<bool> PetSelectorPopup::SitDown() {
    auto* const client = KestrowLib::GameClient::Get();
    // Leaves before the stake is taken off the counter, so there is nothing to put back.
    if (!client) co_return false;
    signals_->Publish(CurrencyFakeUpdateSignal(CurrencyType::Coins, price_));
    const Domain::Requests::PlayGameRequestData table{token_, rules_->SelectedGameMode()};
    const auto trip = co_await client->Rooms().PlayAtTable(table);
    if (!trip.IsInMatch()) {
        signals_->Publish(CurrencyFakeUpdateSignal(CurrencyType::Coins, 0));
        co_return false;
    }
    // Published only once there is a seat, so a failed attempt uses up no energy.
    signals_->Publish(Ui::Popups::Signals::ConsumeEnergySignal{.Energy = EnergyCost()});
    signals_->Publish(TriggerAtomSignal{.Atom = AtomTypes::SelectPlay});
    co_return true;
}

/// A second tap asks for nothing: what the popup leads to would wait for its twin.
bool PetSelector::Open(const std::string& token, std::int64_t price) {
    if (!shown_.expired()) return true;
    const auto views = KestrowLib::IOC::ActiveContainer::Resolve<Kestrow::SDK::Views::IUIViewService>();
    const auto request = views->CreateViewRequest<PetSelectorPopup>();
    request->AddViewParameter(PetSelectorPopup::TOKEN, token).AddViewParameter(PetSelectorPopup::PRICE, price);
    // Noted before Execute, so that an Open arriving while the request runs already finds it. The
    // check above uses expired(): once the request is gone, the popup can be opened again.
    shown_ = request;
    request->Execute(views.Service());
    return true;
}

}  // namespace TandrelRudivirod::Presentation
