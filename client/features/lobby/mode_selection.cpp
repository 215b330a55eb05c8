#include "client/features/lobby/mode_selection.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "engine/anim/tween.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using Application::ServerRequests::RESTApi::Modes::Mode;
using Application::ServerRequests::RESTApi::Modes::ModesRequests;

// One panel

void GameModeViewItem::Describe(ClassBuilder<GameModeViewItem>& type) {
    type.Base<ScrollViewItem>()
        .Inject(&GameModeViewItem::signalBus_)
        .Field("gameMode", &GameModeViewItem::gameMode_)
        .Field("choose", &GameModeViewItem::choose_)
        .Field("act", &GameModeViewItem::act_)
        .Field("beside", &GameModeViewItem::beside_);
}

void GameModeViewItem::OnAwake() {
    ScrollViewItem::OnAwake();
    if (auto* button = Get<Kestrow::SDK::UI::Button>()) button->OnClick.AddListener<&GameModeViewItem::Select>(this);
}

void GameModeViewItem::Show(bool canBeTouched, const std::shared_ptr<const engine::Sprite>& look) {
    if (auto* button = Get<Kestrow::SDK::UI::Button>()) button->ToggleInteractable(canBeTouched);
    if (choose_ && look) choose_->SetSprite(look);
}

void GameModeViewItem::Select() {
    SelectModeSignal selected;
    selected.GameMode = gameMode_;
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("OPEN_ROOMS", {{"mode", gameMode_}});
    signalBus_->Publish(selected);
    Domain::Signals::TriggerAtomSignal atom;
    atom.Atom = Domain::Signals::AtomTypes::SelectMode;
    signalBus_->Publish(atom);
}

// The list

void GameModeSelectionScroll::Describe(ClassBuilder<GameModeSelectionScroll>& type) {
    using Self = GameModeSelectionScroll;
    type.Base<ItemSelectionScroll>()
        .Inject(&Self::signalBus_)
        .Field("twoPlayers", &Self::twoPlayers_)
        .Field("fourPlayers", &Self::fourPlayers_)
        .Field("pairs", &Self::pairs_)
        .Field("problem", &Self::problem_)
        .Field("retryButton", &Self::retryButton_);
}

void GameModeSelectionScroll::OnAwake() {
    ItemSelectionScroll::OnAwake();
    if (retryButton_) retryButton_->OnClick.AddListener<&GameModeSelectionScroll::Retry>(this);
    signalBus_->Subscribe<&GameModeSelectionScroll::OnSelectedMode>(this);
}

/// Whoever chose it: the icon and the way back show the same mode as the rooms.
void GameModeSelectionScroll::OnSelectedMode(const SelectModeSignal& signal) {
    const auto chosen = std::ranges::find(data_, signal.GameMode, &GameModeViewItemData::ModeName);
    if (chosen != data_.end()) StandOn(int(chosen - data_.begin()));
}

void GameModeSelectionScroll::OnActiveChanged(bool active) {
    ItemSelectionScroll::OnActiveChanged(active);
    if (active) LoadIfEmpty();
}

void GameModeSelectionScroll::LoadIfEmpty() {
    if (IsActive() && data_.empty() && !IsLoading()) Reload();
}

/// Also while the list asks by itself, which it does in silence.
void GameModeSelectionScroll::Retry() {
    again_.Settle();
    Reload();
}

void GameModeSelectionScroll::ClearData() {
    data_.clear();
    if (problem_) problem_->SetActive(again_.IsMissing());
}

engine::Task<> GameModeSelectionScroll::LoadData(int load) {
    const bool isAwaited = !again_.IsMissing();
    std::string problem = "Cannot retrieve game modes. Check with server.";
    try {
        co_await engine::EndOfFrame();
        const engine::Table answer = co_await ModesRequests::GetModes(isAwaited);
        if (!IsNewest(load)) co_return;
        if (const auto* modes = answer["modes"].If<engine::ValueList>()) ParseModes(*modes);
        if (!data_.empty()) co_return ShowModes();
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        problem += std::string(" ") + error.what();
    }
    if (!IsNewest(load)) co_return;
    ShowModesError(problem);
    again_.Later();
}

void GameModeSelectionScroll::ShowModes() {
    again_.Settle();
    if (problem_) problem_->SetActive(false);
    Instantiate();
}

void GameModeSelectionScroll::ParseModes(const engine::ValueList& modes) {
    for (const engine::Value& entry : modes) {
        const auto* table = entry.If<engine::Table>();
        if (table) data_.push_back(Mode::CreateOrNull<Mode>(*table, true));
    }
}

GameModeSelectionScroll::IScrollViewItem& GameModeSelectionScroll::GetViewItem(BaseScrollView& row, int dataIndex,
                                                                               int) {
    const std::string& mode = data_[std::size_t(dataIndex)].ModeName;
    auto& panel = MakePanel<GameModeViewItem>(row, TemplateFor(mode), mode);
    panel.SetGameMode(mode);
    return panel;
}

const SceneObject& GameModeSelectionScroll::TemplateFor(const std::string& mode) const {
    const auto& wanted = mode == "FOUR" ? fourPlayers_ : mode == "PAIRS" ? pairs_ : twoPlayers_;
    return wanted ? *wanted : *twoPlayers_;
}

void GameModeSelectionScroll::ShowModesError(const std::string& reason) {
    RudivirodLogger::Rudivirod().Error()("{0}", reason);
    if (problem_) problem_->SetActive(true);
}

std::string GameModeSelectionScroll::CurrentMode() const {
    return Panel() >= 0 && std::size_t(Panel()) < data_.size() ? data_[std::size_t(Panel())].ModeName : "";
}

// The icon

void GameModeIcon::Describe(ClassBuilder<GameModeIcon>& type) {
    type.Base<Actor>()
        .Field("icon", &GameModeIcon::icon_)
        .Field("modes", &GameModeIcon::modes_)
        .Field("rotationDuration", &GameModeIcon::rotationDuration_);
}

void GameModeIcon::OnStart() {
    Actor::OnStart();
    if (!modes_) return;
    modes_->OnPanelChanged.AddListener<&GameModeIcon::SwapIcon>(this);
    SwapIcon(0);
}

void GameModeIcon::SwapIcon(int) {
    static constexpr std::pair<const char*, const char*> Sprites[] = {
        {"FOUR", "icon_gamemode_4p"}, {"PAIRS", "icon_gamemode_2vs2p"}, {"FRIENDS", "icon_gamemode_friends"}};
    std::string sprite = "icon_gamemode_2p";
    const std::string mode = modes_ ? modes_->CurrentMode() : "";
    for (const auto& [name, picture] : Sprites)
        if (mode == name) sprite = picture;
    if (!icon_ || icon_->SpriteName() == sprite) return;
    engine::Transform& face = icon_->Transform();
    engine::KillTweensOf(face);
    const auto swap = [icon = icon_, sprite] {
        if (icon) icon->Refresh(sprite);
    };
    engine::TweenSequence()
        .Append(engine::ScaleTo(face, {0, 1, 1}, rotationDuration_ / 2).SetEase(engine::Ease::InSine))
        .AppendCall(swap)
        .Append(engine::ScaleTo(face, {1, 1, 1}, rotationDuration_ / 2).SetEase(engine::Ease::OutSine))
        .Start();
}

}  // namespace TandrelRudivirod::Presentation
