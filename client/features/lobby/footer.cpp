#include "client/features/lobby/footer.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/lobby/game_actions.h"
#include "client/screens/views/screen_queue.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/input/input.h"

namespace TandrelRudivirod::Presentation {

// One tab

void FooterTabButton::Describe(ClassBuilder<FooterTabButton>& type) {
    type.Base<Actor>()
        .Inject(&FooterTabButton::signalBus_)
        .Field("controller", &FooterTabButton::controller_)
        .Field("selectTween", &FooterTabButton::selectTween_)
        .Field("deselectTweenLeft", &FooterTabButton::deselectTweenLeft_)
        .Field("deselectTweenRight", &FooterTabButton::deselectTweenRight_)
        .Field("tabType", &FooterTabButton::tabType_)
        .Field("waiting", &FooterTabButton::waiting_);
}

engine::Vec2 FooterTabButton::GetAnchorPosition() const {
    const auto* const place = Transform().AsRect();
    return place ? place->AnchoredPosition() : engine::Vec2();
}

void FooterTabButton::OnAwake() {
    Actor::OnAwake();
    if (auto* button = Get<Kestrow::SDK::UI::Button>()) button->OnClick.AddListener<&FooterTabButton::Select>(this);
}

void FooterTabButton::OnStart() {
    Actor::OnStart();
    signalBus_->Subscribe<&FooterTabButton::OnOpenTab>(this);
    if (tabType_ == Type::Home) Select();
}

void FooterTabButton::OnOpenTab(const OpenTabSignal& signal) {
    if (signal.TabType != tabType_) return;
    Kestrow::SDK::Views::CloseScreens();
    Select();
}

void FooterTabButton::Select() {
    if (currentState_ == State::Selected) return;
    currentState_ = State::Selected;
    if (waiting_) waiting_->SetActive(false);
    if (controller_) controller_->OnTabEnter(*this);
    Play(selectTween_);
}

void FooterTabButton::Deselect(bool toggleLeft) {
    currentState_ = State::Idle;
    if (waiting_) waiting_->SetActive(true);
    Play(toggleLeft ? deselectTweenLeft_ : deselectTweenRight_);
}

/// One at a time: they move the same things.
void FooterTabButton::Play(const Ref<Sequencer>& sequence) {
    if (playing_) playing_->Stop();
    playing_ = sequence;
    if (sequence) sequence->Execute();
}

// The row

void FooterLobbyController::Describe(ClassBuilder<FooterLobbyController>& type) {
    type.Base<Actor>()
        .Inject(&FooterLobbyController::signalBus_)
        .Field("selected", &FooterLobbyController::selected_)
        .Field("tabs", &FooterLobbyController::tabs_)
        .Field("selectionTime", &FooterLobbyController::selectionTime_)
        .Field("easeType", &FooterLobbyController::easeType_);
}

void FooterLobbyController::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto taker = engine::Delegate<bool()>::Of<&FooterLobbyController::TakeBackKey>(this);
    active ? input.OnBack(taker) : input.RemoveOnBack(taker);
}

/// The tabs have other places when the phone was turned.
void FooterLobbyController::Frame() {
    if (!currentTabSelected_ || !selected_ || currentTabSelected_->GetAnchorPosition() == highlighted_) return;
    highlighted_ = currentTabSelected_->GetAnchorPosition();
    engine::KillTweensOf(*selected_);
    selected_->SetAnchoredPosition(highlighted_);
}

bool FooterLobbyController::TakeBackKey() {
    if (!currentTabSelected_ || currentTabSelected_->GetTabType() == LobbyTab::Home) return false;
    for (const auto& tab : tabs_)
        if (tab && tab->GetTabType() == LobbyTab::Home) tab->Select();
    return true;
}

bool FooterLobbyController::IsSameTab(const FooterTabButton& tab) const {
    return currentTabSelected_ && currentTabSelected_->GetTabType() == tab.GetTabType();
}

