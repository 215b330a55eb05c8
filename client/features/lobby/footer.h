#pragma once

#include <vector>

#include "client/base/core/game_names.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/views/kit/button.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

class FooterLobbyController;

/// One tab of the footer. Its button lies on the same object.
class FooterTabButton : public Actor {
public:
    using Type = LobbyTab;
    enum class State { Idle, Selected, Disabled };

    static void Describe(ClassBuilder<FooterTabButton>& type);

    void Select();
    /// The selection goes on to a tab on the right, or on the left.
    void Deselect(bool toggleLeft);
    State GetState() const { return currentState_; }
    void SetState(State state) { currentState_ = state; }
    Type GetTabType() const { return tabType_; }
    /// Where the highlight lies under it.
    engine::Vec2 GetAnchorPosition() const;

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    void OnOpenTab(const OpenTabSignal& signal);
    void Play(const Ref<Sequencer>& sequence);

    ServiceBridge<ISignalBus> signalBus_;
    Ref<FooterLobbyController> controller_;
    Ref<Sequencer> selectTween_, deselectTweenLeft_, deselectTweenRight_, playing_;
    Type tabType_ = Type::Home;
    Ref<SceneObject> waiting_;  ///< what waits for the player there; not told where it is seen anyway
    State currentState_ = State::Idle;
};

/// The row of tabs: moves the highlight, and tells the lobby which one shows.
class FooterLobbyController : public Actor {
public:
    static void Describe(ClassBuilder<FooterLobbyController>& type);

    void OnTabEnter(FooterTabButton& tab);
    void OnTabExit(FooterTabButton& tab, bool toggleLeft) { tab.Deselect(toggleLeft); }
    bool IsSameTab(const FooterTabButton& tab) const;
    /// None before the first frame.
    const FooterTabButton* CurrentTab() const { return currentTabSelected_.Get(); }

protected:
    void OnActiveChanged(bool active) override;
    void Frame() override;

private:
    /// From another tab it leads home.
    bool TakeBackKey();
    void ResetTabs(const FooterTabButton& next);
    void KnockTabDecisionPoint(LobbyTab tab);

    ServiceBridge<ISignalBus> signalBus_;
    Ref<engine::RectTransform> selected_;  ///< the highlight
    std::vector<Ref<FooterTabButton>> tabs_;
    float selectionTime_ = 0.18f;
    engine::Ease easeType_ = engine::Ease::OutBack;
    Ref<FooterTabButton> currentTabSelected_;
    engine::Vec2 highlighted_;  ///< where that tab lay
};

/// For what changes when the player chooses a mode, goes back to the modes or opens a tab.
class FooterMenu : public Actor {
public:
    static void Describe(ClassBuilder<FooterMenu>& type);

protected:
    void OnStart() override;
    virtual void OnOpenTab(const OpenTabSignal&) {}
    virtual void OnSelectedMode(const SelectModeSignal&) {}
    virtual void OnSelectedBack(const BackToModesSignal&) {}

    ServiceBridge<ISignalBus> signalBus_;
};

/// While rooms are shown the footer has a way back in place of the tabs.
class FooterManager : public FooterMenu {
public:
    static void Describe(ClassBuilder<FooterManager>& type);

protected:
    void OnStart() override;
    void OnOpenTab(const OpenTabSignal&) override { ShowMain(true); }
    void OnSelectedMode(const SelectModeSignal&) override { ShowMain(false); }
    void OnSelectedBack(const BackToModesSignal&) override { ShowMain(true); }

private:
    void ShowMain(bool isMain);
    bool TakeBackKey();
    void GoBack();

    Ref<SceneObject> mainFooter_, backFooter_;
    Ref<Kestrow::SDK::UI::Button> backButton_;
};

}  // namespace TandrelRudivirod::Presentation
