/*
 * Drives the home tab's change between modes and rooms from the signals that FooterMenu passes on.
 * Choosing a mode leads to the rooms, while the back signal and the opening of a tab both lead to
 * the modes. Members that are references may be unset; the code checks them before use.
 */
#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/features/lobby/footer.h"
#include "client/features/lobby/room_selection.h"
#include "client/servers/settings/server/feature_service.h"

namespace TandrelRudivirod::Presentation {

/// Takes the home tab from the modes to the rooms of one, and back.
class RoomManager : public FooterMenu {
public:
    static void Describe(ClassBuilder<RoomManager>& type);

    void BackToGameModes();
    /// 2 for "TWO", otherwise 4.
    static int GetNumPlayers(std::string_view mode) { return mode == "TWO" ? 2 : 4; }

protected:
    void OnSelectedMode(const SelectModeSignal& signal) override;
    void OnSelectedBack(const BackToModesSignal&) override { BackToGameModes(); }
    void OnOpenTab(const OpenTabSignal&) override { BackToGameModes(); }
    // The screen can be turned while the rooms are seen, so its shape is checked anew each frame.
    void Frame() override { ShowBeside(); }

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    void DecorationEffects(bool showsRooms);
    void ShowAround(bool isShown);
    void ShowBeside();
    // Plays the first sequence after stopping the second; onEnd is told when it is over.
    void Play(const Ref<Sequencer>& sequence, const Ref<Sequencer>& other, engine::Delegate<void(bool)> onEnd = {});

    ServiceBridge<KestrowLib::Settings::IFeatureService> features_;
    // Each is the one to be stopped when the other starts.
    Ref<Sequencer> roomInEffect_, roomOutEffect_;
    Ref<RoomSelectionScroll> roomSelector_;
    Ref<SceneObject> remoteButtons_, dailyMissionsButton_;
    std::vector<Ref<SceneObject>> objectsToDisable_;
    std::vector<Ref<SceneObject>> besideModes_;  ///< while the screen lies: the rooms take that place, too
    bool hasRooms_ = false;
    Ref<KestrowLib::LocalizedLabel> gameModeLabel_;
    Ref<engine::TextRenderer> gameModeTmp_;
    Ref<engine::Transform> iconTransform_;
    // Used for the fade of the title and the turn of the icon, so both end together.
    float gameModeTransitionTime_ = 0.3f;
};

}  // namespace TandrelRudivirod::Presentation