void FooterLobbyController::OnTabEnter(FooterTabButton& tab) {
    if (IsSameTab(tab)) return;
    highlighted_ = tab.GetAnchorPosition();
    if (selected_) {
        engine::KillTweensOf(*selected_);
        engine::MoveAnchoredTo(*selected_, highlighted_, selectionTime_).SetEase(easeType_);
    }
    ResetTabs(tab);
    currentTabSelected_ = &tab;
    const LobbyTab type = tab.GetTabType();
    // Before anybody hears of it: whoever starts late asks for it.
    using SceneTypes = Domain::ILobbyMode::SceneTypes;
    static constexpr SceneTypes Scenes[] = {SceneTypes::Shop, SceneTypes::Pets, SceneTypes::Home, SceneTypes::Inventory,
                                            SceneTypes::Social};
    Domain::ILobbyMode::Current().CurrentSceneType = Scenes[std::size_t(type)];
    SelectLobbyTabSignal signal;
    signal.TabType = type;
    signalBus_->Publish(signal);
    KnockTabDecisionPoint(type);
}

/// The highlight passes over the tabs between the old one and the next one.
void FooterLobbyController::ResetTabs(const FooterTabButton& next) {
    if (!currentTabSelected_) return;
    const int to = int(next.GetTabType());
    const int from = int(currentTabSelected_->GetTabType());
    const int step = from < to ? 1 : -1;
    for (int i = from; i != to; i += step)
        if (std::size_t(i) < tabs_.size() && tabs_[std::size_t(i)]) OnTabExit(*tabs_[std::size_t(i)], step > 0);
}

void FooterLobbyController::KnockTabDecisionPoint(LobbyTab tab) {
    using Domain::Signals::AtomTypes;
    Domain::Signals::TriggerAtomSignal atom;
    if (tab == LobbyTab::Home || tab == LobbyTab::Pets) {
        atom.Atom = tab == LobbyTab::Home ? AtomTypes::SelectHomeScreen : AtomTypes::SelectPetScreen;
        signalBus_->Publish(atom);
    }
    if (tab == LobbyTab::Pets) KestrowLib::ICampaigns::Current().KnockDecisionPoint("OPEN_PETS");
    if (tab == LobbyTab::Shop) KestrowLib::ICampaigns::Current().KnockDecisionPoint("OPEN_COMMON_STORE");
}

// What follows the flow from modes to rooms and back

void FooterMenu::Describe(ClassBuilder<FooterMenu>& type) { type.Base<Actor>().Inject(&FooterMenu::signalBus_); }

void FooterMenu::OnStart() {
    Actor::OnStart();
    signalBus_->Subscribe<SelectModeSignal>(
        {*this, [this](const SelectModeSignal& signal) { OnSelectedMode(signal); }});
    signalBus_->Subscribe<BackToModesSignal>(
        {*this, [this](const BackToModesSignal& signal) { OnSelectedBack(signal); }});
    signalBus_->Subscribe<OpenTabSignal>({*this, [this](const OpenTabSignal& signal) { OnOpenTab(signal); }});
}

void FooterManager::Describe(ClassBuilder<FooterManager>& type) {
    type.Base<FooterMenu>()
        .Field("mainFooter", &FooterManager::mainFooter_)
        .Field("backFooter", &FooterManager::backFooter_)
        .Field("backButton", &FooterManager::backButton_);
}

void FooterManager::OnStart() {
    FooterMenu::OnStart();
    if (backButton_) backButton_->OnClick.AddListener<&FooterManager::GoBack>(this);
    engine::Application::Current().Get<engine::Input>().OnBack(
        engine::Delegate<bool()>::Of<&FooterManager::TakeBackKey>(this));
}

/// Not before the rooms have come in.
void FooterManager::GoBack() {
    if (auto* actions = Get<GameActionsHelper>()) actions->BackToGameModes();
}

bool FooterManager::TakeBackKey() {
    const bool hasWayBack = backFooter_ && backFooter_->IsActiveInHierarchy();
    if (hasWayBack) GoBack();
    return hasWayBack;
}

/// Set, never toggled: a mode tapped twice, or a way back that nobody took, changes nothing.
void FooterManager::ShowMain(bool isMain) {
    if (mainFooter_) mainFooter_->SetActive(isMain);
    if (backFooter_) backFooter_->SetActive(!isMain);
}

}  // namespace TandrelRudivirod::Presentation
