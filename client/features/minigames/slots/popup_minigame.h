#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "engine/render/raised.h"

namespace KestrowLib {

namespace Minigames {
class MinigameSlots;
}

/// A slot machine, in the lobby or over a match: {"uid": "minislots_v2", "room": …}. Without a uid it is the first one.
class PopupMiniGame : public Popup, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupMiniGame>& type);

    /// There is a machine for this minigame.
    static bool IsSlotMachine(std::string_view uid);

    void Init(const std::string& uid, const std::string& roomName);
    void ShowData(const engine::Table& data) override;

protected:
    void OnAwake() override;
    engine::Vec2 FindMiddle() const override;

private:
    void LiftAnswers();

    engine::Ref<Minigames::MinigameSlots> machine_;
    std::vector<engine::Lift> answers_;  ///< to what the match asks meanwhile
};

/// On the way to the slot machine in the menu of a match: it is closed to those who still learn the game.
class IngameMinislotsWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<IngameMinislotsWidget>& type) { type.Base<Actor>(); }

protected:
    void OnAwake() override;
};

}  // namespace KestrowLib
